/*
 * Sends each event in a table through the tracking service of a test game and checks that what
 * arrives has the row's id and, as exact JSON text, its fields. A row gets its sender from a
 * pointer to the event's method, whose group class and parameter types templates read to fill in
 * the arguments. Filtered sits between sender and service, because the group and priority are
 * checked on the way in and not on arrival. Rows are sent in table order and compared by position,
 * so the order of arrival counts too.
 */
#include "analytics/TrackedGame.h"
#include "analytics/TrackingService.h"
#include "analytics/client/RawEvent.h"
#include "analytics/events/AbTestTracking.h"
#include "analytics/events/GamePlay.h"
#include "analytics/events/Meta.h"
#include "analytics/events/Onboarding.h"
#include "analytics/events/PlayerLifecycle.h"
#include "analytics/events/PluginTracking.h"
#include "analytics/events/Shared.h"
#include "analytics/events/TestTracking.h"
#include "analytics/events/WorldEvent.h"
#include "engine/base/Json.h"

#include <gtest/gtest.h>

#include <set>
#include <utility>

// The whole vocabulary of the analytics, as the server reads it. Each event is reported with its first field
// 1, its second 2 and so on: a text says "2", a fraction 2.5.
namespace Vorsk::Dorvik::Events
{

namespace
{

using Client::IEventProducer;

// The type is compared exactly, so an event's parameter has to be declared as plain Text or double
// to get its form; a reference to either would fall through to the integer branch.
template <class T>
T Numbered(std::size_t index)
{
    // Index 0 is the first field, hence the plus one: a double at index 3 gives 4.5, as for
    // acquisitionCost. The half shows whether a fraction is cut to an integer on the way, where
    // 4.0 might pass for 4.
    const auto number = static_cast<std::int64_t>(index + 1);
    if constexpr (std::is_same_v<T, Text>)
        return std::to_string(number);
    else if constexpr (std::is_same_v<T, double>)
        return static_cast<double>(number) + 0.5;
    else
        return number;
}

// Group and the field types are deduced from the pointer, so a row only names the method. That
// works for non-const methods that return nothing and have no overloads; with an overload the
// compiler couldn't tell which one is meant.
template <class Group, class... Field>
std::function<void(IEventProducer&)> Report(void (Group::*event)(Field...))
{
    // The pointer is captured by value, since the returned function is called long after Report
    // has ended.
    return [event](IEventProducer& producer)
    {
        Group group(producer);
        // Expands types and positions side by side: for LevelEnd, with five fields, the arguments
        // become 1, "2", 3, 4 and 5. Each number comes from its position and not from a running
        // counter, because C++ leaves open the order in which arguments are evaluated.
        [&]<std::size_t... index>(std::index_sequence<index...>)
        {
            (group.*event)(Numbered<Field>(index)...);
        }
        (std::index_sequence_for<Field...>());
    };
}

// Report produces the event; the other members say what it must look like, Group on its way in, Id
// and Fields on arrival.
struct Entry
{
    std::int64_t Id;
    std::string Group;
    std::function<void(IEventProducer&)> Report;
    // Compared as a string, so names, order, quotes and the lack of spaces all matter.
    std::string Fields;
};

// Because the numbers follow the parameters, a mix-up shows: were LivesChanged to swap its two
// amounts, newAmount would read 2 and amount 1. The form follows the declared type and not the
// name, and so differs between events: eventType is 1.5 in Exit but 1 in Join, and levelId is text
// in ItemTransaction2 but a number in ItemTransaction3. A new row can stand anywhere in the table,
// as long as its id is not yet taken.
const Entry catalogue[] = {
    {5, "TestTracking", Report(&TestTracking::TestEvent), R"({"message":"1"})"},
    {11, "Meta", Report(&Meta::LivesChanged), R"({"newAmount":1,"amount":2,"reason":"3"})"},
    {22, "Meta", Report(&Meta::PlayerAvatar),
     R"({"headId":1,"skinToneId":2,"hairId":3,"hairColorId":4,"eyeColorId":5,"eyeBrowId":6,"accessoryId":7,"facialHairId":8,"facialHairColorId":9})"},
    {21, "Meta", Report(&Meta::PlayerPet), R"({"name":"1","type":2,"bodyId":3,"patternId":4,"colorId":5})"},
    {25, "Meta", Report(&Meta::PurchaseCompleted),
     R"({"transactionId":"1","sku":2,"localizedPrice":3.5,"currency":"4","storeSpecificId":"5"})"},
    {14, "Meta", Report(&Meta::PurchaseFunnel), R"({"transactionId":"1","sku":2,"stepId":3,"stepName":"4"})"},
    {53, "Meta", Report(&Meta::PurchaseFunnel2),
     R"({"transactionId":"1","sku":2,"stepId":3,"stepName":"4","reason":"5"})"},
    {47, "Meta", Report(&Meta::SocialBurnlistAdd), R"({"targetUserId":1})"},
    {45, "Meta", Report(&Meta::SocialFriendRemoved), R"({"targetUserId":1})"},
    {44, "Meta", Report(&Meta::SocialInviteAccepted), R"({"inviteType":"1","userIdSender":2})"},
    {43, "Meta", Report(&Meta::SocialInviteSent),
     R"({"inviteType":"1","receiverUserId":2,"inviteOrigin":"3"})"},
    {46, "Meta", Report(&Meta::SocialPetGrolted), R"({"targetUserId":1})"},
    {42, "Meta", Report(&Meta::SocialStatus),
     R"({"numberOfFriends":1,"friendUserIds":"2","numFriendsFromInvites":3,"numFriendsViaCode":4,"numAssignedFriends":5,"numOnBurnList":6})"},
    {12, "Meta", Report(&Meta::UiInteraction), R"({"interactionName":"1","interactionType":"2"})"},
    {9, "GamePlay", Report(&GamePlay::LevelEnd),
     R"({"gameRoundId":1,"levelId":"2","levelEndReason":3,"movesLeft":4,"continues":5})"},
    {27, "GamePlay", Report(&GamePlay::LevelEnd2),
     R"({"levelRoundId":1,"levelId":"2","progressContext":3,"levelNumber":4,"levelEndReason":5,"movesLeft":6,"continues":7})"},
    {17, "GamePlay", Report(&GamePlay::LevelLoadingTime), R"({"duration":1,"level":2})"},
    {52, "GamePlay", Report(&GamePlay::LevelPerformance),
     R"({"levelRoundId":1,"levelId":"2","levelVersion":3,"p50":4,"p90":5,"p95":6,"p99":7,"p999":8,"p9999":9})"},
    {6, "GamePlay", Report(&GamePlay::LevelStart),
     R"({"levelRoundId":1,"levelId":"2","levelVersion":3,"levelNumber":4,"levelType":5,"levelSeed":6,"levelStreak":7,"preGameBoosters":8})"},
    {19, "GamePlay", Report(&GamePlay::LevelStart2),
     R"({"levelRoundId":1,"levelId":"2","levelVersion":3,"progressContext":4,"levelNumber":5,"levelType":6,"levelSeed":7,"levelStreak":8,"preGameBoosters":9,"loadTime":10})"},
    {56, "GamePlay", Report(&GamePlay::PlayerProgressMetrics2),
     R"({"levelRoundId":1,"progressContext":2,"levelNumber":3,"multiplier":4,"petsHome":5,"goldenHartActive":6,"isPetLured":7})"},
    {36, "PlayerLifecycle", Report(&PlayerLifecycle::AppStart2), R"({"loadTime":1})"},
    {18, "PlayerLifecycle", Report(&PlayerLifecycle::AppStartTime), R"({"duration":1})"},
    {26, "PlayerLifecycle", Report(&PlayerLifecycle::AttributionInfo),
     R"({"advertisingId":"1","campaignId":"2","campaignName":"3","mediaSource":"4","isFirstLaunch":5,"installTs":6,"status":7,"costCentsUSD":8,"isRetargeting":9})"},
    {32, "PlayerLifecycle", Report(&PlayerLifecycle::AttributionInfo2),
     R"({"advertisingId":"1","campaignId":"2","campaignName":"3","mediaSource":"4","isFirstLaunch":5,"installTs":6,"status":7,"costCentsUSD":8,"isRetargeting":9,"attributionId":"10"})"},
    {24, "PlayerLifecycle", Report(&PlayerLifecycle::AttributionLink),
     R"({"channel":"1","campaignId":"2","adset":"3","acquisitionCost":4.5,"campaignName":"5","pId":"6"})"},
    {7, "PlayerLifecycle", Report(&PlayerLifecycle::Login), R"({"appVersion":"1","country":"2"})"},
    {33, "PlayerLifecycle", Report(&PlayerLifecycle::NotificationInfo), R"({"notificationSetting":1})"},
    {20, "PlayerLifecycle", Report(&PlayerLifecycle::SessionInfo),
     R"({"storeCountry":"1","language":"2","deviceTier":"3","brand":"4","model":"5","marketingName":"6","os":"7","osVersion":"8","appVersion":"9","loadTime":10})"},
    {34, "PlayerLifecycle", Report(&PlayerLifecycle::SessionInfo2),
     R"({"language":"1","deviceTier":"2","brand":"3","model":"4","marketingName":"5","os":"6","osVersion":"7","appVersion":"8"})"},
    {28, "PlayerLifecycle", Report(&PlayerLifecycle::SessionStart), R"({"country":"1"})"},
    {29, "PlayerLifecycle", Report(&PlayerLifecycle::SessionStart2), R"({"country":"1"})"},
    {30, "PlayerLifecycle", Report(&PlayerLifecycle::SessionStart3),
     R"({"firstCountry":"1","currentCountry":"2"})"},
    {37, "PlayerLifecycle", Report(&PlayerLifecycle::UserIdChanged), R"({"newUser":1})"},
    {39, "PlayerLifecycle", Report(&PlayerLifecycle::UserIdChanged2), R"({"oldUser":1})"},
    {31, "PlayerLifecycle", Report(&PlayerLifecycle::UserRemoved), R"({"triggeredBy":1,"log":"2"})"},
    {50, "WorldEvent", Report(&WorldEvent::DuelFinished),
     R"({"levelRoundId":1,"levelId":"2","levelVersion":3,"progressContext":4,"levelNumber":5,"levelEndReason":6,"movesLeft":"7","outcome":8})"},
    {49, "WorldEvent", Report(&WorldEvent::DuelJoined),
     R"({"levelRoundId":1,"levelId":"2","levelVersion":3,"progressContext":4,"levelNumber":5,"numMovesDelta":6})"},
    {2, "WorldEvent", Report(&WorldEvent::Exit),
     R"({"eventType":1.5,"eventId":"2","eventInstanceId":"3","reason":4,"score":5})"},
    {4, "WorldEvent", Report(&WorldEvent::Finished),
     R"({"eventType":1,"eventId":"2","eventInstanceId":"3","reason":4,"endPosition":5,"score":6})"},
    {1, "WorldEvent", Report(&WorldEvent::Join), R"({"eventType":1,"eventId":"2","eventInstanceId":"3"})"},
    {54, "WorldEvent", Report(&WorldEvent::Join2),
     R"({"eventType":1,"eventId":"2","eventInstanceId":"3","tier":4})"},
    {3, "WorldEvent", Report(&WorldEvent::Score),
     R"({"eventType":1,"eventId":"2","eventInstanceId":"3","score":4})"},
    {8, "AbTestTracking", Report(&AbTestTracking::AbCaseAssigned),
     R"({"abtest":"1","version":2,"casenum":3})"},
    {41, "AbTestTracking", Report(&AbTestTracking::AbTestCase),
     R"({"abtest":"1","version":2,"casenum":3,"weight":4.5,"description":"5"})"},
    {40, "AbTestTracking", Report(&AbTestTracking::AbTestVersion),
     R"({"abtest":"1","version":2,"cases":3,"description":"4"})"},
    {15, "Shared", Report(&Shared::CustomFunnel),
     R"({"funnelName":"1","stepId":2,"stepName":"3","value":"4","amount":5})"},
    {16, "Shared", Report(&Shared::ItemTransaction),
     R"({"item":"1","itemType":"2","transactionType":"3","levelId":"4","placement":"5","amount":6,"duration":7})"},
    {38, "Shared", Report(&Shared::ItemTransaction2),
     R"({"item":"1","itemType":"2","transactionType":"3","levelId":"4","placement":"5","amount":6,"duration":7,"inventoryAfter":8})"},
    {48, "Shared", Report(&Shared::ItemTransaction3),
     R"({"item":"1","itemType":"2","transactionType":"3","levelId":4,"progressContext":5,"placement":"6","amount":7,"duration":8,"inventoryAfter":9})"},
    {13, "Onboarding", Report(&Onboarding::TutorialFunnel), R"({"stepId":1,"stepName":"2","value":"3"})"},
    {51, "PluginTracking", Report(&PluginTracking::PluginState), R"({"pluginId":1,"state":2,"change":3})"},
};

// Notes what only the filter on the device reads.
struct Filtered final : IEventProducer
{
    explicit Filtered(IEventProducer& next)
        : Next(next)
    {
    }

