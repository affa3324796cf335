/*
 * Plays purchases against the scripted store and checks what its listeners hear and when. Script
 * holds one answer for each purchase in turn, while Manners changes how the store behaves
 * throughout. Answers arrive as the frame clock is stepped, unless the store is told to answer at
 * once. A paid product keeps its receipt until Confirm is called with it.
 */
#include "engine/base/Record.h"
#include "engine/base/ScriptedStore.h"

#include <gmock/gmock.h>

namespace Engine
{

using namespace std::chrono_literals;
using testing::ElementsAre;

// What happens to a purchase, as the game hears of it.
TEST(ScriptedStore, AnswersAsItsScriptSays)
{
    FrameClock clock;
    ScriptedStore store(clock, {{.Id = "coins"}, {.Id = "lives"}});
    std::vector<std::string> heard;
    const Connection paid =
        store.Paid.Connect([&](const StoreProduct& product) { heard.push_back(product.TransactionId); });
    const Connection failed =
        store.Failed.Connect([&](const StoreProduct& product, PurchaseFailure reason)
                             { heard.push_back(product.Id + ": " + std::string(EnumName(reason))); });
    // The opening is given one step of the clock before the first purchase.
    const auto open = store.OpenAsync({"coins", "lives"});
    clock.Step(16ms);
    // Used up in this order by the four purchases below: coins is refused, coins is paid a minute
    // later, lives gets no answer, and lives is paid twice.
    store.Script = {
        {StoreAnswer::Refused}, {StoreAnswer::Paid, 1min}, {StoreAnswer::None}, {StoreAnswer::PaidTwice}};

    store.Purchase("coins");
    EXPECT_THAT(heard, ElementsAre()); // never inside the call
    clock.Step(16ms);
    EXPECT_THAT(heard, ElementsAre("coins: UserCancelled"));

    heard.clear();
    store.Purchase("coins"); // late
    store.Purchase("lives"); // without an answer
    store.Purchase("lives"); // twice
    clock.Step(16ms);
    clock.Step(16ms);
    // Both come from the last purchase. Transactions are numbered as they are paid, not as they
    // are asked for, so the late one for coins becomes number 2.
    EXPECT_THAT(heard, ElementsAre("transaction 1", "transaction 1"));
    clock.Step(1min);
    EXPECT_THAT(heard, ElementsAre("transaction 1", "transaction 1", "transaction 2"));

    // What is not confirmed is still there for the next run.
    store.Confirm({.Receipt = "receipt 1"});
    // Confirm was given the receipt alone, and that was enough to find the product.
    EXPECT_EQ(store.Find("lives")->Receipt, "");
    EXPECT_EQ(store.Find("coins")->Receipt, "receipt 2");
    heard.clear();
    // The receipt of coins is still unconfirmed, so a further purchase is turned down.
    store.Purchase("coins");
    clock.Step(16ms);
    EXPECT_THAT(heard, ElementsAre("coins: AlreadyPending"));
}

TEST(ScriptedStore, AnswersAsItsMannersAre)
{
    FrameClock clock;
    ScriptedStore store(clock, {{.Id = "coins"}});
    store.Manners = {.AnswersAtOnce = true,
                     .HasNoIds = true,
                     .RepeatsPayments = true,
                     .NamesNoFailures = true,
                     .IsPaidAfterAll = true,
                     .BreaksAtFirst = true};
    std::vector<std::string> heard;
    const Connection paid = store.Paid.Connect([&](const StoreProduct& product)
                                               { heard.push_back(product.TransactionId + product.Receipt); });
    const Connection failed = store.Failed.Connect([&](const StoreProduct& product, PurchaseFailure)
                                                   { heard.push_back("failed " + product.Id); });
    // BreaksAtFirst spoils the first opening only, so the second one below goes through.
    EXPECT_TRUE(store.OpenAsync({"coins"}).HasFailed());
    const auto open = store.OpenAsync({"coins"});
    clock.Step(16ms);

    store.Script = {{StoreAnswer::Refused}};
    store.Purchase("coins");
    // The failure is heard inside the call, and without the name of the product, so nothing
    // follows the blank.
    EXPECT_THAT(heard, ElementsAre("failed "));
    // The refused purchase is paid after all, and the payment repeats as long as it is
    // unconfirmed. Without ids only the receipt is heard.
    clock.Step(10s);
    clock.Step(1s);
    EXPECT_THAT(heard, ElementsAre("failed ", "receipt 1", "receipt 1"));
    store.Confirm({.Receipt = "receipt 1"});
    clock.Step(1s); // this one was under way
    clock.Step(1s);
    // One failure and three payments: the repeat that was under way still came after Confirm, but
    // the last step brought none.
    EXPECT_EQ(heard.size(), 4u);
}

} // namespace Engine
