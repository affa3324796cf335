#include "events/EndOfContentManager.h"

#include "core/DateTimeProvider.h"
#include "core/Debug.h"
#include "core/KeyValueStore.h"
#include "engine/base/Timeout.h"
#include "events/OnlineEventManager.h"
#include "levels/ILevelProgressionManager.h"
#include "online/IRPCHandler.h"
#include "online/ReleaseMetaDataCache.h"
#include "online/VersionUpdateService.h"
#include "people/AlertManager.h"
#include "people/IUserProfileManager.h"
#include "people/PetLureLog.h"
#include "people/PetNews.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"
#include "people/UserStatsManager.h"

#include <algorithm>
#include <chrono>
#include <cstddef>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;

namespace
{

constexpr int maxRequests = 4;
constexpr int maxCandidates = 6;
constexpr auto patience = std::chrono::seconds(2); // with a slow server: the player wants to play
constexpr auto cachedPlacementKey = "CachedPlacementKey";
constexpr auto previousCachedPlacementKey = "PreviousCachedPlacementKey";
constexpr int firstPlacement = 20;
constexpr std::size_t maxCaughtPets = 10;

} // namespace

EndOfContentManager::EndOfContentManager(const Parties& parties)
    : _with(parties)
{
    LoadOrReset(_with.Record);
    _roundBegan = _with.OnlineEvents.OnRoundBegan.Connect([this] { ForgetPlacement(); });
}

bool EndOfContentManager::IsInEndOfContent() const
{
    return _with.Progression.IsInEndOfContent();
}

void EndOfContentManager::EocDynamicConfigUpdate()
{
    _tasks.Start(LearnOfReleasesAsync());
}

Engine::Task<> EndOfContentManager::LearnOfReleasesAsync()
{
    const Result<ReleaseMetadata> release = co_await _with.Versions.GetReleaseInfo();
    if (!release.HasError() && release.Value)
        _with.Releases.NewDataReceived(*release.Value);
}

// Who is in a round knows it before the server has told of its plugins.
std::string EndOfContentManager::ShowId() const
{
    const std::optional<WorldEventInstanceEntry> round = _with.OnlineEvents.Status(EventId::EndOfContent);
    return round && round->eventId ? *round->eventId : GroupInstanceKey;
}

Engine::Task<std::int64_t> EndOfContentManager::FetchEoCTargetAsync()
{
    for (int request = 1; request <= maxRequests; ++request)
    {
        const Result<WorldEventLurePetResponse> answer =
            co_await _with.RpcHandler.WorldEventLureService.PetLureAttemptByEventId({.id = ShowId()});
        if (!answer.HasError() && answer.Value)
            co_return answer.Value->orignalOwnerId;
        if (request < maxRequests)
            co_await _with.Clock.DelayAsync(std::chrono::milliseconds(50));
    }
    Debug::LogError("Failed to fetch target");
    co_return 0;
}

Engine::Task<std::optional<UserProfile>> EndOfContentManager::FindNamedTargetAsync()
{
    for (int candidate = 0; candidate < maxCandidates; ++candidate)
    {
        const std::int64_t owner = co_await FetchEoCTargetAsync();
        if (owner == 0)
            break;
        const DeferredProfile deferred = _with.Profiles.FindUserProfile(owner);
        const std::optional<UserProfile> profile = co_await deferred->Result();
        if (profile && HasSetupProfile(&*profile) && HasValidPet(&*profile))
            co_return profile;
    }
    co_return std::nullopt;
}

Engine::Task<std::optional<UserProfile>> EndOfContentManager::FindEndOfContentTarget()
{
    if (auto named = co_await Engine::FindInTime(_with.Clock, patience, FindNamedTargetAsync()))
        co_return named;
    const PetType wanted = Opposite(TeamOf(_with.Profiles.PlayerUserProfile()));
    co_return _with.Profiles.RandomUserProfile(wanted, IUserProfileManager::FreshId);
}

