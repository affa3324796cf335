#include "people/UserProfileManager.h"

#include "core/DateTimeProvider.h"
#include "core/Random.h"
#include "core/WeightedRandom.h"
#include "core/caches/DelegateCache.h"
#include "core/storage/PersistentKeyValueStorage.h"
#include "economy/ILevelProgressionManager.h"
#include "engine/base/Errors.h"
#include "engine/base/FrameClock.h"
#include "online/IRPCHandler.h"
#include "online/ISignInService.h"
#include "online/PlayerIdListStorages.h"
#include "people/RandomProfileSettings.h"
#include "people/UserProfileExtensions.h"

#include <array>
#include <chrono>
#include <memory>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;
using namespace std::chrono_literals;

using Core::WeightedRandom::GetRandom;

namespace
{

// 2024-03-11 12:00:00 UTC, for all who exist only on this device.
constexpr std::int64_t created = 1'710'158'400'000;
constexpr std::array<std::int64_t, 7> randomHair{7, 6, 3, 2, 0, 1, 0};

// An id carries the type of the pet in its last three digits.
PetType PetTypeOf(std::int64_t madeUpId)
{
    const auto type = static_cast<PetType>(-(madeUpId % 1000));
    return Engine::EnumName(type).empty() ? PetType::Cat : type;
}

// Both ends included.
std::int64_t Draw(Core::RandomSource& random, int from, int to)
{
    return from + Core::PickIndex(random, to - from + 1);
}

} // namespace

UserProfileManager::UserProfileManager(IRPCHandler& rpcHandler, IMutableStorage<UserProfile>& ownProfile,
                                       SaveTargetOnlineOffline& saveTargets,
                                       IImmutableStorage<PlayerIdList>& lureTargets,
                                       ILevelProgressionManager& progression, const ISignInService& signIn,
                                       const RandomProfileSettings& names,
                                       const Core::IDateTimeProvider& dates, Engine::Worker& worker,
                                       Engine::FrameClock& clock)
    : _rpcHandler(rpcHandler)
    , _ownProfile(ownProfile)
    , _progression(progression)
    , _signIn(signIn)
    , _names(names)
    , _dates(dates)
    , _clock(clock)
    , _profiles(
          std::make_unique<DelegateCache<std::int64_t, UserProfile>>([this](std::int64_t userId)
                                                                     { return LoadAsync(userId); }),
          100, 2h, [&dates] { return dates.UtcNow(); },
          std::make_unique<PersistentKeyValueStorage<CacheItem<UserProfile>>>(worker, clock, "user_profiles"))
{
    _connections.push_back(_progression.OnLevelProgressionUpdated.Connect(
        [this] { _ownProfile.Data().level = _progression.CurrentLevel(); }));
    const auto fill = [this](const PlayerIdList& players) { FillUserProfileCache(players); };
    _connections.push_back(saveTargets.OnDataUpdated.Connect(fill));
    _connections.push_back(lureTargets.OnDataUpdated.Connect(fill));
    LoadOrReset(_ownProfile);
    _connections.push_back(_rpcHandler.FriendService.OnFriendOnline.Connect(
        [this](const PlayerOnline& player)
        {
            if (player.online)
                _tasks.Start(UpdateFriendAsync(player.id, std::nullopt));
        }));
    _connections.push_back(_rpcHandler.FriendService.OnFriendProgression.Connect(
        [this](const PlayerLevelProgression& player)
        { _tasks.Start(UpdateFriendAsync(player.id, player.level)); }));
}

std::int64_t UserProfileManager::LocalUserId() const
{
    return _signIn.UserId();
}

const std::vector<std::string>& UserProfileManager::LocalUserRoles() const
{
    return _signIn.Login().roles;
}

DeferredProfile UserProfileManager::FindUserProfile(std::int64_t userId)
{
    if (userId == LocalUserId())
        return std::make_shared<Direct<std::int64_t, UserProfile>>(userId, PlayerUserProfile());
    return _profiles.Load(userId);
}

