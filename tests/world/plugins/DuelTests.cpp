#include "app/EventPlayer.h"
#include "events/DuelEventManager.h"
#include "events/ladder/GenericEventJoinView.h"
#include "events/ladder/GenericEventPanelView.h"
#include "events/ladder/RewardLadderView.h"
#include "world/plugins/EventIconController.h"

#include <chrono>

namespace Vorsk::World
{

using namespace Shared;
using namespace std::chrono_literals;
using Online::EventId;

// A player who is far enough for duels, and for whose next level there is one.
class DuelAtHome : public EventPlayer
{
protected:
    static constexpr int DuelLevel = 133;

    DuelAtHome()
        : EventPlayer("tests/world/plugins/golden")
    {
        Offer(Online::PluginId::DUEL, {.eventId = "duel"});
        Stored<DuelEventManager::Duels>() = {{.userId = Stranger, .numberOfMoves = 5, .level = DuelLevel}};
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(DuelLevel);
        Game.Get<ILevelProgressionManager>().SetCurrentLevelAttempt(0);
        ComeHome({});
    }

    void ComeHome(GameToWorldContext level)
    {
        Stored<GameToWorldContext>() = std::move(level);
        ASSERT_TRUE(Game.ComeHome());
        CloseOffers();
    }

    BaseEventIconView* Icon()
    {
        return Game.Home().Services.Get<EventIconController>().GetEventIconView(FeatureId::DuelEvent);
    }
    std::optional<EventParticipation> Counter()
    {
        return Game.Get<WorldEventManager>().FindParticipation(EventId::Duel);
    }
    // Without what moves behind it.
    void LookAtPopup(const std::string& name)
    {
        Game.Step(30);
        const auto show = [this](bool isShown)
        {
            for (const char* part : {"Yard/World", "Effects", "Screens"})
                Game.Home().Scene.FindPath(part)->SetActive(isShown);
        };
        show(false);
        Look(name);
        show(true);
    }
};

TEST_F(DuelAtHome, IsJoinedByPlayingAndLeadsUpALadder)
{
    Tap(*Icon()->iconButton);
    LookAtPopup("duel-join");
    Tap(*Game.Home()
             .Services.Get<GenericEventJoinView>()
             .Owner()
             .GetInTree<GenericEventPanelView>()
             .joinButton);
    ASSERT_TRUE(Game.StepUntil([this] { return View<PlayPopupView>().IsShown(); }));
    Game.Step(45);
    EXPECT_TRUE(View<PlayPopupView>().HasBottomAttachment(EventId::Duel)) << "the first one is certain";
    Tap(*View<PlayPopupView>().closeButton);

    ComeHome({.Empty = false, .CompletedLevel = true, .WonDuel = true});
    EXPECT_EQ(Counter()->NumCollected, 1);
    Tap(*Icon()->iconButton);
    LookAtPopup("duel-ladder");
    const auto& ladder = Game.Home().Scene.GetInTree<RewardLadderView>();
    Tap(*ladder.infoButton);
    LookAtPopup("duel-info");
}

TEST_F(DuelAtHome, IsForgottenByWhoHasComeFurtherOnAnotherDevice)
{
    OpenPlayPopup();
    EXPECT_TRUE(View<PlayPopupView>().HasBottomAttachment(EventId::Duel));
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(DuelLevel + 2);
    ASSERT_TRUE(Game.StepUntil([this] { return !View<PlayPopupView>().IsShown(); }));
    Game.Step(120);
    OpenPlayPopup();
    EXPECT_FALSE(View<PlayPopupView>().HasBottomAttachment(EventId::Duel));
    Tap(*View<PlayPopupView>().closeButton);
}

TEST_F(DuelAtHome, InvitesNobodyWhenItIsOver)
{
    Game.Clock.Advance(49h);
    Tap(*Icon()->iconButton);
    EXPECT_FALSE(Game.Home().Services.Get<GenericEventJoinView>().popup->IsShown());
    EXPECT_TRUE(Game.Home().Scene.GetInTree<RewardLadderView>().popup->IsShown());
}

TEST_F(DuelAtHome, EndsWithTheLastRewardOrTheOffer)
{
    while (!Counter()->Finished)
        ComeHome({.Empty = false, .CompletedLevel = true, .WonDuel = true});
    OpenPlayPopup();
    EXPECT_FALSE(View<PlayPopupView>().HasBottomAttachment(EventId::Duel));
    Tap(*View<PlayPopupView>().closeButton);

    Game.Clock.Advance(49h);
    ComeHome({});
    EXPECT_EQ(Icon(), nullptr);
}

} // namespace Vorsk::World
