/*
 * Finds, makes up and keeps the profiles of players. A lookup of somebody else goes to the cache,
 * which calls LoadAsync for what it lacks; that makes up negative ids here, asks the server for
 * the others and mends what comes back. The own profile lives in its own storage and gets its
 * level from the progression when PlayerUserProfile reads it. News of friends refresh the cache
 * and raise OnUserProfileUpdated, while a new pet or avatar of the player raises OnPlayerChanged.
 * Work that nobody awaits runs in _tasks.
 */
#include "people/UserProfileManager.h"

#include "core/DateTimeProvider.h"
#include "core/Random.h"
#include "core/caches/DelegateCache.h"
#include "core/storage/PersistentKeyValueStorage.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Record.h"
#include "levels/ILevelProgressionManager.h"
#include "online/IRPCHandler.h"
#include "online/ISignInService.h"
#include "online/PlayerIdListStorages.h"
#include "people/KnownPets.h"
#include "people/MadeUpProfiles.h"
#include "people/TextInputValidator.h"
#include "people/UserProfileExtensions.h"

#include <chrono>
#include <memory>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;
using namespace std::chrono_literals;

UserProfileManager::UserProfileManager(const Parties& parties)
    : _with(parties)
    , _profiles(
          std::make_unique<DelegateCache<std::int64_t, UserProfile>>([this](std::int64_t userId)
                                                                     { return LoadAsync(userId); }),
          100, 2h, [this] { return _with.Dates.UtcNow(); },
          std::make_unique<PersistentKeyValueStorage<CacheItem<UserProfile>>>(parties.Worker, parties.Clock,
                                                                              "user_profiles"))
{
    const auto fill = [this](const PlayerIdList& players) { FillUserProfileCache(players); };
    _connections.push_back(parties.SaveTargets.OnDataUpdated.Connect(fill));
    _connections.push_back(parties.LureTargets.OnDataUpdated.Connect(fill));
    LoadOrReset(_with.OwnProfile);
    _connections.push_back(_with.RpcHandler.FriendService.OnFriendOnline.Connect(
        [this](const PlayerOnline& player)
        {
            // Going offline changes nothing here: lastSeen simply grows old until IsOnline says
            // no.
            if (player.online)
                _tasks.Start(UpdateFriendAsync(player.id, std::nullopt));
        }));
    _connections.push_back(_with.RpcHandler.FriendService.OnFriendProgression.Connect(
        [this](const PlayerLevelProgression& player)
        { _tasks.Start(UpdateFriendAsync(player.id, player.level)); }));
}

std::int64_t UserProfileManager::LocalUserId() const
{
    return _with.SignIn.UserId();
}

const std::vector<std::string>& UserProfileManager::LocalUserRoles() const
{
    return _with.SignIn.Login().roles;
}

DeferredProfile UserProfileManager::FindUserProfile(std::int64_t userId)
{
    // Answered from the own storage without a wait, since a cached copy would lag behind what the
    // player has just changed.
    if (userId == LocalUserId())
        return std::make_shared<Direct<std::int64_t, UserProfile>>(userId, PlayerUserProfile());
    return _profiles.Load(userId);
}

DeferredProfile UserProfileManager::FindUserProfileSecure(std::int64_t userId)
{
    // The caller gets the same deferred profile as from FindUserProfile, even an incomplete one.
    // The task only makes sure that the next lookup asks again and doesn't find the gaps in the
    // cache.
    DeferredProfile profile = FindUserProfile(userId);
    _tasks.Start(ForgetIncompleteAsync(userId, profile));
    return profile;
}

Engine::Task<> UserProfileManager::ForgetIncompleteAsync(std::int64_t userId, DeferredProfile deferred)
{
    // A failed load counts as incomplete, too.
    const std::optional<UserProfile> profile = co_await deferred->Result();
    if (!profile || !profile->avatar || !profile->pet)
        co_await _profiles.Invalidate(userId);
}

Engine::Task<std::vector<std::optional<UserProfile>>>
UserProfileManager::FindUserProfiles(std::vector<std::int64_t> userIds)
{
    // Every load is asked for before the first is awaited, so that they can overlap. The answer
    // has one entry for each id, in the same order, and an empty one where no profile was found.
    std::vector<DeferredProfile> loads;
    for (const std::int64_t userId : userIds)
        loads.push_back(_profiles.Load(userId));
    std::vector<std::optional<UserProfile>> profiles;
    for (const DeferredProfile& load : loads)
        profiles.push_back(co_await load->Result());
    co_return profiles;
}