EndOfContentCapture EndOfContentManager::TryEndOfContentPet(const UserProfile& target)
{
    const std::int64_t player = _with.Profiles.LocalUserId();
    const bool isOwn = target.id == player;
    _with.Pranks.RemoveRevengeTarget(target.id);
    EoCLureData& pets = _with.Record.Data();
    if (isOwn)
    {
        pets.PlayerPetLured = false;
        pets.PlayerPetLureTime = _with.Dates.UtcNow();
    }
    else if (std::ranges::find(pets.LuredPets, target.id) != pets.LuredPets.end())
        return {};
    else
        pets.LuredPets.push_back(target.id);
    _with.Record.Save();
    _with.Stats.IncrementPlayerStat(isOwn ? Statistic::OwnPetSaved : Statistic::PetsSaved, 1);
    _with.Alerts.AddAlert(isOwn ? AlertType::PetSavedEndOfContent : AlertType::PetEndOfContent, target.id,
                          player);
    if (target.id > 0)
        _with.News.Tell({.OwnerId = target.id, .ShowId = ShowId()});
    return {.IsCaptured = true, .IsOwnPet = isOwn};
}

void EndOfContentManager::Progress(std::int32_t value)
{
    _tasks.Start(_with.OnlineEvents.Progress(EventId::EndOfContent, value));
    _with.Stats.IncrementPlayerStat(Statistic::EoCTotalMedals, value);
}

void EndOfContentManager::ExpirePet(std::int64_t userId)
{
    std::erase(_with.Record.Data().LuredPets, userId);
    _with.Record.Save();
    _with.Alerts.AddAlert(AlertType::PetReturnedEndOfContent, _with.Profiles.LocalUserId(), userId);
}

std::optional<std::int64_t> EndOfContentManager::MakeRoom()
{
    if (CaughtPets().size() <= maxCaughtPets)
        return std::nullopt;
    const std::int64_t oldest = CaughtPets().front();
    ExpirePet(oldest);
    return oldest;
}

void EndOfContentManager::ResetCaughtPets()
{
    EoCLureData& pets = _with.Record.Data();
    pets.LuredPets.clear();
    pets.PlayerPetLured = false;
    pets.PlayerPetLureTime = Engine::DateTime::FromUnixMilliseconds(0);
    _with.Record.Save();
}

void EndOfContentManager::SetPetLured(const UserProfile& by)
{
    _with.LureLog.Write(_with.Record, by.id, AlertType::PetGroltedEndOfContent);
}

std::int32_t EndOfContentManager::GetLastKnownPlacement() const
{
    return _with.Preferences.GetInt(cachedPlacementKey, firstPlacement);
}

void EndOfContentManager::ForgetPlacement()
{
    if (const auto round = _with.OnlineEvents.Status(EventId::EndOfContent))
        for (const auto* key : {cachedPlacementKey, previousCachedPlacementKey})
            _with.Preferences.SetInt(key, GetUserIdPlace(round->items, _with.Profiles.LocalUserId()));
}

std::int32_t EndOfContentManager::GetSelfPlacement()
{
    const std::optional<WorldEventInstanceEntry> instance = _with.OnlineEvents.Status(EventId::EndOfContent);
    if (!instance)
        return GetLastKnownPlacement();
    const std::int32_t place = GetUserIdPlace(instance->items, _with.Profiles.LocalUserId());
    _with.Preferences.SetInt(previousCachedPlacementKey, _with.Preferences.GetInt(cachedPlacementKey, 0));
    _with.Preferences.SetInt(cachedPlacementKey, place);
    return place;
}

std::optional<std::int32_t> EndOfContentManager::GetRankUpPlacement()
{
    const std::int32_t previous = _with.Preferences.GetInt(previousCachedPlacementKey, firstPlacement);
    const std::int32_t place = GetSelfPlacement();
    return place > 0 && place < previous ? std::optional(place) : std::nullopt;
}

} // namespace Vorsk::Shared
