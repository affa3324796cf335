#include "game/views/ParticleView.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <string>
#include <utility>

namespace Vorsk::Game
{

namespace
{

// The compiler spells the value out: "... [View = Vorsk::Game::ParticleView::BombEffect]".
template <ParticleView View>
constexpr std::string_view ReadName()
{
    const std::string_view function = __PRETTY_FUNCTION__;
    const std::size_t start = function.rfind(':') + 1;
    return function.substr(start, function.rfind(']') - start);
}

constexpr auto names = []<std::size_t... Number>(std::index_sequence<Number...>)
{
    return std::array{ReadName<static_cast<ParticleView>(Number)>()...};
}
(std::make_index_sequence<static_cast<std::size_t>(ParticleView::Amount)>());

static_assert(names[static_cast<std::size_t>(ParticleView::BombEffect)] == "BombEffect");

} // namespace

std::string_view NameOf(ParticleView view)
{
    return names[static_cast<std::size_t>(view)];
}

ParticleView ParticleViewOf(std::string_view name)
{
    const auto found = std::ranges::find(names, name);
    if (found == names.end())
        throw Engine::ArgumentError("There is no effect \"" + std::string(name) + "\".");
    return static_cast<ParticleView>(found - names.begin());
}

} // namespace Vorsk::Game
