#include "analytics/TrackedGame.h"
#include "analytics/TrackingLogEventSender.h"
#include "analytics/events/TestTracking.h"
#include "engine/base/Log.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Vorsk::Shared
{

using Dorvik::Client::RawEvent;
using testing::ElementsAre;
using testing::IsEmpty;

class Tracking : public testing::Test
{
protected:
    void Report(const std::string& message)
    {
        Dorvik::Events::TestTracking(*Game.Tracking).TestEvent(message);
    }

    // "hello of 7"
    static std::string Text(const RawEvent& event)
    {
        return TextOf(event.arg.at("message")).value_or("") + " of " + std::to_string(event.user);
    }

    std::vector<std::string> Arrived(std::size_t count)
    {
        std::vector<std::string> texts;
        for (const RawEvent& event : Game.PlayUntilArrived(count))
            texts.push_back(Text(event));
        return texts;
    }

    Tests::TrackedGame Game;
};

TEST_F(Tracking, KeepsInStepWithTheSignIn)
{
    std::vector<std::string> seen;
    const auto first =
        Game.Tracking->Add([&](const RawEvent& event) { seen.push_back("1: " + Text(event)); });
    const auto second =
        Game.Tracking->Add([&](const RawEvent& event) { seen.push_back("2: " + Text(event)); });

    Report("start");
    const auto journal = Game.Folder / "tracking/0-0.dorvik";
    EXPECT_TRUE(Game.PlayUntil(
        [&] { return std::filesystem::exists(journal) && std::filesystem::file_size(journal); }));
    Game.SignIn.SignInAs(7);
    EXPECT_THAT(Arrived(1), ElementsAre("start of 7"));
    EXPECT_THAT(seen, IsEmpty());

    Report("play");
    EXPECT_TRUE(Game.PlayUntil([&] { return seen.size() == 2; }));
    EXPECT_THAT(seen, ElementsAre("1: play of 7", "2: play of 7"));

    Game.SignIn.SignInAs(8);
    Report("another");
    EXPECT_THAT(Arrived(3), ElementsAre("start of 7", "play of 7", "another of 8"));
}

TEST_F(Tracking, GoesOnWhereTheLastRunEnded)
{
    Game.SignIn.SignInAs(7);
    Report("last words");
    Game.Restart();
    EXPECT_THAT(Arrived(1), ElementsAre("last words of 7"));
}

TEST_F(Tracking, SurvivesASubscriberThatFails)
{
    int heard = 0;
    const auto failing = Game.Tracking->Add(
        [&](const RawEvent&)
        {
            ++heard;
            throw std::runtime_error("No such event");
        });
    Game.SignIn.SignInAs(7);
    Report("one");
    Report("two");
    EXPECT_TRUE(Game.PlayUntil([&] { return heard == 2; }));
}

TEST_F(Tracking, LetsTheGamePlayWithoutAServer)
{
    const Online::OnlineEnvironment online = std::exchange(Game.Environment, {});
    const auto play = [&]
    {
        Game.Restart();
        Game.SignIn.SignInAs(7);
        Report("nobody hears this");
        Game.Tracking->Tick();
    };
    play();

    Game.Environment = online;
    Game.Environment.DorvikAuthToken = "";
    play();

    Game.Environment = online;
    Game.Settings.enabled = false;
    play();

    Game.Settings.enabled = true;
    Game.Tracking.reset();
    std::filesystem::remove_all(Game.Folder / "tracking");
    Engine::WriteFileSafely(Game.Folder / "tracking", "in the way");
    play();

    Game.Tracking.reset();
    std::filesystem::remove(Game.Folder / "tracking");
    Game.Restart();
    Report("hello");
    EXPECT_THAT(Arrived(1), ElementsAre("hello of 7"));
}

TEST_F(Tracking, ShowsEventsInTheLogEveryTenthFrame)
{
    struct Dispatcher final : IEventDispatcherHandler
    {
        Engine::Connection Add(std::function<void(const RawEvent&)> dispatcher) override
        {
            return Journaled.Connect(std::move(dispatcher));
        }
        Engine::Event<const RawEvent&> Journaled;
    } events;
    std::vector<std::string> lines;
    const Engine::LogSink log([&](Engine::LogLevel, std::string_view line) { lines.emplace_back(line); });

    TrackingLogEventSender sender(events);
    events.Journaled.Raise({.id = 5});
    for (int i = 0; i < 9; ++i)
        sender.Tick();
    EXPECT_THAT(lines, IsEmpty());
    sender.Tick();
    EXPECT_THAT(lines, ElementsAre(testing::HasSubstr("id=5")));
}

} // namespace Vorsk::Shared
