#pragma once

#include "core/storage/Outbox.h"
#include "engine/base/Task.h"
#include "events/OnlineEventRecords.h"
#include "online/PlayerMemory.h"

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

class ILevelProgressionManager;
class IUserProfileManager;
class LevelDataLoader;
class LevelRuntimeManager;

namespace Online
{
class IRPCHandler;
}

struct DuelEventData
{
    bool ContainsDuel = false;
    std::optional<Online::UserProfile> Opponent = {};
    std::int32_t Moves = 0; // that the opponent had left
    std::int32_t Level = 0; // or the stage after the last one
    bool IsInEndOfContent = false;
};

// Lets a level be played against the result that another player has left on it. The player wins the duel with
// as many moves left, at the first attempt. Results for the levels ahead are kept on the device; where the
// server has none, made-up players step in.
class DuelEventManager
{
public:
    using Duels = std::vector<Online::WorldEventDuelResponse>;

    // With how many moves left the player has won his levels.
    using Results = std::vector<Online::WorldEventDuelLeveProgress>;

    struct Parties
    {
        const ILevelProgressionManager& Progression;
        const LevelDataLoader& Levels;
        IUserProfileManager& Profiles;
        Online::IRPCHandler& RpcHandler;
        IMutableStorage<Duels>& Known;
        IMutableStorage<Results>& Unsent;
        const LevelRuntimeManager& LevelRuntime;
        IMutableStorage<DuelMetaData>& Meta;
        const Online::ICurrentUser& User;
        Online::IConnectionHandler& Connection;
        Engine::FrameClock& Clock;
    };

    explicit DuelEventManager(const Parties& parties);

    // Decides whether the coming level is a duel: once for each, until the decision is reset.
    Engine::Task<DuelEventData> FindDuel();
    // Against the nemesis, whatever the chances.
    Engine::Task<DuelEventData> ForcedFindDuel();
    // None once the player stands elsewhere: he may have come further on another device.
    std::optional<DuelEventData> GetDuelData() const;
    void ResetDuelData() { _duel->reset(); }
    // After a won level.
    bool TryWinDuel(std::int32_t moves);
    // For others to be played against.
    void ReportProgress(Online::WorldEventDuelLeveProgress result) { _results.Add(std::move(result)); }

    // The next level with a result becomes a duel.
    void ForceFirstDuel() { SetForceFirstDuel(true); }
    void ResetForceFirstDuel() { SetForceFirstDuel(false); }

    bool NeedsToFetchMoreServerDuels() const;
    Engine::Task<> UpdateCachedServerDuelData();
    void CleanUpOldServerDuels();
    void RemoveCurrentLevelFromDuelServerCache();

private:
    void SetForceFirstDuel(bool isForced);
    std::int32_t Place() const;
    // Decides where the player stands.
    DuelEventData Hold(DuelEventData duel);
    std::vector<std::int32_t> LevelsAhead() const;
    // Against a made-up player.
    Online::WorldEventDuelResponse MakeUp(Online::WorldEventDuelResponse duel);
    void Forget(std::int64_t level);

    const Parties _with;
    Online::PlayerMemory<std::optional<DuelEventData>> _duel;
    Outbox<Online::WorldEventDuelLeveProgress> _results;
};

} // namespace Vorsk::Shared
