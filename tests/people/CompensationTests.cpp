#include "FirstMorning.h"
#include "economy/ICurrencyInventory.h"
#include "people/Neighbour.h"
#include "people/SupportCompensation.h"

#include <gtest/gtest.h>

namespace Vorsk::Shared
{

namespace
{

using Online::CustomerSupport;

struct Compensation : testing::Test
{
    Compensation()
    {
        Ann.Device.GoOnline();
        Ann.Device.Settle();
    }

    void Owe(int coins)
    {
        const CustomerSupport gift{.compensation = {{.items = {{Consumable::Coin, coins}}}}};
        Town.State.PutIntoInbox(AnnsId, CustomerSupport::TypeId, boost::json::parse(Engine::ToJson(gift)));
        Ann.Device.Settle();
    }
    std::vector<ConsumableAmount> Claim() { return Ann.Finish(Ann.Get<SupportCompensation>().ClaimAsync()); }
    std::int32_t Coins() { return Ann.Get<ICurrencyInventory>().Amount(Consumable::Coin); }

    Engine::ManualClock Clock{Engine::DateTime::FromUnixMilliseconds(Tests::FirstMorning)};
    Shared::Town Town;
    const std::int64_t AnnsId = Town.State.PlayerOf("Ann");
    Neighbour Ann{Town, AnnsId, Clock};
};

TEST_F(Compensation, IsPaidOneAfterTheOther)
{
    const std::int32_t before = Coins();
    EXPECT_TRUE(Claim().empty());
    Owe(100);
    Owe(20);
    EXPECT_EQ(Claim().at(0).Amount, 100);
    EXPECT_EQ(Coins(), before + 100);
    EXPECT_EQ(Claim().at(0).Amount, 20);
    EXPECT_TRUE(Claim().empty());
    EXPECT_EQ(Coins(), before + 120);
}

// Whatever happens on the way, the player gets it, and once.
TEST_F(Compensation, IsPaidOnceAfterTrouble)
{
    const std::int32_t before = Coins();
    Owe(100);
    Ann.Device.GoOffline();
    EXPECT_TRUE(Claim().empty());
    Ann.Device.GoOnline();
    Ann.Device.Settle();

    Ann.Device.NextFate = [this, looks = Town.CallsOf("UserInboxService.Load")]
    {
        return Town.CallsOf("UserInboxService.Load") == looks ? Player::Fate::Answered
                                                              : Player::Fate::LostOnTheWayBack;
    };
    Claim();
    for (int run = 0; run < 3; ++run)
    {
        Ann.Device.Restart();
        Ann.Device.Settle();
        Claim();
        EXPECT_EQ(Coins(), before + 100);
    }
}

// He may leave home before the server answers.
TEST_F(Compensation, IsPaidWhenNobodyWaits)
{
    const std::int32_t before = Coins();
    Owe(100);
    EXPECT_FALSE(Ann.Get<SupportCompensation>().ClaimAsync().IsDone());
    Ann.Device.Play(1s);
    EXPECT_EQ(Coins(), before + 100);
}

} // namespace

} // namespace Vorsk::Shared
