#pragma once

#include "game/ISwitcherCheatHandle.h"

namespace Vorsk::Developer
{

// Puts what the developer has chosen where he taps, one item a tap.
class SwitcherCheatHandle final : public Game::ISwitcherCheatHandle
{
public:
    bool HasCheated() const override { return _hasCheated; }
    void Setup(Game::SwitcherGameController& controller, Game::SwitcherGridView& view,
               Game::RippleController& ripples) override;
    void Update() override {}
    void SpawnItemOnTap(Switcher::GridItemType item, Switcher::GridColor color) override;

private:
    Game::SwitcherGameController* _controller = nullptr; // none before there is a board
    bool _hasCheated = false;
};

} // namespace Vorsk::Developer