DeferredProfile UserProfileManager::FindUserProfileSecure(std::int64_t userId)
{
    DeferredProfile profile = FindUserProfile(userId);
    _tasks.Start(ForgetIncompleteAsync(userId, profile));
    return profile;
}

Engine::Task<> UserProfileManager::ForgetIncompleteAsync(std::int64_t userId, DeferredProfile deferred)
{
    const std::optional<UserProfile> profile = co_await deferred->Result();
    if (!profile || !profile->avatar || !profile->pet)
        co_await _profiles.Invalidate(userId);
}

DeferredProfile UserProfileManager::FindUserProfileDeleteCache(std::int64_t userId)
{
    _tasks.Start(_profiles.Invalidate(userId));
    return FindUserProfile(userId);
}

Engine::Task<std::vector<std::optional<UserProfile>>>
UserProfileManager::FindUserProfiles(std::vector<std::int64_t> userIds)
{
    std::vector<DeferredProfile> loads;
    for (const std::int64_t userId : userIds)
        loads.push_back(_profiles.Load(userId));
    std::vector<std::optional<UserProfile>> profiles;
    for (const DeferredProfile& load : loads)
        profiles.push_back(co_await load->Result());
    co_return profiles;
}

Engine::Task<> UserProfileManager::SavePet(PlayerPet pet)
{
    _ownProfile.Data().pet = std::move(pet);
    return _ownProfile.SaveAsync();
}

void UserProfileManager::SaveAvatar(std::string name, PlayerAvatar avatar)
{
    _ownProfile.Data().name = std::move(name);
    _ownProfile.Data().avatar = avatar;
    _ownProfile.Save();
}

// What the cache doesn't know. The server never hears of those who exist only here.
Engine::Task<std::optional<UserProfile>> UserProfileManager::LoadAsync(std::int64_t userId)
{
    const std::optional<PlayerPet>& ownPet = PlayerUserProfile().pet;
    if (userId == OnboardingId)
        co_return GetOnboardingDummyProfile();
    if (userId == OnboardingNemesisId && ownPet && ownPet->type != PetType::NotChosen)
        co_return GetPlayerNemesisProfile(ownPet->type);
    if (userId < 0)
        co_return RandomUserProfile(PetTypeOf(userId), userId);
    Result<UserProfile> answer = co_await _rpcHandler.UserProfileService.LoadUserProfile({userId});
    co_return answer.HasError() ? std::nullopt : std::move(answer.Value);
}

std::int64_t UserProfileManager::DrawFreshId(PetType petType) const
{
    std::int64_t userId = 0;
    for (int draws = 0; draws < 1000; ++draws)
    {
        userId =
            -static_cast<std::int64_t>(petType) - 1000 * Draw(Core::WeightedRandom::DefaultRandom(), 2, 9999);
        if (!_profiles.ContainsKey(userId))
            break;
    }
    return userId;
}

UserProfile UserProfileManager::RandomUserProfile(PetType petType, std::int64_t userId)
{
    if (userId == FreshId)
        userId = DrawFreshId(petType);
    Core::MersenneTwisterRandom random(static_cast<std::int32_t>(userId));
    UserProfile profile = MakeUp(random, petType);
    profile.id = userId;
    profile.lastSeen = _dates.UtcNow().UnixMilliseconds();
    Keep(profile);
    return profile;
}

// Takes every draw in a fixed order: the same id must give the same player on every device.
UserProfile UserProfileManager::MakeUp(Core::MersenneTwisterRandom& random, PetType petType) const
{
    UserProfile profile{.created = created};
    PlayerAvatar avatar{.eyeBrowId = 1};
    PlayerPet pet{.type = petType};
    avatar.headId = Draw(random, 1, 2);
    profile.name = GetRandom(avatar.headId == 1 ? _names.MaleNames : _names.FemaleNames, random);
    pet.name = GetRandom(_names.PetNames, random);
    pet.colorId = Draw(random, 1, 10);
    pet.patternId = Draw(random, 0, 9);
    profile.level = Draw(random, 1, 124);
    profile.country = GetRandom(_names.Countries, random);
    avatar.skinToneId = Draw(random, 1, 9);
    avatar.hairColorId = Draw(random, 1, 5);
    avatar.hairId = randomHair[static_cast<std::size_t>(Draw(random, 0, 6))];
    profile.avatar = avatar;
    profile.pet = std::move(pet);
    return profile;
}

