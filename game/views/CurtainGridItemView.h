#pragma once

#include "game/views/TileGridItemView.h"
#include "switcher/board/GridCoordinate.h"

namespace Engine
{
class Text;
}

namespace Vorsk::Switcher
{
class CurtainGridItem;
}

namespace Vorsk::Game
{

// A curtain opens when enough pieces of its colour have been collected. They fly to a badge in the middle of
// the curtain, which says how many are missing.
class CurtainGridItemView : public TileGridItemView
{
public:
    Engine::Ref<Engine::Object> Counter; // hidden on all cells but the one that counts
    Engine::Ref<Engine::Text> CounterText;
    Engine::Ref<Engine::Object> CollectObject; // the piece that flies; hidden itself

    // How large the badge is on a curtain of one column or row, and on others.
    float NarrowScale = 0.9f;
    float WideScale = 1.5f;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

private:
    void OnKill();
    void OnCounterSet(int amount);
    // Answers how many milliseconds the piece flies.
    int OnCollectHit(Switcher::GridCoordinate from);
    Engine::Vec3f CounterPosition() const;

    const Switcher::CurtainGridItem* _curtain = nullptr;
};
BOOST_DESCRIBE_STRUCT(CurtainGridItemView, (TileGridItemView),
                      (Counter, CounterText, CollectObject, NarrowScale, WideScale))

} // namespace Vorsk::Game
