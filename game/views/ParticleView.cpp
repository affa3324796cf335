/*
 * Turns effects into their names and back through one table, in which a name's position is the
 * number of its effect.
 */
#include "game/views/ParticleView.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Errors.h"

#include <algorithm>
#include <cstddef>
#include <string>

namespace Vorsk::Game
{

namespace
{

// Without the one that only counts them.
constexpr auto& names =
    Engine::EnumNames<static_cast<ParticleView>(static_cast<int>(ParticleView::Amount) - 1)>;

} // namespace

std::string_view NameOf(ParticleView view)
{
    // The index is not checked, so the effect must be below Amount.
    return names[static_cast<std::size_t>(view)];
}

ParticleView ParticleViewOf(std::string_view name)
{
    const auto found = std::ranges::find(names, name);
    if (found == names.end())
        throw Engine::ArgumentError("There is no effect \"" + std::string(name) + "\".");
    // A name found at position 3 gives the effect numbered 3.
    return static_cast<ParticleView>(found - names.begin());
}

} // namespace Vorsk::Game
