/*
 * Runs two whole games against one server and follows a friendship from the request to a gift, a
 * prank, a rescue and revenge. One player acts by touch, then both games are stepped until the
 * result shows with the other. The parts of the story build on each other: the gift needs the
 * friendship, and the revenge needs the lure that Ann's won level causes.
 */
#include "FriendsPage.h"
#include "game/session/LevelScene.h"
#include "game/session/WinScreenView.h"
#include "people/SaveLureManager.h"
#include "people/cards/PlayerProfileView.h"
#include "people/social/GroltToasterView.h"
#include "people/social/SocialContactGiftView.h"
#include "people/social/SocialSearchView.h"

#include <functional>
#include <string>
#include <vector>

namespace Vorsk::World
{

// Ann plays for the cats, Ben for the dogs. Each has a game of his own.
class TwoPlayers : public testing::Test, protected TownOfAnn
{
protected:
    TwoPlayers()
    {
        Settle(AnnsId, "Ann", 100, 24); // a level for luring
        Settle(BensId, "Ben", 200, 28); // one for a rescue
        // Written before either player comes home. It points Ann's prank at Ben, which the test
        // relies on when it looks for her id as the one who lured his pet.
        Server.Write(AnnsId, "/lureTargets", R"({"ids":[{"id":)" + std::to_string(BensId) + "}]}");
    }

    // Steps both games by turns, one frame each, as an answer for one may depend on the other. The
    // condition is asked before each round and once more at the end, so it must change nothing
    // itself. If it holds at once no frame passes; otherwise the limit is 1200 rounds.
    bool PlayUntil(const std::function<bool()>& condition)
    {
        for (int frame = 0; frame < 1200 && !condition(); ++frame)
            for (Visitor* player : {&Ann, &Ben})
                player->Game.Step();
        return condition();
    }
    // But for the moves in it, by touch too.
    static void WinLevel(Visitor& player)
    {
        ASSERT_TRUE(player.Game.OpenLevel());
        auto& board = dynamic_cast<LevelScene*>(player.Game.Root->Scenes().Scene())->Game().Controller();
        // The goals are set in the simulation itself, so the board has to be active and at rest
        // first.
        ASSERT_TRUE(player.Game.StepUntil(
            [&] { return board.IsActive() && board.Simulation().IdleState().IsGridIdle(); }));
        player.Game.Step(30);
        PlayedGame::ReachGoals(board.Simulation());
        // The win screen may not exist yet or may still be hidden, so it is looked up anew in each
        // round of 60 frames and touched while it is open. The loop ends when the player has a
        // scene again, or after 60 rounds.
        for (int second = 0; second < 60 && !player.Scene(); ++second)
        {
            const auto* won = player.Game.Root->Stage().Root().FindInTree<Game::WinScreenView>();
            if (won && won->Owner().IsActive())
                player.Game.Tap(*won->playButton);
            player.Game.Step(60);
        }
        ASSERT_TRUE(player.Game.StepUntilHome());
    }

