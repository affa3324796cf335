/*
 * Shows a ring, later also stars, and a ripple at the centre of a match. Show counts the matches
 * since BeginCascade and derives the size of the ring from that count, so BeginCascade has to be
 * called at each move, or the rings would stay large.
 */
#include "game/views/MatchEffects.h"

#include "engine/stage/Object.h"
#include "game/views/RippleController.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "game/views/VorskParticle.h"
#include "switcher/board/Match.h"

#include <algorithm>
#include <array>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;

// By colour.
constexpr std::array rings = {ParticleView::MatchRingRed, ParticleView::MatchRingBlue,
                              ParticleView::MatchRingGreen, ParticleView::MatchRingYellow};

constexpr float growth = 0.14f; // from one match of a cascade to the next
constexpr float largest = 1.5f;
constexpr int firstWithStars = 3;

constexpr int pushedRings = 3;
constexpr float pushSeconds = 0.26f;
constexpr float push = 0.18f;

} // namespace

void MatchEffects::Show(const Switcher::Match& match)
{
    // Counted before the early return, so a match that makes a power-up also enlarges the rings
    // after it.
    ++_step;
    const auto color = static_cast<std::size_t>(match.Color);
    if (match.IsPowerUpMatch() || color >= rings.size()) // the new power-up has a ring of its own
        return;
    // The match needs at least one coordinate, as minmax has no result for an empty range.
    const auto [left, right] = std::ranges::minmax(match.Coordinates, {}, &GridCoordinate::X);
    const auto [low, high] = std::ranges::minmax(match.Coordinates, {}, &GridCoordinate::Y);
    // Centre of the bounding box, which may lie between cells: columns 2 to 3 give x 2.5.
    const Engine::Vec2f middle =
        Engine::Vec2f{static_cast<float>(left.X + right.X), static_cast<float>(low.Y + high.Y)} * 0.5f;
    const Engine::Vec3f place = _view.TransformSwitcherCoordToWorld(middle);
    // The first match has size 1, the second 1.14, the fourth 1.42; from the fifth on, 1.56 and
    // more are cut to 1.5.
    const float size = std::min(1 + growth * static_cast<float>(_step - 1), largest);

    const auto ring = _effects.CreateAndForget(rings[color], place, *_view.ItemsTransform);
    if (ring)
    {
        // The longer side in cells: columns 2 to 4 give 3.
        const int length = std::max(right.X - left.X, high.Y - low.Y) + 1;
        ring->Owner().LocalScale = ring->Owner().LocalScale * (static_cast<float>(length) * size);
    }
    if (_step >= firstWithStars)
        _effects.CreateAndForget(ParticleView::CascadeStar, place, *_view.ItemsTransform);
    _ripples.Add({Switcher::ToGridCoord(middle), 1, pushedRings, pushSeconds, push});
}

} // namespace Vorsk::Game
