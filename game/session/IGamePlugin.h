#pragma once

#include "scenes/IPlugin.h"

namespace Vorsk::Game
{

// A live event that takes part in levels. Whoever calls a hook waits until it has ended.
class IGamePlugin : public Shared::IPlugin
{
public:
    // The level is built.
    virtual Engine::Task<> OnGameSessionStart() { co_return; }
    // It has been shown, and the player can't do anything yet.
    virtual Engine::Task<> OnGamePostStart() { co_return; }
    // It is won and recorded, but not celebrated yet.
    virtual Engine::Task<> OnGamePreWon() { co_return; }
    // The player leaves without a win: by his own choice in the middle of the level, or not.
    virtual Engine::Task<> OnGameQuitToWorld(bool /*fromButton*/) { co_return; }
};

} // namespace Vorsk::Game
