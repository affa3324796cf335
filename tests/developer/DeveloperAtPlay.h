/*
 * Puts the developers' tools on top of a game played by a test, with short ways to press keys,
 * type lines and reach the console.
 */
#pragma once

#include "app/PlayerInLevel.h"
#include "developer/DeveloperTools.h"
#include "developer/console/GameConsoleView.h"

#include <SDL_keycode.h>

namespace Vorsk::Developer
{

// Somebody who plays the game with its developers' tools.
class DeveloperAtPlay : public Shared::PlayerInLevel
{
protected:
    DeveloperAtPlay()
        : PlayerInLevel({.Content = ContentFolder(), .Seed = 11})
    {
    }

    Console::GameConsoleView& Console() { return Tools.Console(); }
    void PressKey(int key)
    {
        Game.Root->Stage().Input.PressKey(key);
        Game.Step();
    }
    void Type(const std::string& line)
    {
        Game.Root->Stage().Input.Type(line);
        Game.Step();
    }

    // Members are built after the base class, so the game's root is there already.
    DeveloperTools Tools{*Game.Root, {}, [] { return std::string(); }};
};

} // namespace Vorsk::Developer
