/*
 * Serves profiles of the player himself, of others and of made-up players through one interface.
 * Lookups return a deferred profile, which may be there at once or come later, while the functions
 * that make up a profile return it directly. The cache, the event connections and the running
 * tasks belong to the object; the services it talks to are borrowed.
 */
#pragma once

#include "core/caches/DeferredLoadingCache.h"
#include "core/storage/Storage.h"
#include "engine/base/TaskScope.h"
#include "people/IUserProfileManager.h"

namespace Engine
{
class FrameClock;
class Worker;
} // namespace Engine

namespace Vorsk::Core
{
class IDateTimeProvider;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{

class ILevelProgressionManager;
struct RandomProfileSettings;

namespace Online
{
class IRPCHandler;
class ISignInService;
class SaveTargetOnlineOffline;
} // namespace Online

class UserProfileManager final : public IUserProfileManager
{
public:
    // LoadAsync knows both ids and builds their profiles here, without the server.
    static constexpr std::int64_t OnboardingId = -51;
    static constexpr std::int64_t OnboardingNemesisId = -52;

    // Holds references only, so copying it is cheap, but everything named here must outlive the
    // manager.
    struct Parties
    {
        Online::IRPCHandler& RpcHandler;
        IMutableStorage<Online::UserProfile>& OwnProfile;
        Online::SaveTargetOnlineOffline& SaveTargets;
        IImmutableStorage<Online::PlayerIdList>& LureTargets;
        ILevelProgressionManager& Progression;
        const Online::ISignInService& SignIn;
        const RandomProfileSettings& Names;
        const Core::IDateTimeProvider& Dates;
        Engine::Worker& Worker;
        Engine::FrameClock& Clock;
    };

    explicit UserProfileManager(const Parties& parties);

    std::int64_t LocalUserId() const override;
    const std::vector<std::string>& LocalUserRoles() const override;

    DeferredProfile FindUserProfile(std::int64_t userId) override;
    DeferredProfile FindUserProfileSecure(std::int64_t userId) override;
    Engine::Task<std::vector<std::optional<Online::UserProfile>>>
    FindUserProfiles(std::vector<std::int64_t> userIds) override;
    void RefreshUserProfile(std::int64_t userId) override;

    const Online::UserProfile& PlayerUserProfile() const override;
    // Reads the storage anew and doesn't raise OnPlayerChanged itself.
    void RefreshPlayer() override { _with.OwnProfile.Load(); }
    Engine::Task<> SavePet(Online::PlayerPet pet) override;
    void SaveAvatar(std::string name, Online::PlayerAvatar avatar) override;

    // Leaves the cache as it is, while the four functions below store something: the first three
    // in the cache, the last in the own profile.
    Online::UserProfile DrawStranger(Online::PetType petType) const override;
    Online::UserProfile RandomUserProfile(Online::PetType petType, std::int64_t userId) override;
    Online::UserProfile GetOnboardingDummyProfile() override;
    Online::UserProfile GetPlayerNemesisProfile(Online::PetType ownType) override;
    Engine::Task<> GenerateAutoFilledProfile() override;

private:
    Engine::Task<std::optional<Online::UserProfile>> LoadAsync(std::int64_t userId);
    std::int64_t DrawFreshId(Online::PetType petType) const;
    Online::UserProfile Keep(std::int64_t userId, Online::UserProfile profile);
    void FillUserProfileCache(const Online::PlayerIdList& players);
    Engine::Task<> ForgetIncompleteAsync(std::int64_t userId, DeferredProfile profile);
    Engine::Task<> RefreshAsync(std::int64_t userId);
    // Without a level, the one from the server stays.
    Engine::Task<> UpdateFriendAsync(std::int64_t userId, std::optional<std::int64_t> level);

    // Declared before the cache, whose loader and clock read it.
    const Parties _with;
    DeferredLoadingCache<std::int64_t, Online::UserProfile> _profiles;
    std::vector<Engine::Connection> _connections;
    // Declared last and so destroyed first, while the cache that its tasks use still exists.
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
