#pragma once

#include "switcher/board/TutorialConfig.h"

namespace Vorsk::Game
{

// The words of a tutorial step.
class GameTextTutorialPop
{
public:
    void StartTutorialTextPop(Switcher::TutorialTextKey) {}
    void CloseTutorialTextPop() {}
};

} // namespace Vorsk::Game