// A won level doesn't save the profile, and the server's copy may come with an older level, or not come yet.
const UserProfile& UserProfileManager::PlayerUserProfile() const
{
    // The storage's own data, filled in on the way: the changes stay in memory until something
    // else saves them, and the reference shows later changes, too.
    UserProfile& own = _with.OwnProfile.Data();
    own.level = _with.Progression.CurrentLevel();
    if (own.id == 0)
        own.id = LocalUserId();
    return own;
}

Engine::Task<> UserProfileManager::SavePet(PlayerPet pet)
{
    // Changed before the event, so that listeners already see the new pet. They don't wait for the
    // save; who needs it stored awaits the returned task.
    _with.OwnProfile.Data().pet = std::move(pet);
    Engine::Task<> saved = _with.OwnProfile.SaveAsync();
    OnPlayerChanged.Raise(PlayerUserProfile());
    return saved;
}

void UserProfileManager::SaveAvatar(std::string name, PlayerAvatar avatar)
{
    // Name and avatar are both set before the one event, so no listener sees the new name with the
    // old face.
    _with.OwnProfile.Data().name = std::move(name);
    _with.OwnProfile.Data().avatar = avatar;
    _with.OwnProfile.Save();
    OnPlayerChanged.Raise(PlayerUserProfile());
}

// What the cache doesn't know. The server never hears of those who exist only here.
Engine::Task<std::optional<UserProfile>> UserProfileManager::LoadAsync(std::int64_t userId)
{
    const std::optional<PlayerPet>& ownPet = PlayerUserProfile().pet;
    // The two fixed ids are negative as well, so they must be tested before the general case
    // below. Without a chosen pet there is no opposite to build, and the nemesis falls through to
    // a random profile.
    if (userId == OnboardingId)
        co_return GetOnboardingDummyProfile();
    if (userId == OnboardingNemesisId && ownPet && ownPet->type != PetType::NotChosen)
        co_return GetPlayerNemesisProfile(ownPet->type);
    if (userId < 0)
        co_return RandomUserProfile(PetTypeOfMadeUp(userId), userId);
    Result<UserProfile> answer = co_await _with.RpcHandler.UserProfileService.LoadUserProfile({userId});
    if (answer.Value && answer.Value->id == 0) // it may have an empty one for who has left the game
        answer.Value.reset();
    // An error isn't proof that the player is gone, so only an answer without error and without
    // profile raises the event. The caller gets nothing in both cases.
    if (!answer.HasError() && !answer.Value)
        OnUserGone.Raise(userId);
    // Only a name that is there but shows nothing is replaced, by "Player". A missing or empty one
    // stays, so that HasSetupProfile can still tell that none was chosen.
    if (answer.Value && answer.Value->name && !answer.Value->name->empty() &&
        !TextInputValidator::CanBeSeen(*answer.Value->name))
        answer.Value->name = NameOf(UserProfile()); // older versions took such names
    if (answer.Value && answer.Value->pet)
    {
        PlayerPet& pet = *answer.Value->pet;
        pet.type = KnownPetType(pet.type);
        // Unlike the player's name, a missing or empty one is replaced as well, by "Pet".
        if (!TextInputValidator::CanBeSeen(pet.name.value_or("")))
            pet.name = PetNameOf(UserProfile());
    }
    co_return answer.HasError() ? std::nullopt : std::move(answer.Value);
}

std::int64_t UserProfileManager::DrawFreshId(PetType petType) const
{
    std::int64_t userId = 0;
    // Stops at the first id that the cache doesn't hold. The limit ends the search even if all
    // drawn ids are taken; then the last one is returned although it is known.
    for (int draws = 0; draws < 1000; ++draws)
    {
        userId = DrawMadeUpId(petType);
        if (!_profiles.ContainsKey(userId))
            break;
    }
    return userId;
}

UserProfile UserProfileManager::DrawStranger(PetType petType) const
{
    // Nothing is put into the cache, so the id isn't reserved: a later draw may give it again. The
    // id also serves as the seed of the profile.
    const std::int64_t userId = DrawFreshId(petType);
    UserProfile profile = MakeUpProfile(static_cast<std::int32_t>(userId), petType, _with.Names);
    profile.id = userId;
    return profile;
}

