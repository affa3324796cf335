#pragma once

#include <cstdint>
#include <string>

// What reports about levels carry. Enumerations travel as their numbers.
namespace Vorsk::Analytics::Api
{

enum class LevelEndReason : std::int32_t
{
    Cleared = 0,
    Failed = 1,
    Quit = 2
};

enum class LevelType : std::int32_t
{
    Normal = 0,
    Save = 1, // a pet is rescued
    Grolt = 2 // a pet is lured
};

// For AttributionFunnelLogger. Nothing in the game uses this.
struct LevelParameters
{
    std::string Id = {};
    std::int64_t Version = 0;
    std::int32_t Level = 0; // its number
    LevelType Type = LevelType::Normal;
};

struct LevelStartParameters : LevelParameters
{
    std::int32_t Seed = 0;
    std::int32_t PreGameBoostersUsed = 0; // a bit for each
    std::int32_t LevelStreak = 0;
};

struct LevelEndParameters : LevelParameters
{
    LevelEndReason Reason = LevelEndReason::Cleared;
    std::int32_t MovesLeft = 0;
    std::int32_t BlockersLeft = 0; // goals that are still open
    std::int32_t Duration = 0;     // in milliseconds
    float Progress = 0;            // the share of the goals that were reached
    std::int32_t Continues = 0;
};

} // namespace Vorsk::Analytics::Api
