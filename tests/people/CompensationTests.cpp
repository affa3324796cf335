#include "FirstMorning.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "engine/base/Log.h"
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

    void Owe(int coins) { Write({.compensation = {{.items = {{Consumable::Coin, coins}}}}}); }
    void Write(const CustomerSupport& gift) { Write(boost::json::parse(Engine::ToJson(gift))); }
    void Write(const boost::json::value& gift)
    {
        Town.State.PutIntoInbox(AnnsId, CustomerSupport::TypeId, gift);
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

// Its kind may also come from a newer version.
TEST_F(Compensation, TakesAndPromisesNothingWhenItIsMistyped)
{
    constexpr auto unknown = static_cast<Consumable>(99);
    const std::int32_t before = Coins();
    Write({.compensation = {{.items = {{Consumable::Coin, -5}, {Consumable::InfiniteLife, 1}, {unknown, 1}},
                             .temporalItems = {{Consumable::Coin, 500}, {unknown, 5000}}}}});
    EXPECT_TRUE(Ann.Get<SupportCompensation>().IsWaiting());
    EXPECT_TRUE(Claim().empty());
    EXPECT_EQ(Coins(), before);
    EXPECT_EQ(Ann.Get<ICurrencyInventory>().Amount(unknown), 1);
    EXPECT_GT(Ann.Get<ICurrencyInventory>().TimeLeft(unknown).count(), 0);
}

TEST_F(Compensation, BringsLives)
{
    auto& lives = Ann.Get<LifeManager>();
    lives.SetLife(1);
    Write({.compensation = {{.items = {{Consumable::Life, 3}}}}});
    EXPECT_EQ(Claim().size(), 1);
    EXPECT_EQ(lives.Life(), 4);
}

TEST_F(Compensation, IsReadOnceWhenNobodyCanReadIt)
{
    Write("We are sorry");
    int complaints = 0;
    const Engine::LogSink log([&](Engine::LogLevel, std::string_view) { ++complaints; });
    EXPECT_FALSE(Ann.Get<SupportCompensation>().IsWaiting());
    EXPECT_EQ(complaints, 0) << "home asks with each frame";
    Owe(100);
    EXPECT_EQ(Claim().at(0).Amount, 100);
}

} // namespace

} // namespace Vorsk::Shared
