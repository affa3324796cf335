#pragma once

#include <memory>

namespace Engine
{

class Texture;

// Other colours for a picture, chosen by the brightness of its own: one row of a texture, from black at the
// left to white at the right. Assets.Load<Coloring>("Hard") finds those of content/styles/Colorings.json,
// which share a texture, so that differently coloured pictures are drawn in one call.
struct Coloring
{
    std::shared_ptr<const Engine::Texture> Texture;
    int Row = 0;
};

} // namespace Engine
