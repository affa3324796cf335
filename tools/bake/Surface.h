#pragma once

#include <SDL_surface.h>

#include <memory>

namespace Engine
{

class Texture;

// What the libraries draw that know SVG and emoji.
using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

inline Surface OwnSurface(SDL_Surface* surface)
{
    return {surface, SDL_FreeSurface};
}

// Its lower left corner comes to a place in the texture, which must have room for it.
void CopyPixels(SDL_Surface& from, Texture& to, int x, int y);

} // namespace Engine
