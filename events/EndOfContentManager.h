#pragma once

#include "core/storage/Storage.h"
#include "engine/base/TaskScope.h"
#include "events/IEndOfContentTargets.h"
#include "events/OnlineEventRecords.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Core
{
class IDateTimeProvider;
class IKeyValueStore;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{

class AlertManager;
class ILevelProgressionManager;
class IUserProfileManager;
class OnlineEventManager;
struct PetLureLog;
class PetNewsSender;
class SaveLureManager;
class UserStatsManager;

namespace Online
{
class IRPCHandler;
class IVersionUpdateService;
class ReleaseMetaDataCache;
} // namespace Online

struct EndOfContentCapture
{
    bool IsCaptured = false;
    bool IsOwnPet = false;
};

// Who has played every level plays on for medals and a place on a leaderboard. In the pet levels of that show
// the server names the pet to play for, also the player's own when another holds it.
class EndOfContentManager final : public IEndOfContentTargets
{
public:
    struct Parties
    {
        IMutableStorage<EoCLureData>& Record;
        IUserProfileManager& Profiles;
        UserStatsManager& Stats;
        OnlineEventManager& OnlineEvents;
        Online::IRPCHandler& RpcHandler;
        AlertManager& Alerts;
        const PetLureLog& LureLog;
        PetNewsSender& News;
        SaveLureManager& Pranks;
        const ILevelProgressionManager& Progression;
        Online::ReleaseMetaDataCache& Releases;
        Online::IVersionUpdateService& Versions;
        Core::IKeyValueStore& Preferences;
        const Core::IDateTimeProvider& Dates;
        Engine::FrameClock& Clock;
    };

    explicit EndOfContentManager(const Parties& parties);

    bool IsInEndOfContent() const;
    // Learns of new levels before the player runs out of them.
    void EocDynamicConfigUpdate();
    Engine::Task<> LearnOfReleasesAsync();

    // A made-up one when the server names none soon.
    Engine::Task<std::optional<Online::UserProfile>> FindEndOfContentTarget() override;
    // Of a won level. One that is here already isn't caught again.
    EndOfContentCapture TryEndOfContentPet(const Online::UserProfile& target);
    void Progress(std::int32_t value);

    const std::vector<std::int64_t>& CaughtPets() const { return _with.Record.Data().LuredPets; }
    void ExpirePet(std::int64_t userId);
    // There is room for ten. Answers whose pet had to make way.
    std::optional<std::int64_t> MakeRoom();
    void ResetCaughtPets();
    bool IsPlayerPetLured() const { return _with.Record.Data().PlayerPetLured; }
    std::int64_t GetPlayerPetLuredId() const override { return _with.Record.Data().PlayerPetLuredId; }
    void SetPetLured(const Online::UserProfile& by);

    // On the leaderboard, counted from 1; 0 for who isn't on it.
    std::int32_t GetSelfPlacement();
    std::int32_t GetLastKnownPlacement() const;
    // The new place, when it is better than at the last visit.
    std::optional<std::int32_t> GetRankUpPlacement();

    // The event as the lure service knows it.
    std::string GroupInstanceKey = "EoC";

private:
    // Earlier rounds say nothing about a new one.
    void ForgetPlacement();
    std::string ShowId() const;
    // 0 when the server names nobody.
    Engine::Task<std::int64_t> FetchEoCTargetAsync();
    // Nothing when it names none with a pet.
    Engine::Task<std::optional<Online::UserProfile>> FindNamedTargetAsync();

    const Parties _with;
    Engine::Connection _roundBegan;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