    void Submit(std::int64_t id, std::int32_t priority, std::string group, Client::Fields fields) override
    {
        EXPECT_EQ(priority, 100);
        // A copy, and made before the next line, which moves the string away.
        Group = group;
        Next.Submit(id, priority, std::move(group), std::move(fields));
    }

    IEventProducer& Next;
    // Holds the last event's group only, so it has to be read before the next one is reported.
    std::string Group;
};

} // namespace

TEST(Catalogue, ArrivesWithAllFieldsInOrder)
{
    Tests::TrackedGame game;
    // Comes before the first report, so that the events belong to user 7, who is looked for at the
    // end.
    game.SignIn.SignInAs(7);
    Filtered producer(*game.Tracking);
    std::set<std::int64_t> ids;
    for (const Entry& entry : catalogue)
    {
        entry.Report(producer);
        EXPECT_EQ(producer.Group, entry.Group) << entry.Id;
        // The insertion answers false for an id already in the set, so a second row with the same
        // id fails here, before any arrived event is compared.
        EXPECT_TRUE(ids.insert(entry.Id).second) << entry.Id;
    }

    const std::vector<Client::RawEvent> events = game.PlayUntilArrived(std::size(catalogue));
    // Stops the test on a mismatch, since the loop uses the position in events as an index into
    // the table: with more events than rows it would read past the end.
    ASSERT_EQ(events.size(), std::size(catalogue));
    for (std::size_t i = 0; i < events.size(); ++i)
    {
        EXPECT_EQ(events[i].id, catalogue[i].Id);
        EXPECT_EQ(Engine::ToJson(events[i].arg), catalogue[i].Fields) << events[i].id;
        EXPECT_EQ(events[i].app, 13);
        EXPECT_EQ(events[i].user, 7);
    }
}

} // namespace Vorsk::Dorvik::Events
