#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string_view>
#include <system_error>

namespace Engine
{

// The number that the whole text spells in decimal digits. Nothing when it is none, or too large.
template <std::integral T>
std::optional<T> ParseNumber(std::string_view text)
{
    T number{};
    const char* const end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

} // namespace Engine
