#pragma once

#include "switcher/board/TutorialConfig.h"

namespace Vorsk::Game
{

// The hand that shows on the board what to do.
class GameHandTutorial
{
public:
    void SetupHand(const Switcher::TutorialStep&, bool /*petLevel*/) {}
    void TeardownHand() {}
};

} // namespace Vorsk::Game