UserProfile UserProfileManager::GetOnboardingDummyProfile()
{
    UserProfile profile{
        .id = OnboardingId,
        .name = _names.Onboarding.Player,
        .country = "GB",
        .avatar = PlayerAvatar{.headId = 2,
                               .skinToneId = 3,
                               .hairId = 19,
                               .hairColorId = 3,
                               .eyeColorId = 3,
                               .eyeBrowId = 1},
        .pet = PlayerPet{.name = _names.Onboarding.Pet, .type = PetType::Dog, .patternId = 5, .colorId = 1},
        .level = 1,
        .created = created};
    Keep(profile);
    return profile;
}

UserProfile UserProfileManager::GetPlayerNemesisProfile(PetType ownType)
{
    if (ownType != PetType::Cat && ownType != PetType::Dog)
        throw Engine::ArgumentOutOfRangeError("type",
                                              std::to_string(static_cast<int>(ownType)) + " is no team");
    const bool hasCat = ownType == PetType::Dog;
    const FixedNames& names = hasCat ? _names.Nemesis.Cat : _names.Nemesis.Dog;
    UserProfile profile{.id = OnboardingNemesisId,
                        .name = names.Player,
                        .country = "GB",
                        .avatar = PlayerAvatar{.headId = 1,
                                               .skinToneId = 3,
                                               .hairId = 6,
                                               .hairColorId = hasCat ? 4 : 5,
                                               .eyeColorId = 4,
                                               .eyeBrowId = 1},
                        .pet = PlayerPet{.name = names.Pet,
                                         .type = Opposite(ownType),
                                         .patternId = hasCat ? 1 : 6,
                                         .colorId = hasCat ? 10 : 9},
                        .level = 127,
                        .created = created};
    Keep(profile);
    return profile;
}

Engine::Task<> UserProfileManager::GenerateAutoFilledProfile()
{
    Core::MersenneTwisterRandom random(Core::UnpredictableSeed());
    UserProfile profile = MakeUp(random, PetType::Cat);
    profile.avatar->eyeBrowId = 0;
    co_await SavePet(*profile.pet);
    SaveAvatar(*profile.name, *profile.avatar);
    co_await _clock.DelayAsync(1s);
    RefreshPlayer();
}

void UserProfileManager::Keep(const UserProfile& profile)
{
    _tasks.Start(_profiles.Save(profile.id, profile));
}

// The search for a pet to save or lure takes only players who are known by then.
void UserProfileManager::FillUserProfileCache(const PlayerIdList& players)
{
    for (const PlayerId& player : players.ids)
        _profiles.Load(player.id);
}

Engine::Task<> UserProfileManager::UpdateFriendAsync(std::int64_t userId, std::optional<std::int64_t> level)
{
    const DeferredProfile deferred = _profiles.Load(userId);
    std::optional<UserProfile> profile = co_await deferred->Result();
    if (!profile)
        co_return;
    profile->lastSeen = _dates.UtcNow().UnixMilliseconds();
    profile->level = level.value_or(profile->level);
    _tasks.Start(_profiles.Save(userId, *profile));
    OnUserProfileUpdated.Raise(*profile);
}

std::vector<UserProfile> UserIdListToProfiles(IUserProfileManager& manager,
                                              std::span<const std::int64_t> userIds)
{
    std::vector<UserProfile> profiles;
    for (const std::int64_t userId : userIds)
        if (const DeferredProfile deferred = manager.FindUserProfile(userId); deferred->CurrentValue())
            profiles.push_back(*deferred->CurrentValue());
    return profiles;
}

} // namespace Vorsk::Shared
