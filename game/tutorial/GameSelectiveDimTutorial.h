#pragma once

#include "switcher/board/TutorialConfig.h"

namespace Vorsk::Game
{

// Picks out what a tutorial step is about: an obstacle, all items of a kind, or a booster's button.
class GameSelectiveDimTutorial
{
public:
    void SetupDim(const Switcher::TutorialStep&) {}
    void TeardownDim(bool /*inGameBooster*/) {}
};

} // namespace Vorsk::Game
