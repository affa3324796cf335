#include "ResultOf.h"
#include "app/PlayedGame.h"
#include "engine/stage/BoxCollider.h"
#include "engine/stage/Camera.h"
#include "events/CollectionManager.h"
#include "events/EventIdExtensions.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventPopups.h"
#include "events/ladder/EventStartView.h"
#include "events/ladder/RewardLadderView.h"
#include "events/ladder/RewardPanelView.h"
#include "levels/FeatureUnlockManager.h"
#include "online/QueuedActionService.h"
#include "people/KnownPlayers.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/EventStartPromotion.h"
#include "world/QueuedEventPopups.h"
#include "world/WorldScene.h"
#include "world/plugins/EventIconController.h"
#include "world/plugins/EventPromoterController.h"
#include "world/plugins/WorldPluginManager.h"
#include "world/plugins/WorldRewardDelivery.h"
#include "world/screens/MetaEventContainerView.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaScreenId.h"
#include "world/screens/WorldUIController.h"
#include "world/yard/HomeView.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::FeatureId;
using Shared::Online::EventId;

struct SlowPlugin final : IWorldPlugin
{
    SlowPlugin(std::string name, Engine::FrameClock& clock, std::string& told)
        : Name(std::move(name))
        , Clock(clock)
        , Told(told)
    {
    }

    Engine::Task<> Configure(Shared::Online::PluginConfig) override { co_return; }
    Engine::Task<> OnUpdateAsync(const Shared::GameToWorldContext&) override
    {
        Told += Name + "(";
        co_await Clock.DelayAsync(50ms);
        Told += ")";
    }

    std::string Name;
    Engine::FrameClock& Clock;
    std::string& Told;
};

TEST(WorldPlugins, AreCalledOneAfterTheOther)
{
    Engine::FrameClock clock;
    std::string told;
    SlowPlugin first("first", clock, told);
    SlowPlugin second("second", clock, told);
    SlowPlugin inItsPlace("again", clock, told);
    SlowPlugin late("late", clock, told);
    WorldPluginManager plugins;
    plugins.RegisterPlugin(EventId::Nurture, first);
    plugins.RegisterPlugin(EventId::Duel, second);
    plugins.RegisterPlugin(EventId::Nurture, inItsPlace);
    const Shared::GameToWorldContext level;
    const Engine::Task<> update = plugins.OnUpdate(level);
    EXPECT_EQ(told, "again(");
    for (int number = 0; number < 20; ++number) // so many that the list moves
        plugins.RegisterPlugin(static_cast<EventId>(100 + number), late);
    for (int frame = 0; frame < 30; ++frame)
        clock.Step(50ms);
    EXPECT_TRUE(update.IsDone());
    EXPECT_TRUE(told.starts_with("again()second()late()late()")) << told;
    EXPECT_THROW(static_cast<void>(plugins.GetPlugin(EventId::AgilityRace)), Engine::KeyNotFoundError);
}

// A player who has come far enough for all of them.
class EventsAtHome : public testing::Test
{
protected:
    EventsAtHome()
    {
        Game.GivePet();
        Game.Get<Shared::ILevelProgressionManager>().SetCurrentLevel(30);
        Game.Get<Shared::WorldEventManager>().UpdateParticipations();
        Open();
    }

    void Open()
    {
        Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(nullptr));
        EXPECT_TRUE(Game.StepUntilIn("World"));
        Game.Step(60);
        EXPECT_TRUE(Game.StepUntil([&] { return !Get<Shared::WorldInputToggler>().IsAnythingLocked(); }));
    }

    template <class T>
    T& Get()
    {
        return dynamic_cast<WorldScene&>(*Game.Root->Scenes().Scene()).Services().Get<T>();
    }

    void Tap(const Engine::Component& target, int frames = 40)
    {
        Game.Tap(target);
        Game.Step(frames);
    }

    Shared::PlayedGame Game;
};

