#pragma once

#include "switcher/board/GridItemType.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

// What the player gets for going on after the last move, and for how many coins.
struct EgpSetting
{
    int AddedMoves;
    std::vector<Switcher::GridItemType> GivenItems;
    int Cost;
};

namespace StaggeredEgpSettings
{

// Each time in the same level it is more, and costs more.
inline const EgpSetting& Get(int boughtBefore)
{
    using enum Switcher::GridItemType;
    static const std::array<EgpSetting, 5> settings = {{{5, {}, 900},
                                                        {5, {LineblastHorizontal}, 1900},
                                                        {5, {LineblastHorizontal, Bomb}, 2900},
                                                        {5, {Colorbomb}, 3900},
                                                        // No slip: with so many the level is as good as won.
                                                        {99, {Colorbomb, Bomb}, 4900}}};
    return settings[std::min<std::size_t>(boughtBefore, settings.size() - 1)];
}

// More moves for those who try the level again and again.
constexpr int FetchMovesStaggering(int attempts)
{
    constexpr std::pair<int, int> movesStaggering[] = {{10, 35}, {7, 15}, {6, 10}, {5, 5}};
    for (const auto& [from, moves] : movesStaggering)
        if (attempts >= from)
            return moves;
    return 0;
}

} // namespace StaggeredEgpSettings

} // namespace Vorsk::Shared
