#pragma once

#include "switcher/board/GridCoordinate.h"

#include <array>
#include <cstddef>
#include <span>

// The rings of cells that explosions reach, from the inside out. A ring's order is the order in which its
// cells are hit.
namespace Vorsk::Switcher::BombExplosionPatterns
{

namespace Detail
{

// Top row, bottom row, left column, right column.
template <int Distance>
constexpr auto MakeRing()
{
    std::array<GridCoordinate, 8 * Distance> ring{};
    std::size_t count = 0;
    for (const int y : {Distance, -Distance})
        for (int x = -Distance; x <= Distance; ++x)
            ring[count++] = {x, y};
    for (const int x : {-Distance, Distance})
        for (int y = 1 - Distance; y < Distance; ++y)
            ring[count++] = {x, y};
    return ring;
}

} // namespace Detail

inline constexpr std::array<GridCoordinate, 9> First{
    {{0, 0}, {0, 1}, {-1, 1}, {1, 1}, {0, -1}, {-1, -1}, {1, -1}, {-1, 0}, {1, 0}}};
inline constexpr std::array<GridCoordinate, 16> Second{{{0, 2},
                                                        {-1, 2},
                                                        {-2, 2},
                                                        {1, 2},
                                                        {2, 2},
                                                        {0, -2},
                                                        {-1, -2},
                                                        {-2, -2},
                                                        {1, -2},
                                                        {2, -2},
                                                        {-2, 0},
                                                        {-2, 1},
                                                        {-2, -1},
                                                        {2, 0},
                                                        {2, 1},
                                                        {2, -1}}};
inline constexpr auto Third = Detail::MakeRing<3>();
inline constexpr auto Fourth = Detail::MakeRing<4>();
inline constexpr auto Fifth = Detail::MakeRing<5>();

// A bomb reaches the first two, two bombs three, two colour bombs all five.
inline constexpr std::array<std::span<const GridCoordinate>, 5> Rings{First, Second, Third, Fourth, Fifth};

} // namespace Vorsk::Switcher::BombExplosionPatterns
