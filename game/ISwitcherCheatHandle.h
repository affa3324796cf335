#pragma once

#include "switcher/board/GridItemType.h"

namespace Vorsk::Game
{

class RippleController;
class SwitcherGameController;
class SwitcherGridView;

// Where a developer's build can put cheats on the board.
struct ISwitcherCheatHandle
{
    virtual ~ISwitcherCheatHandle() = default;

    // In this level. Its outcome says nothing about the player then.
    virtual bool HasCheated() const = 0;
    // For each level, when its board has been built.
    virtual void Setup(SwitcherGameController& controller, SwitcherGridView& view,
                       RippleController& ripples) = 0;
    // Every frame.
    virtual void Update() = 0;
    // The next tap puts this on the board.
    virtual void SpawnItemOnTap(Switcher::GridItemType, Switcher::GridColor) {}
};

struct NoSwitcherCheatHandle final : ISwitcherCheatHandle
{
    bool HasCheated() const override { return false; }
    void Setup(SwitcherGameController&, SwitcherGridView&, RippleController&) override {}
    void Update() override {}
};

} // namespace Vorsk::Game