TEST_F(EventsAtHome, OpenTheirPopupOnceByThemselves)
{
    auto& queue = Game.Get<Shared::Online::QueuedActionService>();
    auto& promoter = Get<EventPromoterController>();
    EXPECT_FALSE(promoter.ExecutePromoteFirstEvent());
    promoter.QueueEventPromotion(EventId::AgilityRace);
    promoter.QueueEventPromotion(EventId::EnduranceRace);
    EXPECT_TRUE(promoter.ExecutePromoteFirstEvent());
    EXPECT_FALSE(promoter.ExecutePromoteFirstEvent());
    EXPECT_EQ(queue.QueuedActions().at(0).OpenEventPopup, EventId::AgilityRace);
    EXPECT_FALSE(promoter.HasBeenPromoted(EventId::AgilityRace));

    Open(); // the popup waits until the player is home again
    EXPECT_TRUE(queue.QueuedActions().empty());
    EXPECT_TRUE(Get<EventPromoterController>().HasBeenPromoted(EventId::AgilityRace));
    EXPECT_FALSE(Get<EventPromoterController>().HasBeenPromoted(EventId::EnduranceRace));
    EXPECT_FALSE(Get<EventPromoterController>().ExecutePromoteFirstEvent());
    Get<EventPromoterController>().ResetPromoted(EventId::AgilityRace);
    EXPECT_FALSE(Get<EventPromoterController>().HasBeenPromoted(EventId::AgilityRace));
}

TEST_F(EventsAtHome, KeepTheirPopupsUntilNothingElseIsOpen)
{
    auto& queue = Game.Get<Shared::Online::QueuedActionService>();
    ASSERT_TRUE(Game.StepUntil([&] { return Get<QueuedEventPopups>().HasBegun(); }));
    Get<EventIconController>().OpenRewardLadder(EventId::Nurture);
    Game.Step(40);
    queue.Add({.OpenEventPopup = EventId::AgilityRace});
    Game.Step(10);
    EXPECT_EQ(queue.QueuedActions().size(), 1u);
    Get<EventIconController>().CloseRewardLadder();
    Game.Step(30);
    EXPECT_TRUE(queue.QueuedActions().empty());
}

