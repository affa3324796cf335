#pragma once

#include <type_traits>

// Operators for enumerations whose values are sets of bits.
namespace Vorsk::Switcher
{

template <class E>
inline constexpr bool IsFlags = false;

template <class E>
concept Flags = IsFlags<E>;

template <Flags E>
constexpr E operator|(E a, E b)
{
    using Bits = std::underlying_type_t<E>;
    return static_cast<E>(static_cast<Bits>(a) | static_cast<Bits>(b));
}

template <Flags E>
constexpr E operator&(E a, E b)
{
    using Bits = std::underlying_type_t<E>;
    return static_cast<E>(static_cast<Bits>(a) & static_cast<Bits>(b));
}

template <Flags E>
constexpr E operator~(E a)
{
    using Bits = std::underlying_type_t<E>;
    return static_cast<E>(~static_cast<Bits>(a));
}

template <Flags E>
constexpr E& operator|=(E& a, E b)
{
    return a = a | b;
}

template <Flags E>
constexpr E& operator&=(E& a, E b)
{
    return a = a & b;
}

template <Flags E>
constexpr bool HasAll(E value, E wanted)
{
    return (value & wanted) == wanted;
}

template <Flags E>
constexpr bool HasAny(E value, E wanted)
{
    return (value & wanted) != E{};
}

} // namespace Vorsk::Switcher
