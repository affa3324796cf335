#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "tools/bot/BotStats.h"

#include <array>
#include <filesystem>
#include <string>
#include <utility>

namespace Engine
{
class IApplication;
class Stage;
} // namespace Engine

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Game
{
class LevelLoss;
class LevelRestart;
class SwitcherGameController;
class VfxFactory;
struct SessionState;
} // namespace Vorsk::Game

namespace Vorsk::Shared
{
class ILevelProgressionManager;
}

namespace Vorsk::Developer
{

struct LevelSequence;

// Plays the level of the running game, again and again if it is given one, and counts how it ends. It does
// nothing before it is told to.
class SwitcherBotController
{
public:
    struct Parties
    {
        Game::SwitcherGameController& Board;
        Game::LevelRestart& Restart;
        Game::LevelLoss& Loss;
        const Game::SessionState& State;
        Game::VfxFactory& Vfx;
        Shared::ILevelProgressionManager& Progression;
        Audio::IAudioService& Audio;
        Engine::Stage& Stage;
        Engine::IApplication& Application;
        LevelSequence& Sequence;
    };

    explicit SwitcherBotController(const Parties& parties);

    // Whoever sets it has the bot begin anew, as soon as a level is there to begin.
    bool RestartLevel = false;

    Engine::Event<> LevelEnd; // it is counted
    const Bot::BotStats& Stats() const { return _botStats; }

    // The text of a level, in place of one of the game's.
    void SetLevelOverride(std::string lvl) { _levelOverride = std::move(lvl); }
    void SetCurrentLevel(int lvl) { _currentLevel = lvl; }
    // With a level of its own the bot goes home after so many.
    void SetRoundsToPlay(int rounds) { _roundsToPlay = rounds; }

    Engine::Task<> RestartLevelNow(bool waitForGameStart);
    // Takes over the level as soon as it can be played.
    Engine::Task<> WaitForGameStart();
    // After an attempt: keeps the numbers, and goes on or home.
    void LevelRestartSequence();
    Engine::Task<> QuitToWorld();
    void GameRunRound();

private:
    void Update();
    void FollowLevel();
    Engine::Task<> MoveAfterShuffle();
    Engine::Task<> RestartAfterLoss();
    std::filesystem::path StatsFile() const;

    const Parties _with;
    Bot::BotStats _botStats;
    bool _isRunning = false;
    float _timeFromLevelStart = 0; // in seconds
    int _currentLevel = 1;
    int _roundsToPlay = 25;
    std::string _levelOverride;
    Engine::Connection _ticked;
    std::array<Engine::Connection, 4> _level;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Developer