TEST_F(EventsAtHome, ShowTheLadderOfRewardsOnATouch)
{
    // They begin while the player is at home.
    Game.Get<Shared::IMutableStorage<std::vector<Shared::EventParticipation>>>().Data().clear();
    Open();
    Game.Get<Shared::WorldEventManager>().UpdateParticipations();
    const Shared::EventBarView& icon = *Get<WorldUIController>().QueryEventView(EventId::Nurture);
    const auto ladders = [&] { return Game.Root->Stage().Root().AllInTree<Shared::RewardLadderView>(); };
    for (const int eaten : {0, 100'000})
    {
        Game.Get<Shared::WorldEventManager>().Collect(EventId::Nurture, eaten, false);
        Tap(*icon.iconButton);
        ASSERT_EQ(ladders().size(), 1u);
        ASSERT_TRUE(ladders()[0]->popup->IsShown());
        EXPECT_NE(ladders()[0]->topBarCountdownText->text->Content, "Ended") << "pets are still fed";
        Tap(*ladders()[0]->closeButton);
        EXPECT_FALSE(ladders()[0]->Owner().IsActive());
    }
}

TEST_F(EventsAtHome, TellWhatIsInAChestUntilTheLadderMoves)
{
    Get<EventIconController>().OpenRewardLadder(EventId::Nurture);
    Game.Step(60);
    const auto& ladder = Game.Root->Stage().Root().GetInTree<Shared::RewardLadderView>();
    const auto isTold = [&] { return ladder._chestContentTab->Owner().IsActive(); };
    for (const Shared::ButtonView* button : Game.Buttons())
        if (button->Owner().IsBelow(*ladder.contentRect) && !isTold())
            Tap(*button);
    ASSERT_TRUE(isTold());
    const Engine::Vec2f middle = Game.PixelOf(*ladder.scrollRect);
    Game.Touch(middle, middle + Engine::Vec2f{0, 40});
    EXPECT_FALSE(isTold());
}

TEST_F(EventsAtHome, CanBeClosedBelowANotch)
{
    Open();
    Game.FitScreen({540, 1170});
    constexpr float covered = 127; // by that of a long phone
    const auto& popups = Game.Home().Scene.GetInTree<Shared::EventPopups>();
    for (const auto& places : {popups.Ladders, popups.Leaderboards})
        for (const auto& [event, place] : places)
        {
            Engine::Task<Engine::Object*> making = place->LoadAsync();
            ASSERT_TRUE(Game.StepUntil([&] { return making.IsDone(); }));
            const Engine::Object& close = *ResultOf(std::move(making))->FindPath("Window/Close");
            EXPECT_LT(close.WorldPosition().y + close.Get<Engine::Rect>().Height() / 2, 2340 - covered)
                << int(event);
        }
}

// Two fingers, or one that is faster than the ladder.
TEST_F(EventsAtHome, ShowNoLadderOnAnotherPage)
{
    const Shared::EventBarView& icon = *Get<WorldUIController>().QueryEventView(EventId::Nurture);
    for (int time = 0; time < 2; ++time)
    {
        Get<EventIconController>().OpenRewardLadder(EventId::Nurture);
        Get<MetaNavigationController>().NativeNavigate(static_cast<int>(MetaScreenId::Social));
        Game.Step(60);
        for (const auto* ladder : Game.Root->Stage().Root().AllInTree<Shared::RewardLadderView>())
            EXPECT_FALSE(ladder->popup->IsShown());
        Get<MetaNavigationController>().NativeNavigate(static_cast<int>(MetaScreenId::Home));
        Game.Step(60);
        Tap(*icon.iconButton); // from here on it opens at once
        EXPECT_TRUE(Game.Root->Stage().Root().GetInTree<Shared::RewardLadderView>().popup->IsShown());
        Get<EventIconController>().CloseRewardLadder();
        Game.Step(30);
    }
}

TEST_F(EventsAtHome, AnnounceThatTheyHaveBegunOnceAndOneAVisit)
{
    const auto shown = [this]
    {
        Get<EventStartPromotion>().PromoteNonSeenStartedEvents();
        Game.Step(40);
        const Shared::EventStartView* found = nullptr;
        for (const auto* start : Game.Root->Stage().Root().AllInTree<Shared::EventStartView>())
            if (start->popup->IsShown())
                found = start;
        if (found)
            Tap(*found->button);
        return found ? found->id : EventId::None;
    };
    // Two of three take turns, by the day.
    const EventId collecting = shown();
    EXPECT_TRUE(collecting == EventId::HatOfPossibility || collecting == EventId::BombBlast);
    EXPECT_EQ(shown(), EventId::Nurture);
    EXPECT_EQ(shown(), EventId::None);
    Open();
    EXPECT_EQ(shown(), EventId::None);
}

TEST_F(EventsAtHome, KeepTheShowSecondInItsColumn)
{
    auto& icons = Get<EventIconController>();
    Engine::Object& column = *Get<MetaEventContainerView>().EventIconParentLeft;
    const auto make = [&]() -> Shared::BaseEventIconView&
    {
        return Game.Root->Stage()
            .Instantiate(Game.Get<Engine::Assets>().Get<Engine::Template>("events/IconDuel"),
                         *column.Parent())
            .Get<Shared::BaseEventIconView>();
    };
    Shared::BaseEventIconView& show = make();
    icons.RegisterEventIconView(FeatureId::EndOfContent, show, IconParentType::Left);
    icons.RegisterEventIconView(FeatureId::DuelEvent, make(), IconParentType::Left);
    Shared::BaseEventIconView& ignored = make();
    icons.RegisterEventIconView(FeatureId::DuelEvent, ignored, IconParentType::Left);
    EXPECT_EQ(show.Owner().Parent(), &column);
    EXPECT_EQ(show.Owner().SiblingIndex(), 1);
    EXPECT_NE(ignored.Owner().Parent(), &column);
    icons.UnRegisterEventIconView(FeatureId::EndOfContent);
    EXPECT_FALSE(show.Owner().IsActive());
    EXPECT_FALSE(icons.GetEventIconView(FeatureId::EndOfContent));

    icons.Hide();
    icons.Show(); // the later call has the last word
    Game.Step(30);
    EXPECT_TRUE(column.IsActive());
    icons.Hide();
    Game.Step(30);
    EXPECT_FALSE(column.IsActive());
}

TEST_F(EventsAtHome, HideNoFaceHoweverManyThereAre)
{
    Engine::Stage& stage = Game.Root->Stage();
    const auto& columns = Get<MetaEventContainerView>();
    for (const char* icon : {"events/IconHurdleRace", "events/IconLongRun", "events/IconDuel"})
        stage.Instantiate(Game.Get<Engine::Assets>().Get<Engine::Template>(icon),
                          *columns.EventIconParentLeft);
    for (const auto& column : {columns.EventIconParentLeft, columns.EventIconParentRight})
        for (const auto& icon : column->Children())
            icon->SetActive(true);
    for (std::int64_t guest = 10; guest < 20; ++guest)
        Get<HomeView>().SetUpCollectedPet(Shared::KnownPlayers::Profile(guest));

    const auto& touches = *stage.Root().FindInTree<Engine::EventSystem>();
    for (const Engine::Vec2f size : {Engine::Vec2f{540, 960}, {540, 1170}, {720, 960}})
    {
        stage.Screen.Size = stage.Screen.SafeMax = size;
        stage.Screen.Resized.Raise();
        Game.Step(2);
        for (const auto& [id, pet] : Get<HomeView>().CollectedPetsByUserId())
        {
            const auto& body = pet->GetInTree<Engine::BoxCollider>();
            const Engine::Vec3f face =
                body.Owner().World().Point({body.Center.x, body.Center.y + body.Size.y / 4, 0});
            const Engine::Object* hit = touches.HitAt(Get<Engine::Camera>().ToScreen(face));
            EXPECT_TRUE(hit && !hit->IsBelow(*columns.Owner().FindPath("Icons")))
                << "guest " << id << " on " << size.x << " x " << size.y;
        }
    }
}

// An event that lacks one of these would stay away, or say something wrong, without a word in the log.
TEST_F(EventsAtHome, AreOpenedAndShownEachInItsOwnWay)
{
    const auto& panel = Get<Shared::RewardPanelView>();
    for (const auto& [event, name] : Engine::NamedValues<EventId>)
    {
        if (event == EventId::None || event == EventId::PetPlaytime) // has no part in the game
            continue;
        const FeatureId feature = Shared::ToFeatureId(event);
        EXPECT_TRUE(feature == FeatureId::None ||
                    Game.Get<Shared::IFeatureUnlockManager>().UnlocksAtLevel(feature) != -1)
            << name << " opens at no level";
        EXPECT_TRUE(panel.decorations.contains(event)) << name << " has nothing over its rewards";
    }
}

TEST_F(EventsAtHome, HandOutWhatTheyHaveBroughtOneAfterTheOther)
{
    auto& waiting = Game.Get<Shared::CollectionManager>().Rewards();
    const auto rewards =
        Game.Get<Shared::RewardDataController>().GetRewards(std::vector{Shared::OvrinPayoutId(200)}); // coins
    waiting[EventId::Nurture] = rewards;
    waiting[EventId::AgilityRace] = rewards;
    Engine::Completion<> skip;
    skip.Complete();
    EXPECT_TRUE(Get<WorldRewardDelivery>().DeliverRewards(skip).IsDone());
    EXPECT_EQ(waiting.size(), 2u);

    const Engine::Completion<> tap;
    const Engine::Task<bool> delivery = Get<WorldRewardDelivery>().DeliverRewards(tap);
    auto& panel = Get<Shared::RewardPanelView>();
    for (const EventId event : {EventId::Nurture, EventId::AgilityRace})
    {
        Game.Step(120);
        EXPECT_TRUE(panel.decorations.at(event)->IsActive());
        Tap(*panel.fullButton, 180);
    }
    EXPECT_TRUE(delivery.IsDone());
    EXPECT_TRUE(waiting.empty());
    EXPECT_FALSE(panel.Owner().IsActive());
}

} // namespace Vorsk::World
