#pragma once

namespace Vorsk::Switcher
{
struct LevelData;
struct LevelTuning;
} // namespace Vorsk::Switcher

namespace Vorsk::Bot
{

struct BotStats;

// Plays like somebody in a hurry: moves while the board still moves, boosters at any time, any two power-ups
// together, swipes that lead nowhere. In each tick it looks whether anything was lost. It breaks the game off
// with a BrokenGameError when something has disappeared, when a goal has counted wrongly, when the board does
// not come to rest as it should, or when a level is lost and then won; the error tells what happened on the
// board at last.
int PlayHastyGame(int seed, const Switcher::LevelData& level, BotStats& stats,
                  const Switcher::LevelTuning& tuning);

} // namespace Vorsk::Bot
