#pragma once

#include "engine/base/FrameClock.h"
#include "switcher/petboard/LevelTuning.h"
#include "switcher/petboard/ZandorLevel.h"
#include "switcher/simulation/SwitcherLevel.h"
#include "tools/bot/BrokenGameError.h"
#include "tools/bot/SettledBoard.h"

#include <exception>
#include <string>
#include <utility>

namespace Vorsk::Bot
{

// Builds a level without a window and hands it to whoever plays it. The seed stands in for the level's own,
// and gives the same game each time. Answers how many ticks the game took.
template <class Player>
int PlayLevel(int seed, const Switcher::LevelData& data, const Switcher::LevelTuning& tuning, Player&& play)
{
    const auto start = [&](auto& level)
    {
        try
        {
            level.PostStart();
            play(level);
        }
        catch (const std::exception& error)
        {
            throw BrokenGameError(data.GeneratedName.value_or(data.LevelGuid.value_or("?")) + ", seed " +
                                  std::to_string(seed) + ", tick " + std::to_string(level.TickCount()) +
                                  ": " + error.what() + DrawBoard(level.Grid));
        }
        return level.TickCount();
    };
    Engine::FrameClock clock;
    const Switcher::LevelOptions options{.Seed = seed, .IsFullyHeadless = true};
    Switcher::LevelData seeded = data;
    seeded.Config->Seed = seed;
    if (!data.Config->ZandorMode)
    {
        Switcher::SwitcherLevel level(std::move(seeded), tuning.Board, clock, options);
        return start(level);
    }
    Switcher::ZandorLevel level(std::move(seeded), tuning.Board, tuning.Pets, clock, {options, false});
    return start(level);
}

} // namespace Vorsk::Bot
