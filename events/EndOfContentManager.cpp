#include "events/EndOfContentManager.h"

#include "analytics/events/Meta.h"
#include "core/DateTimeProvider.h"
#include "core/Debug.h"
#include "core/KeyValueStore.h"
#include "engine/base/FrameClock.h"
#include "events/OnlineEventManager.h"
#include "levels/ILevelProgressionManager.h"
#include "online/IRPCHandler.h"
#include "online/ReleaseMetaDataCache.h"
#include "online/VersionUpdateService.h"
#include "people/AlertManager.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/UserStatsManager.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;

namespace
{

constexpr int maxRequests = 4;
constexpr int maxCandidates = 6;
constexpr auto cachedPlacementKey = "CachedPlacementKey";
constexpr auto previousCachedPlacementKey = "PreviousCachedPlacementKey";
constexpr int firstPlacement = 20;

} // namespace

EndOfContentManager::EndOfContentManager(IMutableStorage<EoCLureData>& record, IUserProfileManager& profiles,
                                         UserStatsManager& stats, OnlineEventManager& events,
                                         IRPCHandler& rpcHandler, AlertManager& alerts,
                                         const ILevelProgressionManager& progression,
                                         ReleaseMetaDataCache& releases, IVersionUpdateService& versions,
                                         Dorvik::Events::Meta& tracking, Core::IKeyValueStore& preferences,
                                         const Core::IDateTimeProvider& dates, const ICurrentUser& user,
                                         Engine::FrameClock& clock)
    : _record(record)
    , _profiles(profiles)
    , _stats(stats)
    , _events(events)
    , _rpcHandler(rpcHandler)
    , _alerts(alerts)
    , _progression(progression)
    , _releases(releases)
    , _versions(versions)
    , _tracking(tracking)
    , _preferences(preferences)
    , _dates(dates)
    , _clock(clock)
    , _target(user)
{
    LoadOrReset(_record);
}

bool EndOfContentManager::IsInEndOfContent() const
{
    return _progression.IsInEndOfContent();
}

void EndOfContentManager::EocDynamicConfigUpdate()
{
    _tasks.Start(LearnOfReleasesAsync());
}

Engine::Task<> EndOfContentManager::LearnOfReleasesAsync()
{
    const Result<ReleaseMetadata> release = co_await _versions.GetReleaseInfo();
    if (!release.HasError() && release.Value)
        _releases.NewDataReceived(*release.Value);
}

Engine::Task<std::int64_t> EndOfContentManager::FetchEoCTargetAsync()
{
    for (int request = 1; request <= maxRequests; ++request)
    {
        const Result<WorldEventLurePetResponse> answer =
            co_await _rpcHandler.WorldEventLureService.PetLureAttemptByEventId({.id = GroupInstanceKey});
        if (!answer.HasError() && answer.Value)
            co_return answer.Value->orignalOwnerId;
        if (request < maxRequests)
            co_await _clock.DelayAsync(std::chrono::milliseconds(50));
    }
    Debug::LogError("Failed to fetch target");
    co_return 0;
}

Engine::Task<std::optional<UserProfile>> EndOfContentManager::FindEndOfContentTarget()
{
    for (int candidate = 0; candidate < maxCandidates; ++candidate)
    {
        const std::int64_t owner = co_await FetchEoCTargetAsync();
        if (owner == 0)
            break;
        const DeferredProfile deferred = _profiles.FindUserProfile(owner);
        const std::optional<UserProfile> profile = co_await deferred->Result();
        if (profile && HasSetupProfile(&*profile) && HasValidPet(&*profile))
            co_return * _target = profile;
    }
    const PetType wanted = Opposite(TeamOf(_profiles.PlayerUserProfile()));
    co_return * _target = _profiles.RandomUserProfile(wanted, IUserProfileManager::FreshId);
}

EndOfContentCapture EndOfContentManager::TryEndOfContentPet()
{
    const std::optional<UserProfile> target = std::exchange(*_target, std::nullopt);
    if (!target)
        return {};
    const std::int64_t player = _profiles.LocalUserId();
    const bool isOwn = target->id == player;
    EoCLureData& pets = _record.Data();
    if (isOwn)
    {
        pets.PlayerPetLured = false;
        pets.PlayerPetLureTime = _dates.UtcNow();
    }
    else
        pets.LuredPets.push_back(target->id);
    _record.Save();
    _stats.IncrementPlayerStat(isOwn ? Statistic::OwnPetSaved : Statistic::PetsSaved, 1);
    _alerts.AddAlert(isOwn ? AlertType::PetSavedEndOfContent : AlertType::PetEndOfContent, target->id,
                     player);
    _tasks.Start(_rpcHandler.WorldEventLureService.PetLuredByEventId(
        {.eventId = GroupInstanceKey, .userId = target->id}));
    return {.IsCaptured = true, .IsOwnPet = isOwn};
}

void EndOfContentManager::Progress(std::int32_t value)
{
    _tasks.Start(_events.Progress(EventId::EndOfContent, value));
    _stats.IncrementPlayerStat(Statistic::EoCTotalMedals, value);
}

void EndOfContentManager::ExpirePet(std::int64_t userId)
{
    std::erase(_record.Data().LuredPets, userId);
    _record.Save();
    _alerts.AddAlert(AlertType::PetReturnedEndOfContent, _profiles.LocalUserId(), userId);
}

void EndOfContentManager::ResetCaughtPets()
{
    EoCLureData& pets = _record.Data();
    pets.LuredPets.clear();
    pets.PlayerPetLured = false;
    pets.PlayerPetLureTime = Engine::DateTime::FromUnixMilliseconds(0);
    _record.Save();
}

void EndOfContentManager::SetPetLured(const UserProfile& by)
{
    EoCLureData& pets = _record.Data();
    pets.PlayerPetLured = true;
    pets.PlayerPetLureTime = _dates.UtcNow();
    pets.PlayerPetLuredId = by.id;
    _record.Save();
    _stats.IncrementPlayerStat(Statistic::OwnPetLured, 1);
    _alerts.AddAlert(AlertType::PetGroltedEndOfContent, by.id, _profiles.LocalUserId());
    _tracking.SocialPetGrolted(by.id);
}

std::int32_t EndOfContentManager::GetLastKnownPlacement() const
{
    return _preferences.GetInt(cachedPlacementKey, firstPlacement);
}

std::int32_t EndOfContentManager::GetSelfPlacement()
{
    const std::optional<WorldEventInstanceEntry> instance = _events.Status(EventId::EndOfContent);
    if (!instance)
        return GetLastKnownPlacement();
    const auto& rows = instance->items;
    const auto own = std::ranges::find(rows, _profiles.LocalUserId(), &LeaderboardEntry::userId);
    const auto place = own == rows.end() ? 0 : static_cast<std::int32_t>(own - rows.begin()) + 1;
    _preferences.SetInt(previousCachedPlacementKey, _preferences.GetInt(cachedPlacementKey, 0));
    _preferences.SetInt(cachedPlacementKey, place);
    return place;
}

std::optional<std::int32_t> EndOfContentManager::GetRankUpPlacement()
{
    const std::int32_t previous = _preferences.GetInt(previousCachedPlacementKey, firstPlacement);
    const std::int32_t place = GetSelfPlacement();
    return place > 0 && place < previous ? std::optional(place) : std::nullopt;
}

} // namespace Vorsk::Shared
