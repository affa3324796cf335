#include "app/records/StoredRecords.h"

#include "core/DateTimeProvider.h"
#include "core/storage/PureJsonDataStore.h"
#include "core/storage/StorageRegistration.h"
#include "economy/ConsumableMergeStrat.h"
#include "economy/EconomySettingsManager.h"
#include "economy/LevelStakes.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/StoreOfferManager.h"
#include "events/EventParticipation.h"
#include "events/OnlineEventRecords.h"
#include "levels/LevelProgressionManager.h"
#include "online/Cookie.h"
#include "online/IInboxManager.h"
#include "online/IRPCHandler.h"
#include "online/PlayerIdListStorages.h"
#include "online/QueuedActionService.h"
#include "online/ReleaseMetadata.h"
#include "online/SignInSource.h"
#include "people/AlertData.h"
#include "people/SaveLureData.h"
#include "people/SocialGiftManager.h"
#include "people/UserInteractionHistoryManager.h"
#include "people/UserProfileSaveInterceptor.h"

#include <chrono>
#include <vector>

// A key never changes: players would lose what is stored under it. The server is right about a record that
// names no rule of merging.
//
// Outside this table stand single settings, each beside the class that reads it, and the purchases that wait
// for their goods (OvrinIAPManager): they outlive every change of the player.
namespace Vorsk::Shared
{

using Engine::ContainerBuilder;
using Engine::Scope;
using enum PlayerChange;

namespace
{

Online::IRPCHandler& Server(Scope& scope)
{
    return scope.Get<Online::IRPCHandler>();
}

} // namespace

void InstallOnlineRecords(ContainerBuilder& builder)
{
    using namespace Online;
    RegisterLocalStorage<SignInData>(builder, "sign_in_data");
    RegisterLocalStorage<std::vector<MessageId>>(builder, "seen_message_list");
    RegisterLocalStorage<std::vector<ReleaseMetadata>>(builder, "CachedVersionDataList");
    RegisterLocalStorage<std::vector<QueuedAction>>(builder, "QueuedSharedActions");

    // Lists of players are one type of record, so these two are found by their own classes.
    builder
        .Single<ExtraLifeOnlineOffline>(
            [](Scope& scope)
            {
                return std::make_unique<ExtraLifeOnlineOffline>(
                    GetStorageServices(scope), Server(scope).FriendService.GatheredLivesLoad,
                    Server(scope).FriendService.GatheredLivesSave, "ExtraLifePlayerIdList");
            })
        .AsSelf()
        .As<IMutableStorage<>>();
    builder
        .Single<SaveTargetOnlineOffline>(
            [](Scope& scope)
            {
                return std::make_unique<SaveTargetOnlineOffline>(
                    GetStorageServices(scope), Server(scope).SaveLureService.SaveTargets, "SaveTargets");
            })
        .AsSelf()
        .As<IImmutableStorage<>>();

    // In a file of its own.
    builder
        .Single<PureJsonDataStore<Cookie>>(
            [](Scope& scope) {
                return std::make_unique<PureJsonDataStore<Cookie>>(scope.Get<Engine::Worker>(),
                                                                   "gclb-cookie");
            })
        .As<IPureJsonDataStore<Cookie>>();
}

void InstallEconomyRecords(ContainerBuilder& builder)
{
    using namespace Online;
    RegisterMutableStorage<LevelProgression>(
        builder, "Vorsk.Shared.Online.LevelProgression",
        [](Scope& scope) { return Server(scope).LevelProgressionService.Load; },
        [](Scope& scope) { return Server(scope).LevelProgressionService.Save; },
        std::make_shared<LevelProgressionMergeStrat>());
    using Wallet = OnlineOfflineMutableStorage<ConsumablesInventory>;
    builder
        .Single<Wallet>(
            [](Scope& scope)
            {
                auto merge = std::make_shared<ConsumableMergeStrat>(
                    scope.Get<IMutableStorage<SyncConsumablesInventory>>(),
                    scope.Get<IMutableStorage<SentConsumables>>(), scope.Get<Core::IDateTimeProvider>());
                return std::make_unique<Wallet>(GetStorageServices(scope),
                                                Server(scope).ConsumableService.Load, std::move(merge),
                                                Wallet::RemoteSave(), std::chrono::seconds(5),
                                                "Vorsk.Shared.Online.ConsumablesInventory");
            })
        .As<IMutableStorage<ConsumablesInventory>, IMutableStorage<>>();
    // Its count is raised here until the server tells it.
    RegisterMutableStorage<PurchaseHistory>(
        builder, "Vorsk.Shared.Online.PurchaseHistory",
        [](Scope& scope) { return Server(scope).StoreService.LoadPurchaseHistory; }, {});

    // What belongs to a player and the server doesn't know waits until he is back.
    RegisterLocalStorage<SyncConsumablesInventory>(builder, "SyncConsumablesInventory", KeepsEach);
    RegisterLocalStorage<SentConsumables>(builder, "SentConsumables", KeepsEach);
    RegisterLocalStorage<InventoryPauseData>(builder, "inventory_pause", KeepsEach);
    RegisterLocalStorage<StoreOffer>(builder, "StoreOffer", KeepsEach);
    RegisterLocalStorage<std::vector<StoreOffer>>(builder, "ListStoreOffer", KeepsEach);
    RegisterLocalStorage<EndlessOfferData>(builder, "EndlessOfferData", KeepsEach);
    RegisterLocalStorage<LocalEconomySettings>(builder, "LocalEconomySettings");
    // The level that loads goes on, whoever signs in.
    RegisterLocalStorage<LevelStakes>(builder, "LevelStakes");
}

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
    RegisterMutableStorage<UserStats>(builder, "Vorsk.Shared.Online.UserStats",
                                      [](Scope& scope) { return Server(scope).UserStatisticsService.Load; },
                                      {});
    RegisterMutableStorage<PlayerFriends>(
        builder, "Vorsk.Shared.Online.PlayerFriends",
        [](Scope& scope) { return Server(scope).FriendService.LoadFriends; }, {});
    // Whose pets the player may lure.
    RegisterImmutableStorage<PlayerIdList>(builder, "Vorsk.Shared.Online.PlayerIdList",
                                           [](Scope& scope)
                                           { return Server(scope).SaveLureService.LureTargets; });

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
    RegisterLocalStorage<SaveLureData>(builder, "SaveLureData", KeepsEach);
    RegisterLocalStorage<SocialGiftHistory>(builder, "social_gift_history", KeepsEach);
    RegisterLocalStorage<UserInteractionHistoryData>(builder, "user_interaction_history", KeepsEach);
    RegisterLocalStorage<std::vector<AlertData>>(builder, "alert_data", KeepsEach);
}

void InstallEventRecords(ContainerBuilder& builder)
{
    using namespace Online;
    RegisterLocalStorage<PluginClientState>(builder, "PluginClientState");
    RegisterLocalStorage<std::vector<EventParticipation>>(builder, "List`1", KeepsEach);
    RegisterLocalStorage<std::vector<OnlineEventInfo>>(builder, "OnlineEventInfos", KeepsEach);
    RegisterLocalStorage<std::vector<WorldEventInstanceEntry>>(builder, "WorldEventInstances", KeepsEach);
    RegisterLocalStorage<std::vector<OnlineEventOfflineProgress>>(builder, "OnlineOfflineStatus", KeepsEach);
    RegisterLocalStorage<std::vector<WorldEventDuelResponse>>(builder, "CachedServerDuels");
    RegisterLocalStorage<DuelMetaData>(builder, "DuelMetaData");
    RegisterLocalStorage<EoCLureData>(builder, "EoCLureData", KeepsEach);
}

} // namespace Vorsk::Shared
