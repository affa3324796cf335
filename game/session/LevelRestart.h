#pragma once

#include "economy/WorldToGameContext.h"
#include "engine/base/Task.h"
#include "game/ReplaySystem.h"

#include <optional>
#include <string>

namespace Vorsk::Game
{

class GameScreenView;
class GameSessionController;
class GameThemeManager;
class OutOfMovesController;
class SwitcherGameController;
class WinScreenView;
struct SessionState;

// For developers: another level in the same scene, a new one or a recorded one.
class LevelRestart
{
public:
    struct Parties
    {
        SessionState& State;
        GameSessionController& Session;
        SwitcherGameController& Board;
        GameScreenView& Hud;
        GameThemeManager& Themes;
        OutOfMovesController& OutOfMoves;
        WinScreenView& WinScreen;
        Shared::WorldToGameContext& Context;
    };

    explicit LevelRestart(const Parties& parties)
        : _with(parties)
    {
    }
    ~LevelRestart();

    Engine::Task<> RestartLevel(int level);
    Engine::Task<> RestartLevelFromJson(std::string level);
    // Shows a recorded game. Stopped, the player goes on from there. Nothing of it counts.
    Engine::Task<> PlayReplay(ReplayLevelData data);
    void StopReplay();

private:
    Engine::Task<> RestartAsync(Switcher::LevelData level);

    const Parties _with;
    std::optional<Shared::WorldToGameContext> _ownContext; // which a replay has changed
};

} // namespace Vorsk::Game
