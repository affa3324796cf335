#pragma once

#include <array>
#include <cstddef>
#include <string_view>
#include <utility>

namespace Engine
{

namespace Detail
{

// The compiler spells the value out: "... [Value = Vorsk::Game::ParticleView::BombEffect]".
template <auto Value>
constexpr std::string_view ReadName()
{
    const std::string_view function = __PRETTY_FUNCTION__;
    const std::size_t start = function.rfind(':') + 1;
    return function.substr(start, function.rfind(']') - start);
}

} // namespace Detail

// The names of the values of a long enumeration, which counts from 0 to Last.
template <auto Last>
inline constexpr auto EnumNames = []<std::size_t... Number>(std::index_sequence<Number...>)
{
    return std::array{Detail::ReadName<static_cast<decltype(Last)>(Number)>()...};
}
(std::make_index_sequence<static_cast<std::size_t>(Last) + 1>());

} // namespace Engine
