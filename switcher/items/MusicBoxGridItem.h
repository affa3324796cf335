#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// Plays a note for every hit and never leaves. What counts for the goal is the note's arrival at the goal
// display, so the one that is still missing switches all boxes off.
class MusicBoxGridItem final : public GridItem
{
public:
    explicit MusicBoxGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;
    bool WillDieFromMissileHit(int) const override { return Disabled; }

    static void FlipAllMusicBoxes(IInteractionContext& context);
    static bool IsSwitchedOff(const GridItem& item);

    bool Disabled = false;
    Engine::Event<> OnHit;
    Engine::Event<> OnStateFlip;
};

} // namespace Vorsk::Switcher
