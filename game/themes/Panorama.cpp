/*
 * Draws a picture and then a mirrored copy against each of its two sides.
 */
#include "game/themes/Panorama.h"

namespace Vorsk::Game
{

void Panorama::OnDraw(Engine::RenderQueue& queue, const Engine::DrawPlace& place)
{
    if (!Picture)
        return;
    SpriteRenderer::OnDraw(queue, place);
    constexpr float seam = 0.01f; // else it could shine through
    const float width = Picture->Size.x / Picture->PixelsPerUnit - seam;
    for (const float edge : {-width * Picture->Pivot.x, width * (1 - Picture->Pivot.x)})
    {
        Engine::DrawPlace beside = place;
        // Maps x to 2 * edge - x, so the edge stays where it is: with an edge at 5 the picture's
        // centre 0 lands at 10.
        beside.World = place.World * Engine::Affine{.X = {-1, 0, 0}, .Origin = {2 * edge, 0, 0}};
        SpriteRenderer::OnDraw(queue, beside);
    }
}

} // namespace Vorsk::Game
