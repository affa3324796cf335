#pragma once

#include "game/session/ILevelTesting.h"

namespace Vorsk::Developer
{

// What the level list and the levels that it opens know of each other. It lives as long as the program.
class LevelTesting final : public Game::ILevelTesting
{
public:
    static constexpr int MaxStreak = 3;

    bool TestingUILevelsListActive = false; // a chosen level waits, or the list does after a lost one
    bool FromLevelsList = false;            // the level that is played was chosen there
    std::optional<Switcher::LevelData> LevelDataToTest;
    int CurrentLevel = 0; // its number in the list
    bool ShowPublishedLevels = true;
    float ScrollbarValuePublished = 0;
    float ScrollbarValueUnPublished = 0;
    int CurrentTestingStreak = 0;
    bool EndOfContentOn = false; // plays the level as one of the show

    std::optional<Switcher::LevelData> TakeLevel(Shared::WorldToGameContext& context) override;
    bool ReturnsHome() override;
};

} // namespace Vorsk::Developer