UserProfile UserProfileManager::RandomUserProfile(PetType petType, std::int64_t userId)
{
    if (userId == FreshId)
        userId = DrawFreshId(petType);
    UserProfile profile = MakeUpProfile(static_cast<std::int32_t>(userId), petType, _with.Names);
    // Makes the player count as online for the next 15 minutes.
    profile.lastSeen = _with.Dates.UtcNow().UnixMilliseconds();
    return Keep(userId, std::move(profile));
}

UserProfile UserProfileManager::GetOnboardingDummyProfile()
{
    return Keep(OnboardingId, MakeOnboardingProfile(_with.Names));
}

UserProfile UserProfileManager::GetPlayerNemesisProfile(PetType ownType)
{
    return Keep(OnboardingNemesisId, MakeNemesisProfile(KnownPetType(ownType), _with.Names));
}

Engine::Task<> UserProfileManager::GenerateAutoFilledProfile()
{
    // The made-up profile is only a source for pet, name and avatar; its id and the rest are
    // dropped. The code below relies on all three being set.
    UserProfile profile = MakeUpProfile(Core::UnpredictableSeed(), PetType::Cat, _with.Names);
    profile.avatar->eyeBrowId = 0;
    co_await SavePet(*profile.pet);
    SaveAvatar(*profile.name, *profile.avatar);
    // SaveAvatar doesn't tell when its save is done, so the profile is loaded again only after a
    // pause.
    co_await _with.Clock.DelayAsync(1s);
    RefreshPlayer();
}

UserProfile UserProfileManager::Keep(std::int64_t userId, UserProfile profile)
{
    // The profile must carry the id it is stored under. The save runs on in the background, and
    // the caller has his copy at once.
    profile.id = userId;
    _tasks.Start(_profiles.Save(userId, profile));
    return profile;
}

// The search for a pet to save or lure takes only players who are known by then.
void UserProfileManager::FillUserProfileCache(const PlayerIdList& players)
{
    for (const PlayerId& player : players.ids)
        _profiles.Load(player.id);
}

void UserProfileManager::RefreshUserProfile(std::int64_t userId)
{
    if (userId > 0) // others exist only here
        _tasks.Start(RefreshAsync(userId));
}

Engine::Task<> UserProfileManager::RefreshAsync(std::int64_t userId)
{
    const DeferredProfile deferred = _profiles.Refresh(userId);
    // Taken before the await, while the deferred may still hold the old profile. Equal records
    // raise no event; a profile that wasn't known before does.
    const std::optional<UserProfile> before = deferred->CurrentValue();
    const std::optional<UserProfile> profile = co_await deferred->Result();
    if (profile && !(before && Engine::RecordsEqual(*before, *profile)))
        OnUserProfileUpdated.Raise(*profile);
}

// Who plays may have given himself another name or face, too.
Engine::Task<> UserProfileManager::UpdateFriendAsync(std::int64_t userId, std::optional<std::int64_t> level)
{
    const DeferredProfile deferred = _profiles.Refresh(userId);
    std::optional<UserProfile> profile = co_await deferred->Result();
    // Without a profile there is nothing to attach the level to, so the news is dropped.
    if (!profile)
        co_return;
    // The news itself shows that the friend is playing now. A level in it beats the server's: with
    // 11 from the server and 12 in the news, 12 is kept; without one, 11 stays. The changed copy
    // must then be saved over what the refresh has stored.
    profile->lastSeen = _with.Dates.UtcNow().UnixMilliseconds();
    profile->level = level.value_or(profile->level);
    _tasks.Start(_profiles.Save(userId, *profile));
    OnUserProfileUpdated.Raise(*profile);
}

std::vector<UserProfile> UserIdListToProfiles(IUserProfileManager& manager,
                                              std::span<const std::int64_t> userIds)
{
    // Keeps the order of the ids and skips those without a profile at hand, so the result can be
    // shorter. The lookup starts the missing loads, but nothing here waits for them.
    std::vector<UserProfile> profiles;
    for (const std::int64_t userId : userIds)
        if (const DeferredProfile deferred = manager.FindUserProfile(userId); deferred->CurrentValue())
            profiles.push_back(*deferred->CurrentValue());
    return profiles;
}

} // namespace Vorsk::Shared