    // The base class has to be named here, because the visitor Ann below hides its constant. Ben's
    // id comes from the name of his phone, which must be the same text as the one given to his
    // visitor.
    const std::int64_t AnnsId = TownOfAnn::Ann;
    const std::int64_t BensId = Server.PlayerOf("Ben's phone");
    Visitor Ann{Server};
    Visitor Ben{Server, "Ben's phone"};
};

TEST_F(TwoPlayers, BecomeFriendsAndPlayPranks)
{
    Ann.ComeHome();
    Ben.ComeHome();
    for (Visitor* player : {&Ann, &Ben})
    {
        player->GoTo(MetaScreenId::Social);
        player->OpenTab(SocialTab::Search);
    }
    ASSERT_TRUE(
        PlayUntil([&] { return Ann.Get<SocialSearchView>().shareButton->SelfButton().IsInteractable; }));
    Ann.Tap(*Ann.Get<SocialSearchView>().shareButton);
    const std::string& letter = Ann.Game.ShareSheet.Shared.at(0).Text;
    auto& search = Ben.Get<SocialSearchView>();
    // The search gets the whole shared text and has to find Ann from that.
    search.searchField->SetContent(letter); // as it was copied
    Ben.Tap(*search.searchButton);
    ASSERT_TRUE(PlayUntil([&] { return search.foundState->IsActiveSelf(); }));
    Ben.Tap(*search.sendRequestButton);

    Ann.OpenTab(SocialTab::Requests);
    // Looked up on each call, since the item may not be there before the request has arrived. The
    // caller therefore checks for null first.
    const auto request = [&]
    { return Ann.Get<SocialContactRequestView>().Owner().FindInTree<FriendRequestItemView>(); };
    ASSERT_TRUE(PlayUntil([&] { return request() && request()->Owner().IsActive(); }));
    Ann.Tap(*request()->acceptButton);
    Ben.OpenTab(SocialTab::Friends);
    // A window reads as name and level, here the 28 and 24 from the constructor. After the
    // windows, the server's lists are checked in both directions.
    EXPECT_TRUE(PlayUntil([&] { return Ann.Windows() == std::vector<std::string>{"Ben 28"}; }));
    EXPECT_TRUE(PlayUntil([&] { return Ben.Windows() == std::vector<std::string>{"Ann 24"}; }));
    EXPECT_EQ(FriendsOf(AnnsId), std::vector{BensId});
    EXPECT_EQ(FriendsOf(BensId), std::vector{AnnsId});

    // A gift.
    const SocialContactView& annsFriends = Ann.Get<SocialContactView>();
    Ann.Tap(*annsFriends.giftButton, 60);
    Ann.Tap(*annsFriends.sendGiftOverlay->Find(BensId)->contactButton);
    const SocialScreenSlotView& annsWindow = Ben.Get<SocialContactView>().FriendSlot(0);
    ASSERT_TRUE(PlayUntil([&] { return annsWindow.giftSpeechBubble->IsActive(); }));
    Ben.Game.Step(60);
    Ben.Tap(*annsWindow.giftButton);
    EXPECT_TRUE(PlayUntil([&] { return !annsWindow.giftSpeechBubble->IsActiveSelf(); }));

    // A prank, its rescue and revenge.
    Ann.Game.Step(90); // until the gift has landed
    Ann.Tap(*annsFriends.sendGiftOverlay->closeButton, 60);
    Ann.GoTo(MetaScreenId::Home);
    WinLevel(Ann);
    // Ben learns of the prank by starting again. The manager is fetched after the restart, so it
    // belongs to the game that now runs.
    Ben.Game.Restart();
    ASSERT_TRUE(Ben.Game.StepUntilHome());
    auto& pets = Ben.Game.Get<SaveLureManager>();
    EXPECT_EQ(pets.GetPlayerPetLuredId(), AnnsId);

    const GroltToasterView& toaster = Ben.Get<GroltToasterView>();
    ASSERT_TRUE(toaster.Owner().IsActive());
    Ben.Tap(*toaster.buttonView, 60);
    Ben.Tap(*toaster.buttonView, 60);
    const auto& card = Ben.Game.Root->Stage().Root().GetInTree<PlayerProfileView>();
    EXPECT_EQ(card.playerName->Content, "Ann");
    Ben.Tap(*card.revengeButton, 150);
    EXPECT_EQ(Ben.Get<SocialContactView>().burnContactByIndex[0]->playerName->Content, "Ann");
    Ben.GoTo(MetaScreenId::Home);
    // This one win has two results: Ben's pet is back and eating, and Ann has become the target of
    // his own lure.
    WinLevel(Ben);
    EXPECT_TRUE(pets.IsPlayerPetEating()) << "it is home again";
    EXPECT_EQ(pets.FindPetLureTarget()->name, "Ann");
}

} // namespace Vorsk::World
