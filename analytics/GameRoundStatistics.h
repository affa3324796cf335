#pragma once

#include "engine/base/FrameClock.h"

#include <cstdint>
#include <string>

namespace Engine
{
class IApplication;
class IDevice;
} // namespace Engine

namespace Vorsk::Switcher
{

// One try at a level.
struct GameRound
{
    std::string LevelId = {};
    std::int64_t LevelVersion = 0;
    std::string ClientVersion = {};
    std::string Platform = {}; // "android"
    float LevelProgression = 0;
    std::int32_t Moves = 0;               // left at the end
    std::int64_t Duration = 0;            // in milliseconds
    std::int32_t PreGameBoostersUsed = 0; // a bit for each
    std::int32_t InGameBoostersUsed = 0;  // how often, in five bits for each
    std::int32_t Continues = 0;
    std::int32_t RemainingBlockers = 0; // goals that are still open
};

// Counts along while a level is played. Each level session has its own.
class GameRoundStatistics
{
public:
    GameRoundStatistics(const Engine::FrameClock& clock, const Engine::IApplication& application,
                        const Engine::IDevice& device);

    void NewRound(std::string levelId, std::int64_t levelVersion, bool preGame1, bool preGame2,
                  bool preGame3);
    // Counted from 0 to 3.
    void InGameBooster(int boosterId) { _round.InGameBoostersUsed += 1 << (5 * boosterId); }
    // The player has bought more moves.
    void EndOfGameContinue() { ++_round.Continues; }
    // `progression`: the share of the goals that were reached.
    void LevelFail(float progression, int remainingBlockers, int movesRemaining);
    void LevelCleared(int movesRemaining) { LevelFail(1, 0, movesRemaining); }

    const Switcher::GameRound& GameRound() const { return _round; }

private:
    const Engine::FrameClock& _clock;
    const Engine::IApplication& _application;
    const Engine::IDevice& _device;
    Switcher::GameRound _round;
    Engine::FrameClock::Duration _start{};
};

} // namespace Vorsk::Switcher
