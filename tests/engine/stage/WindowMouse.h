#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Screen.h"

#include <SDL.h>

namespace Engine
{

// The window hears a mouse in its next frame. The place is in pixels of the screen, from its lower left.
inline void MoveMouse(Uint32 type, Vec2f place, const Screen& screen)
{
    SDL_Event event{};
    event.type = type;
    event.button.button = SDL_BUTTON_LEFT;
    Sint32& x = type == SDL_MOUSEMOTION ? event.motion.x : event.button.x;
    Sint32& y = type == SDL_MOUSEMOTION ? event.motion.y : event.button.y;
    x = static_cast<Sint32>(place.x);
    y = static_cast<Sint32>(screen.Size.y - place.y);
    SDL_PushEvent(&event);
}

} // namespace Engine
