#include "app/records/StoredRecords.h"
#include "core/DateTimeProvider.h"
#include "core/storage/StorageRegistration.h"
#include "online/IRPCHandler.h"
#include "people/AlertData.h"
#include "people/BackToSocialManager.h"
#include "people/PetNews.h"
#include "people/PlayerTutorialData.h"
#include "people/RateUsData.h"
#include "people/SaveLureData.h"
#include "people/SentStats.h"
#include "people/SocialGiftManager.h"
#include "people/SupportCompensation.h"
#include "people/UserInteractionHistoryManager.h"
#include "people/UserProfileSaveInterceptor.h"
#include "people/UserStatsManager.h"

#include <memory>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

using Engine::ContainerBuilder;
using Engine::Scope;
using enum PlayerChange;

namespace
{

// The server may make a new one each time that it is asked, and friends look for the one that was shared.
Engine::Task<Online::Result<Online::InviteCode>> LoadInviteCode(Scope& scope)
{
    const auto& known = scope.Get<IImmutableStorage<Online::InviteCode>>().Data();
    if (scope.Get<Core::IDateTimeProvider>().UtcNow().UnixMilliseconds() <= known.expiryTime)
        co_return Online::Result<Online::InviteCode>::Success(known);
    co_return co_await scope.Get<Online::IRPCHandler>().InviteCodeService.Create({});
}

} // namespace

void InstallPeopleRecords(ContainerBuilder& builder)
{
    using namespace Online;
    RegisterMutableStorage<UserProfile>(
        builder, "Vorsk.Shared.Online.UserProfile",
        [](Scope& scope)
        {
            return [&interceptor = scope.Get<UserProfileSaveInterceptor>()](Empty request)
            { return interceptor.LoadProfile(request); };
        },
        [](Scope& scope)
        {
            return [&interceptor = scope.Get<UserProfileSaveInterceptor>()](UserProfile profile)
            { return interceptor.SaveProfile(std::move(profile)); };
        },
        std::make_shared<UserProfileMergeStrat>());
    // These are changed here until the server tells them anew.
    RegisterMutableStorage<UserStats>(
        builder, "Vorsk.Shared.Online.UserStats",
        [](Scope& scope) { return scope.Get<IRPCHandler>().UserStatisticsService.Load; }, {},
        std::make_shared<UserStatsMergeStrat>());
    RegisterMutableStorage<PlayerFriends>(
        builder, "Vorsk.Shared.Online.PlayerFriends",
        [](Scope& scope) { return scope.Get<IRPCHandler>().FriendService.LoadFriends; }, {});
    // Whose pets the player may lure.
    RegisterImmutableStorage<PlayerIdList>(builder, "Vorsk.Shared.Online.PlayerIdList",
                                           [](Scope& scope)
                                           { return scope.Get<IRPCHandler>().SaveLureService.LureTargets; });

    // What is to be added to the statistics has their type, and what the server knows of the profile has the
    // profile's, so these are found by their own classes.
    builder
        .Single<LocalMutableStorage<UserStats>>(
            [](Scope& scope)
            {
                return std::make_unique<LocalMutableStorage<UserStats>>(GetStorageServices(scope),
                                                                        "user_stats_delta", KeepsEach);
            })
        .AsSelf()
        .As<IMutableStorage<>>();
    builder
        .Single<LocalMutableStorage<UserProfile>>(
            [](Scope& scope)
            {
                return std::make_unique<LocalMutableStorage<UserProfile>>(GetStorageServices(scope),
                                                                          "confirmed_profile");
            })
        .AsSelf()
        .As<IMutableStorage<>>();
    RegisterLocalStorage<SentStats>(builder, "user_stats_sent", KeepsEach);
    RegisterLocalStorage<SaveLureData>(builder, "SaveLureData", KeepsEach);
    RegisterLocalStorage<std::vector<PetNews>>(builder, "UnsentPetNews", KeepsEach);
    RegisterLocalStorage<SocialGiftHistory>(builder, "social_gift_history", KeepsEach);
    RegisterLocalStorage<UserInteractionHistoryData>(builder, "user_interaction_history", KeepsEach);
    RegisterLocalStorage<std::vector<AlertData>>(builder, "alert_data", KeepsEach);
    RegisterLocalStorage<BackToSocialData>(builder, "BackToSocialData", KeepsEach);
    RegisterLocalStorage<std::vector<ClaimedCompensation>>(builder, "ClaimedCompensation", KeepsEach);
    RegisterLocalStorage<PlayerTutorialData>(builder, "PlayerTutorialData", KeepsEach);
    RegisterLocalStorage<RateUsData>(builder, "RateUsData", KeepsEach);
    RegisterImmutableStorage<InviteCode>(builder, "Vorsk.Shared.Online.InviteCode",
                                         [](Scope& scope)
                                         { return [&scope](Empty) { return LoadInviteCode(scope); }; });
}

} // namespace Vorsk::Shared
