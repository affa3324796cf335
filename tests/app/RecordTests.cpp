#include "app/DeviceTierSystem.h"
#include "app/PlayedGame.h"
#include "online/StorageReloadHandler.h"

#include <gtest/gtest.h>

namespace Vorsk::Shared
{

// A changed key takes away what players have stored under it.
TEST(StoredRecords, KeepTheirKeys)
{
    PlayedGame game;
    game.Get<Online::StorageReloadHandler>().ResetStorage();
    const auto& preferences = game.Get<Engine::IPreferences>();
    for (const char* key : {"PluginClientState",
                            "sign_in_data",
                            "CachedServerDuels",
                            "WorldEventInstances",
                            "OnlineEventInfos",
                            "OnlineOfflineStatus",
                            "QueuedSharedActions",
                            "ExtraLifePlayerIdList",
                            "inventory_pause",
                            "user_interaction_history",
                            "Vorsk.Shared.Online.UserProfile",
                            "Vorsk.Shared.Online.UserStats",
                            "user_stats_delta",
                            "Vorsk.Shared.Online.PlayerFriends",
                            "Vorsk.Shared.Online.PlayerIdList",
                            "SaveTargets",
                            "Vorsk.Shared.Online.LevelProgression",
                            "alert_data",
                            "BackToSocialData",
                            "Vorsk.Shared.Online.ConsumablesInventory",
                            "SyncConsumablesInventory",
                            "SaveLureData",
                            "EoCLureData",
                            "DuelMetaData",
                            "List`1",
                            "StoreOffer",
                            "Vorsk.Shared.Online.PurchaseHistory",
                            "social_gift_history",
                            "seen_message_list",
                            "CachedVersionDataList",
                            "ListStoreOffer",
                            "UnsentDuelResults",
                            "EventPromotionData",
                            "WorldMissionParticipation",
                            "user_stats_sent",
                            "UnsentPetNews",
                            "ClaimedCompensation",
                            "PlayerTutorialData",
                            "RateUsData",
                            "Vorsk.Shared.Online.InviteCode",
                            "SentConsumables",
                            "UnreportedPurchases",
                            "EndlessOfferData",
                            "GameToWorldContext",
                            "LocalEconomySettings",
                            "LevelStakes"})
        EXPECT_TRUE(preferences.Has(key)) << key;
}

TEST(DeviceTiers, TellSlowDevices)
{
    EXPECT_EQ(TierTestResult::Of({1, 3, 2, 4}).Median, 2.5f);
    EXPECT_EQ(TierTestResult::Of({5, 1, 3}).Median, 3);
    EXPECT_EQ(TierTestResult::Of({}).Average, 0);

    PlayedGame game;
    auto& tiers = game.Get<DeviceTierSystem>();
    const auto measure = [&](float seconds)
    {
        const Engine::Task<DeviceTier> run = tiers.RunAsync();
        for (int frame = 0; frame < 600 && !run.IsDone(); ++frame)
            game.Root->Stage().Step(Engine::FrameClock::Seconds(seconds));
        return tiers.Tier;
    };
    EXPECT_TRUE(tiers.ShouldRunTest());
    EXPECT_EQ(measure(0.05f), DeviceTier::Low);
    EXPECT_FALSE(tiers.ShouldRunTest());
    EXPECT_EQ(measure(0.016f), DeviceTier::Standard);
}

} // namespace Vorsk::Shared
