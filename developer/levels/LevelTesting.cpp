/*
 * Hands the chosen level over once, and answers afterwards whether the way leads back to the list.
 */
#include "developer/levels/LevelTesting.h"

#include "economy/WorldToGameContext.h"

#include <utility>

namespace Vorsk::Developer
{

std::optional<Switcher::LevelData> LevelTesting::TakeLevel(Shared::WorldToGameContext& context)
{
    // The flag is cleared even when no level is stored, so a second call answers nullopt until
    // something sets it again.
    FromLevelsList = std::exchange(TestingUILevelsListActive, false) && LevelDataToTest;
    if (!FromLevelsList)
        return std::nullopt;
    context.EndOfContent = EndOfContentOn;
    std::optional<Switcher::LevelData> level = LevelDataToTest;
    if (CurrentLevel == 1 && level->TutorialConfig)
        level->TutorialConfig->allowedToLose = false;
    return level;
}

bool LevelTesting::ReturnsHome()
{
    if (!std::exchange(FromLevelsList, false))
        return false;
    TestingUILevelsListActive = true;
    return true;
}

} // namespace Vorsk::Developer
