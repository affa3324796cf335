/*
 * Fills in one GameRound while a level is played. NewRound starts the clock and the record, the
 * small methods in the header count boosters and continues into it, and LevelFail completes it for
 * a lost and a cleared level alike. Time is measured from the last NewRound.
 */
#include "analytics/GameRoundStatistics.h"

#include "engine/base/Application.h"
#include "engine/base/Device.h"

#include <boost/algorithm/string/case_conv.hpp>

#include <chrono>
#include <utility>

namespace Vorsk::Switcher
{

GameRoundStatistics::GameRoundStatistics(const Engine::FrameClock& clock,
                                         const Engine::IApplication& application,
                                         const Engine::IDevice& device)
    : _clock(clock)
    , _application(application)
    , _device(device)
{
}

void GameRoundStatistics::NewRound(std::string levelId, std::int64_t levelVersion, bool preGame1,
                                   bool preGame2, bool preGame3)
{
    _start = _clock.Now();
    // Replaces the whole record, so counts left from the round before go back to 0. The shifts
    // bind tighter than the bars: with the first and third booster, 1 | 0 | 4 gives 5.
    _round = {.LevelId = std::move(levelId),
              .LevelVersion = levelVersion,
              .ClientVersion = _application.Version(),
              .Platform = boost::algorithm::to_lower_copy(_device.Facts().Platform),
              .PreGameBoostersUsed = preGame1 | preGame2 << 1 | preGame3 << 2};
}

void GameRoundStatistics::LevelFail(float progression, int remainingBlockers, int movesRemaining)
{
    _round.LevelProgression = progression;
    _round.RemainingBlockers = remainingBlockers;
    _round.Moves = movesRemaining;
    _round.Duration = std::chrono::duration_cast<std::chrono::milliseconds>(_clock.Now() - _start).count();
}

} // namespace Vorsk::Switcher
