#pragma once

#include "scenes/IPlugin.h"

namespace Vorsk::Game
{

// A live event that takes part in levels. Whoever calls a hook waits until it has ended.
class IGamePlugin : public Shared::IPlugin
{
public:
    // The level is built.
    virtual Engine::Task<> OnGameSessionStart() = 0;
    // It has been shown, and the player can't do anything yet.
    virtual Engine::Task<> OnGamePostStart() = 0;
    // It is won and recorded, but not celebrated yet.
    virtual Engine::Task<> OnGamePreWon() = 0;
    // The player leaves without a win: by his own choice in the middle of the level, or not.
    virtual Engine::Task<> OnGameQuitToWorld(bool fromButton) = 0;
};

} // namespace Vorsk::Game
