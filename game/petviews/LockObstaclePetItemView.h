#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Game
{

// A locked box. Its key falls onto the match-3 board and opens it when it comes back; until then nothing
// harms it.
class LockObstaclePetItemView : public PetItemView
{
public:
    Engine::Ref<Engine::Object> Key; // on the box

    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

private:
    void OnAbsorb();
    void OnFloorHit();
    Engine::Task<> OpenAsync();

    bool _killSequenceStarted = false;
};
BOOST_DESCRIBE_STRUCT(LockObstaclePetItemView, (PetItemView), (Key))

} // namespace Vorsk::Game
