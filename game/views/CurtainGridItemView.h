#pragma once

#include "game/views/TileGridItemView.h"
#include "switcher/board/GridCoordinate.h"

#include <vector>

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

// A badge with a picture of the piece and the number that is missing.
struct CurtainBadge
{
    Engine::Asset<Engine::Sprite> Picture;
    Engine::Vec3f PiecePosition;
    Engine::Vec3f TextPosition;
    float Scale = 1;
};
BOOST_DESCRIBE_STRUCT(CurtainBadge, (), (Picture, PiecePosition, TextPosition, Scale))

// A curtain opens when enough pieces of its colour have been collected. They fly to a badge in the middle of
// the curtain, which says how many are missing.
class CurtainGridItemView : public TileGridItemView
{
public:
    Engine::Ref<Engine::Object> Counter; // hidden on all cells but the one that counts
    std::vector<CurtainBadge> Badges;    // for a curtain of one cell, of one row, of one column, and others
    Engine::Ref<Engine::SpriteRenderer> Badge;
    Engine::Ref<Engine::Object> CounterPiece;
    Engine::Ref<Engine::Text> CounterText;
    Engine::Ref<Engine::Object> CollectObject; // the piece that flies; hidden itself

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void PostInitialize() override;

private:
    void OnKill();
    void OnCounterSet(int amount);
    // Answers how many milliseconds the piece flies.
    int OnCollectHit(Switcher::GridCoordinate from);
    void ShowCounter();

    const Switcher::CurtainGridItem* _curtain = nullptr;
    // Its outermost cells, as the whole curtain hangs now: a board with pets has been turned, and sometimes
    // mirrored, since its level was read.
    Engine::Vec2f _low;
    Engine::Vec2f _high;
    Engine::FrameClock::Duration _lastArrival{}; // of a piece, by the clock of the game
};
BOOST_DESCRIBE_STRUCT(CurtainGridItemView, (TileGridItemView),
                      (Counter, Badges, Badge, CounterPiece, CounterText, CollectObject))

} // namespace Vorsk::Game
