#pragma once

#include "engine/stage/SpriteRenderer.h"

namespace Vorsk::Game
{

// A picture that goes on at both of its sides, mirrored: windows wider than a tablet show that.
class Panorama : public Engine::SpriteRenderer
{
public:
    void OnDraw(Engine::RenderQueue& queue, const Engine::DrawPlace& place) override;
};
BOOST_DESCRIBE_STRUCT(Panorama, (Engine::SpriteRenderer), ())

} // namespace Vorsk::Game
