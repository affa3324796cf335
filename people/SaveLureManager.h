#pragma once

#include "core/storage/Storage.h"
#include "economy/IPetYard.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerMemory.h"
#include "online/StorageReloadHandler.h"
#include "people/SaveLureData.h"
#include "switcher/board/LevelData.h"

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{

class AlertManager;
class IFeatureUnlockManager;
class IFriendManager;
class IUserProfileManager;
struct PetLureLog;
class PetNewsSender;
class UserStatsManager;

namespace Online
{
class IRPCHandler;
class SaveTargetOnlineOffline;
} // namespace Online

struct PetCaptureResult
{
    std::optional<Shared::CollectedPet> CollectedPet = {};
    bool WasRevenged = false;

    bool Success() const { return CollectedPet.has_value(); }
};

// Pets between yards. Rescue levels bring home a pet of the player's team, lure levels take one of the other.
// A won level collects the target's pet; one that collects none feeds the pet whose turn it is. Others may
// lure the player's own pet, and then the next rescue level is about that.
class SaveLureManager final : public IPetYard, public Engine::IStartable, public Online::IAccountCache
{
public:
    static constexpr std::size_t MaxSaves = 4;
    static constexpr std::size_t MaxLures = 2;
    static constexpr std::size_t MaxRevengeTargets = 3;
    static constexpr std::chrono::minutes LuredProtectionTime{15};

    struct Parties
    {
        IUserProfileManager& Profiles;
        const IFeatureUnlockManager& Features;
        IMutableStorage<SaveLureData>& Record;
        IImmutableStorage<Online::PlayerIdList>& LureTargets;
        Online::SaveTargetOnlineOffline& SaveTargets;
        Online::IRPCHandler& RpcHandler;
        UserStatsManager& Stats;
        AlertManager& Alerts;
        const PetLureLog& LureLog;
        PetNewsSender& News;
        const IFriendManager& Friends;
        Dorvik::Events::Meta& Tracking;
        const Core::IDateTimeProvider& Dates;
        const Online::ICurrentUser& User;
    };

    explicit SaveLureManager(const Parties& parties);

    // Another player has lured the own pet. Who raises it waits for the last handler's task; each handler
    // runs its work in a scope of its own.
    Engine::Query<Engine::Task<>(const Online::UserProfile&)> OnPlayerPetCaught;
    Engine::Event<const Online::UserProfile&> OnPlayerSavedPet;
    Engine::Event<const Online::UserProfile&> OnPlayerLuredPet;
    Engine::Event<std::int64_t> OnRevengeTargetAdded;

    void Start() override { LoadRemoteTargets(); }
    // To be called again when the player has made his first pet.
    void LoadRemoteTargets();

    // A target stays until its pet is collected, however often the level is tried.
    std::optional<Online::UserProfile> FindPetSaveTarget() override;
    std::optional<Online::UserProfile> FindPetLureTarget() override;
    void ResetTargets();
    void ForgetAccount() override { ResetTargets(); }

    // Takes in the pet that a won level was about, for so many portions. There is none in the result when it
    // is here already.
    PetCaptureResult TryCapturePet(const Online::UserProfile& target, Switcher::ZandorModeType mode,
                                   std::int32_t portions)
    {
        return mode == Switcher::ZandorModeType::Lure ? TryLurePet(target, portions)
                                                      : TrySavePet(target, portions);
    }
    PetCaptureResult TrySavePet(const Online::UserProfile& target, std::int32_t portions);
    PetCaptureResult TryLurePet(const Online::UserProfile& target, std::int32_t portions);

    // Feeds the pet whose turn it is, and answers it.
    std::optional<CollectedPet> Progress();
    std::optional<CollectedPet> GetEatingPet() const;
    // Lured pets that have eaten may go home. Answers whose.
    std::vector<std::int64_t> MaybeTriggerCaughtPetReturn(bool forced);
    bool IsYardFull() const override;
    // Its period is over: a full yard counts no more, though the guests still wait for the player.
    void Expire();
    const SaveLureData& CollectedPets() const { return _with.Record.Data(); }
    // Everybody goes home, but a newcomer's first pet only after its meal. Those who have eaten up are
    // remembered until they have taken their leave.
    void Reset();
    void ForgetFormerGuests();

    bool IsPlayerPetLured() const { return _with.Record.Data().PlayerPetLured; }
    std::int64_t GetPlayerPetLuredId() const { return _with.Record.Data().PlayerPetLuredId; }
    bool IsPlayerPetEating() const;
    bool IsPlayerPetLureAvailable() const;
    Engine::Task<> TriggerPlayerPetCaught(Online::UserProfile by);
    // In the event for those who have played all levels, the pet stays where it is.
    Engine::Task<> TriggerPlayerPetCaughtEoc(Online::UserProfile by);
    void SetPetLured(const Online::UserProfile& by);
    // Neither saves nor tells.
    void SavePlayerPet();

    // Lure levels prefer those whom the player has put on this list.
    std::vector<Online::UserProfile> GetRevengeTargets() const;
    bool IsRevengeTarget(std::int64_t userId) const;
    bool AddRevengeTarget(std::int64_t userId);
    bool RemoveRevengeTarget(std::int64_t userId);

    void SaveStorage() { _with.Record.Save(); }

private:
    struct Targets
    {
        std::optional<Online::UserProfile> Save;
        std::optional<Online::UserProfile> Lure;
    };

    bool IsOwn(std::int64_t userId) const;
    std::optional<Online::UserProfile> FindCandidate(std::int64_t userId,
                                                     const std::vector<CollectedPet>& collected) const;
    std::vector<Online::UserProfile> FindCandidates(const Online::PlayerIdList& players,
                                                    const std::vector<CollectedPet>& collected) const;
    Online::UserProfile MakeUpTarget(Online::PetType type) const;
    Online::UserProfile ChooseSaveTarget();
    Online::UserProfile ChooseLureTarget();
    PetCaptureResult Collect(const Online::UserProfile& target, std::vector<CollectedPet>& yard,
                             std::int32_t portions) const;
    CollectedPet* FindEatingPet() const;
    void MakeRoom(const CollectedPet& fed);

    const Parties _with;
    Online::PlayerMemory<Targets> _targets;
    Online::PlayerMemory<bool> _isPeriodOver;
    Engine::Connection _userGone;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
