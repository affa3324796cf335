#pragma once

#include "online/PlayerRecords.h"
#include "switcher/board/LevelData.h"
#include "switcher/simulation/UserInput.h"

#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <vector>

namespace Vorsk::Game
{

// What happens to a level besides touches of its board.
enum class ReplayAction : std::int32_t
{
    None = 0,
    AddFiveMoves = 1, // the player has bought more moves, however many
    CheatSpawnMissile = 2,
    CheatSpawnLineBlastHorizontal = 3,
    CheatSpawnLineBlastVertical = 4,
    CheatSpawnBomb = 5,
    CheatSpawnColorBomb = 6,
    CheatSpawnPieceRed = 7,
    CheatSpawnPieceBlue = 8,
    CheatSpawnPieceGreen = 9,
    CheatSpawnPieceYellow = 10,
    InGameBooster1 = 11,
    InGameBooster2 = 12,
    InGameBooster3 = 13,
    InGameBooster4 = 14
};
BOOST_DESCRIBE_ENUM(ReplayAction, None, AddFiveMoves, CheatSpawnMissile, CheatSpawnLineBlastHorizontal,
                    CheatSpawnLineBlastVertical, CheatSpawnBomb, CheatSpawnColorBomb, CheatSpawnPieceRed,
                    CheatSpawnPieceBlue, CheatSpawnPieceGreen, CheatSpawnPieceYellow, InGameBooster1,
                    InGameBooster2, InGameBooster3, InGameBooster4)

// What the player did in one tick, counted from 1: either inputs, or an action.
struct ReplayFrame
{
    int TickCount = 0;
    std::optional<Switcher::UserInput> UserInput = {};
    ReplayAction Action = ReplayAction::None;
    Switcher::GridCoordinate ActionCoordinate = {};
    // What was bought.
    int Moves = 0;
    std::vector<Switcher::GridItemType> Items = {};
};

struct ReplayData
{
    std::optional<Shared::Online::UserProfile> UserProfile = {}; // who is shown as the player
    bool EndOfContent = false;
    int Seed = 0;
    std::vector<ReplayFrame> Frames = {};
};

// All that it takes to see a game once more.
struct ReplayLevelData
{
    ReplayData Replay = {};
    Switcher::LevelData Level = {};
    std::vector<Switcher::GridItemType> PreGameBoosters = {};
    std::vector<Switcher::GridItemType> WinStreak = {};
};

// Keeps what is done in a level, and hands it out again tick by tick.
class ReplaySystem
{
public:
    ReplaySystem() = default;
    explicit ReplaySystem(ReplayData data)
        : _data(std::move(data))
    {
    }

    int Seed() const { return _data.Seed; }
    const std::vector<ReplayFrame>& Frames() const { return _data.Frames; }
    const ReplayData& ToReplayData() const { return _data; }

    void AddFrame(ReplayFrame frame) { _data.Frames.push_back(std::move(frame)); }
    // The player goes on in his own way from there.
    void RemoveFramesFromTick(int tickCount);

    // The next frame, if it belongs to this tick. One whose tick has passed is never played.
    const ReplayFrame* TryGetReplayFrameForTickCount(int tickCount);
    bool HasReachedLastFrame() const { return _currentIndex >= std::ssize(_data.Frames); }

private:
    ReplayData _data;
    int _currentIndex = 0;
};

} // namespace Vorsk::Game
