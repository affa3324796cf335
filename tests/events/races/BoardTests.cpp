/*
 * Plays races on the hurdle board and the long-run board and checks lanes, endings, chests, cards
 * and pictures. A test opens its boards, makes a race with Race, EndedRace or LateRace and hands
 * it to Watch, which shows it and lets time run; Lanes then reads what is on the screen and Leave
 * taps a way out. The exit that Show returns goes through _exit, which Watch clears and Leave
 * reads, so Leave belongs after a Watch. The tests leave or hide a board before they show it
 * another race.
 */
#include "RaceAtHome.h"
#include "economy/Rewards.h"
#include "events/ladder/EventPopups.h"
#include "events/ladder/IRewardFlights.h"
#include "events/races/AgilityRaceLeaderboardView.h"
#include "events/races/EnduranceLeaderboardView.h"
#include "people/KnownPlayers.h"
#include "people/avatars/AvatarFactory.h"
#include "people/cards/IPlayerCards.h"
#include "people/cards/PlayerProfileView.h"
#include "ui/lookups/UISpriteLookup.h"

#include <chrono>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

class RaceBoards : public RaceAtHome
{
protected:
    RaceBoards()
    {
        HideHome();
        // The stage decides which prize the hurdle board shows; the test of the chests sets its
        // own.
        Game.Get<AgilityRaceManager>().AgilityStage = 2;
    }

    AgilityRaceLeaderboardView& OpenHurdleRace()
    {
        return Make<AgilityRaceLeaderboardView>(EventId::AgilityRace);
    }
    EnduranceLeaderboardView& OpenLongRun() { return Make<EnduranceLeaderboardView>(EventId::EnduranceRace); }
    // Opens both boards, the hurdle race first, as braces keep the order from left to right.
    std::vector<RaceLeaderboardView*> AllBoards() { return {&OpenHurdleRace(), &OpenLongRun()}; }

    // Runs for another day.
    Online::WorldEventInstanceEntry Race(const std::vector<int>& scores, int player)
    {
        // Counted from the game's own clock, so the end lies ahead wherever that clock stands.
        const Engine::DateTime end = Game.Clock.UtcNow() + 28h;
        return {.endsAt = end.UnixMilliseconds(), .items = Racers(scores, player)};
    }
    Online::WorldEventInstanceEntry EndedRace(const std::vector<int>& scores, int player, bool didWin)
    {
        Online::WorldEventInstanceEntry race = Race(scores, player);
        // Here the race is over while endsAt still lies ahead. LateRace is the other way round:
        // its time is up, but no end is recorded.
        race.endedAt = Game.Clock.UtcNow().UnixMilliseconds();
        race.didWin = didWin;
        return race;
    }

    Online::WorldEventInstanceEntry LateRace(const std::vector<int>& scores, int player)
    {
        Online::WorldEventInstanceEntry race = Race(scores, player);
        // As Unix time in milliseconds this is far in the past, so the time is up although endedAt
        // is not set.
        race.endsAt = 1;
        return race;
    }

    // Shows a race until everybody has run in.
    void Watch(RaceLeaderboardView& board, Online::WorldEventInstanceEntry race, bool firstShow = false)
    {
        const auto show = [this](RaceLeaderboardView& shown, Online::WorldEventInstanceEntry state,
                                 bool first) -> Engine::Task<>
        {
            // Without this, Leave could return the exit of an earlier race.
            _exit.reset();
            _exit = co_await shown.Show(std::move(state), first, false);
        };
        board.Start(show(board, std::move(race), firstShow));
        Game.Step(60 * 6);
    }
    // How it is left by this button; nothing while it still waits.
    std::optional<EventExitType> Leave(const ButtonView& button)
    {
        Game.Tap(button);
        Game.Step(30);
        return _exit;
    }

    static std::vector<AgilityLeaderboardItemView*> Lanes(const RaceLeaderboardView& board)
    {
        // Inactive lanes are skipped, so the count and the indices are those of the lanes that are
        // shown.
        return board.contentRect->AllInTree<AgilityLeaderboardItemView>(Engine::Inactive::Skip);
    }

private:
    template <class Board>
    Board& Make(EventId race)
    {
        const HomeParts home = Game.Home();
        // The popups' own loader puts the board into the scene. GetInTree looks for it right
        // after, with no step between, so the loading has to finish within Start.
        home.Services.Get<EventPopups>().Start(
            home.Services.Get<EventPopups>().Leaderboards.at(race)->LoadAsync());
        return home.Scene.GetInTree<Board>();
    }

    std::optional<EventExitType> _exit;
};

TEST_F(RaceBoards, HaveALaneForEverybodyAndSomeToSpare)
{
    // The second number is how many lanes a board shows even for nobody: 0 racers leave 5 lanes on
    // the hurdle board and 9 on the long run, all of them free, while 12 racers get 12 lanes on
    // either. Going from 12 down to 1 also shows that lanes which are no longer needed disappear.
    const std::pair<RaceLeaderboardView*, int> boards[] = {{&OpenHurdleRace(), 5}, {&OpenLongRun(), 9}};
    for (const auto& [board, fewest] : boards)
        for (const int racers : {0, 12, 1, 2, 9})
        {
            Watch(*board, Race(std::vector(static_cast<std::size_t>(racers), 1), 0));
            const auto lanes = Lanes(*board);
            EXPECT_EQ(std::ssize(lanes), std::max(racers, fewest));
            const auto isTaken = [](const auto* lane) { return lane->petMoveContainer->IsActive(); };
            EXPECT_EQ(std::ranges::count_if(lanes, isTaken), racers);
            EXPECT_EQ(Leave(*board->closeButton), EventExitType::None);
        }
}

TEST_F(RaceBoards, SoonShowTheFirstAlsoOfAHundred)
{
    for (RaceLeaderboardView* board : AllBoards())
    {
        // The player is the last of 100 with equal scores, yet the first lane must have its face
        // within the time that Watch gives.
        Watch(*board, Race(std::vector(100, 2), 99));
        EXPECT_GT(Lanes(*board).front()->profileBg->LocalPosition.x, 0) << "his face has come in";
        board->Hide();
        Game.Step(30);
    }
}

// On a short phone, and with a button below the lanes.
TEST_F(RaceBoards, ShowThePlayerAlsoBehindManyOthers)
{
    // Comes before the boards open, so they are opened on the short screen.
    Game.FitScreen({1080, 1920});
    for (RaceLeaderboardView* board : AllBoards())
    {
        const auto expectPlayer = [&](Online::WorldEventInstanceEntry race, bool firstShow)
        {
            Watch(*board, std::move(race), firstShow);
            const auto lanes = Lanes(*board);
            const auto own =
                std::ranges::find_if(lanes, [](const auto* lane) { return lane->ownBackground->IsActive(); });
            // A failure leaves only this lambda: it guards the dereference below, and the next
            // races are still tried.
            ASSERT_NE(own, lanes.end());
            const Engine::Vec3f place = (*own)->Owner().WorldPosition();
            EXPECT_TRUE(board->scrollRect->Owner().Get<Engine::Rect>().Contains({place.x, place.y}));
            board->Hide();
            Game.Step(30);
        };
        // The player is last each time: of 20 with equal scores, of 9 on a first show where nobody
        // has won a level, and of 9 after a lost race. His lane has to lie inside the scrolled
        // area in all three.
        expectPlayer(Race(std::vector(20, 1), 19), false);
        expectPlayer(Race(std::vector(9, 0), 8), true);
        expectPlayer(EndedRace(std::vector(9, 1), 8, false), false);
    }
}

TEST_F(RaceBoards, HaveRoomForARaceOfAnyLength)
{
    auto& board = OpenHurdleRace();
    // A million levels must not become a million hurdles: a lane holds 100 at most, and the board
    // can still be closed.
    Game.Get<AgilityRaceManager>().AgilityRaceMax = 1'000'000;
    Watch(board, Race({1, 0}, 0));
    EXPECT_LE(Lanes(board).front()->hurdles->Children().size(), 100u);
    EXPECT_EQ(Leave(*board.closeButton), EventExitType::None);
}

TEST_F(RaceBoards, BeginWithEverybodyAtTheStart)
{
    for (RaceLeaderboardView* board : AllBoards())
    {
        Watch(*board, Race({3, 1, 0}, 1), true);
        // On a first show the scores 3, 1 and 0 move nobody yet. The button then leads on to the
        // play popup, where after other races it claims or tries again.
        for (const auto* lane : Lanes(*board))
            EXPECT_EQ(lane->petHolderParent->LocalPosition.x, 0);
        EXPECT_EQ(Leave(*board->claimButton), EventExitType::TriggerPlayPopup);
    }
}

TEST_F(RaceBoards, TellHowTheRaceHasEnded)
{
    using enum EventExitType;
    auto& hurdles = OpenHurdleRace();
    auto& run = OpenLongRun();
    struct Case
    {
        RaceLeaderboardView& Board;
        Online::WorldEventInstanceEntry Race;
        const char* Band;
        const char* Button;
        EventExitType Exit;
        const char* Pets; // who is happy, and who lies down
    };
    // With index -1 nobody in the list is the player, so his place can come only from the field
    // set below. The case with {12, 12, 3} does not set that field, and there place 2 fits his
    // index 1.
    Online::WorldEventInstanceEntry withoutPlayer = EndedRace({12, 3}, -1, true);
    withoutPlayer.place = 2;
    // In the hurdle race {5, 5, 2} only the first is happy, and the second 5 is already sad. In
    // the long run {12, 12, 12, 9} the first three are happy. When time runs out at {12, 3, 2},
    // only the one with 12 is.
    const Case cases[] = {
        {hurdles, EndedRace({5, 3}, 0, true), "You won the race!", "Claim", None, "+ +"},
        {hurdles, LateRace({4, 3, 2}, 1), "Time is up", "Done", None, "+ - +"},
        {hurdles, EndedRace({4, 3, 2}, 1, false), "Out of the race", "Try again", TryAgainWanted, "+ - +"},
        {hurdles, EndedRace({5, 5, 2}, 2, false), "Out of the race", "Try again", TryAgainWanted, "+ - -"},
        {run, EndedRace({12, 12, 3}, 1, true), "Your place: 2", "Claim", None, "+ + +"},
        {run, withoutPlayer, "Your place: 2", "Claim", None, "+ +"},
        {run, LateRace({12, 3, 2}, 1), "Time is up", "Done", None, "+ - -"},
        {run, EndedRace({12, 12, 12, 9}, 3, false), "Out of the race", "Try again", None, "+ + + -"},
    };
    for (const auto& [board, race, band, button, exit, pets] : cases)
    {
        Watch(board, race);
        EXPECT_EQ(board.raceSwipeView->mainText->Content, band);
        EXPECT_EQ(board.footerText->Owner().Get<Engine::Text>().Content, button);
        std::string seen;
        for (const auto* lane : Lanes(board))
            if (lane->petMoveContainer->IsActive())
                seen += lane->Pet().Current()->Name == board.petLose ? " -" : " +";
        // Drops the space before the first sign, so two racers give "+ -". With no active lane the
        // string would be empty and substr would throw, so each case needs at least one racer.
        EXPECT_EQ(seen.substr(1), pets) << band;
        EXPECT_EQ(Leave(*board.claimButton), exit);
        board.Hide(); // the one who tries again leaves it open
        Game.Step(30);
    }
}

TEST_F(RaceBoards, ShowTheChestsThatAreHandedOut)
{
    const auto& sprites = Game.Get<UISpriteLookup>();
    auto& hurdles = OpenHurdleRace();
    auto& run = OpenLongRun();
    const auto expect = [&](const Engine::Image& chest, OvrinPayoutId prize, int tier, bool isOpen)
    {
        EXPECT_EQ(Game.Get<RewardDataController>().GetReward(prize).Tier, tier);
        EXPECT_EQ(chest.Picture, sprites.RequestRewardChestSprite(tier, isOpen));
    };
    // The chest is one tier above the stage: stage 1 pays tier 2, stage 2 tier 3 and stage 3 tier
    // 4.
    const std::pair<OvrinPayoutId, int> stages[] = {{OvrinPayoutId::AgilityWinTier1, 2},
                                                    {OvrinPayoutId::AgilityWinTier2, 3},
                                                    {OvrinPayoutId::AgilityWinTier3, 4}};
    for (int stage = 1; const auto& [prize, tier] : stages)
    {
        // Set before the race is shown, because the board picks its chest by the stage. The first
        // pass uses 1, and the loop ends with 3.
        Game.Get<AgilityRaceManager>().AgilityStage = stage++;
        for (const int best : {4, 5}) // somebody else has it
        {
            Watch(hurdles, EndedRace({best, 1}, 1, false));
            // With a best score of 5 the prize is gone and its chest is open; with 4 nobody has
            // got that far and it stays shut.
            expect(*hurdles.chestIcon, prize, tier, best == 5);
            hurdles.Hide();
        }
    }
    Watch(run, Race({12, 3, 2}, 1));
    // Only the racer with 12 has come in, so the first chest is open and the two behind it, of
    // tiers 2 and 1, are shut.
    expect(*run.topPlaceViews[0]->chestIcon, OvrinPayoutId::EnduranceWinPlace1, 3, true);
    expect(*run.topPlaceViews[1]->chestIcon, OvrinPayoutId::EnduranceWinPlace2, 2, false);
    expect(*run.topPlaceViews[2]->chestIcon, OvrinPayoutId::EnduranceWinPlace3, 1, false);
}

TEST_F(RaceBoards, ShowNobodyBesideAPrizeThatHeDidNotWin)
{
    auto& hurdles = OpenHurdleRace();
    // The best racer has 4, one short of the 5 at which the chest opens, so no winner may be
    // shown.
    Watch(hurdles, LateRace({4, 3, 2}, 1));
    EXPECT_FALSE(hurdles.currentWinner->IsActive());
    hurdles.Hide();
    Game.Step(30);
    auto& run = OpenLongRun();
    Watch(run, LateRace({12, 3, 2}, 1));
    // The 12 has earned the first place. The racers with 3 and 2 are second and third in the list,
    // but their names stay off the prizes.
    EXPECT_NE(run.topPlaceViews[0]->avatarName->Content, "");
    EXPECT_EQ(run.topPlaceViews[1]->avatarName->Content, "");
    EXPECT_EQ(run.topPlaceViews[2]->avatarName->Content, "");
}

TEST_F(RaceBoards, TellWhatIsInEachChestOnTheScreen)
{
    auto& hurdles = OpenHurdleRace();
    auto& run = OpenLongRun();
    const auto expect = [&](RaceLeaderboardView& board, const ButtonView& chest, int firstRow)
    {
        Game.Tap(chest);
        Game.Step(30);
        const ChestContentTab& bubble = *board.chestContentTab;
        // Counts the rewards in the first container only; what lies in further ones is not
        // checked.
        const auto things = bubble.containers[0]->Owner().AllInTree<RewardItemView>(Engine::Inactive::Skip);
        EXPECT_EQ(std::ssize(things), firstRow);
        const float place = bubble.Owner().WorldPosition().x;
        // Takes half the width to either side of the bubble's position: neither edge may leave the
        // screen, even for a chest near its side.
        EXPECT_GT(place - bubble.rectTransform->Width() / 2, 0);
        EXPECT_LT(place + bubble.rectTransform->Width() / 2, 1080);
        // Closes the bubble, so the next tap starts with none open.
        board.chestContentTab->OnHide();
    };
    Watch(hurdles, Race({2, 1}, 0));
    expect(hurdles, *hurdles.chestButton, 3);
    hurdles.Hide();
    Game.Step(30);
    Watch(run, Race({2, 1}, 0));
    // The chest for the first place has 4 things in its first row, the other two have 3.
    for (const int place : {0, 1, 2})
        expect(run, *run.topPlaceViews[static_cast<std::size_t>(place)]->fullButton, place == 0 ? 4 : 3);
}

TEST_F(RaceBoards, CloseAlsoBeforeAnythingIsKnownOfTheRacers)
{
    KnownPlayers players;
    players.IsSilent = true;
    // A scope on top of the home's services. It answers with the silent players and has Parties of
    // its own, so nothing that the home's instance already holds can reach these boards; the rest
    // still comes from the home.
    Engine::Scope services(
        [&](Engine::ContainerBuilder& builder)
        {
            builder.Instance(players).As<IUserProfileManager>();
            builder.Single<RaceLeaderboardView::Parties>();
        },
        &Game.Home().Services);
    // Has to come before AllBoards, because the boards are meant to be made with these services.
    Game.Home().Scene.FindPath("Popups")->SetServices(services);
    for (RaceLeaderboardView* board : AllBoards())
    {
        Watch(*board, Race({2, 1}, 0));
        EXPECT_EQ(Leave(*board->closeButton), EventExitType::None);
        EXPECT_FALSE(board->IsLive());
        // The players and the scope are locals and end before the fixture's Game does, so no board
        // may stay behind that still uses them.
        board->Owner().Destroy();
        Game.Step();
    }
}

TEST_F(RaceBoards, OpenTheCardsOfRacers)
{
    auto& hurdles = OpenHurdleRace();
    Online::WorldEventInstanceEntry race = Race({2, 1, 0}, 0);
    Watch(hurdles, race);
    // Another one takes his place under the finger.
    const Engine::Vec2f lane = Game.PixelOf(*Lanes(hurdles)[1]);
    Game.Root->Stage().Input.Press(0, lane);
    Game.Step();
    // Swaps the racers of the second and third lanes between press and lift. The name on the card
    // then tells which of the two the tap counted for.
    std::swap(race.items[1], race.items[2]);
    hurdles.Update(race);
    Game.Step(10);
    Game.Root->Stage().Input.Lift(0, lane);
    Game.Step(60);
    const auto& card = Game.Home().Scene.GetInTree<PlayerProfileView>();
    EXPECT_TRUE(card.IsLive());
    EXPECT_EQ(card.playerName->Content, "Minh");
    Game.Tap(*card.closeButton); // which lies above the board
    Game.Step(60);
    EXPECT_FALSE(card.IsLive());
    EXPECT_TRUE(hurdles.IsLive());
    // Raised directly on the service, without a tap: the board has to close by itself.
    Game.Home().Services.Get<IPlayerCards>().OnNewRevengeTarget.Raise();
    Game.Step(60);
    EXPECT_FALSE(hurdles.IsLive()) << "the player's list opens";
}

TEST_F(RaceBoards, FollowThePlayersPetIntoItsNewCoat)
{
    for (RaceLeaderboardView* board : AllBoards())
        for (const bool hasWon : {false, true})
        {
            // The 99 stands for a player far beyond what winning takes, the 2 for one who is still
            // running.
            const std::vector<int> scores{hasWon ? 99 : 2, 1};
            Watch(*board, hasWon ? EndedRace(scores, 0, true) : Race(scores, 0));
            // Two colours in turn, so at least one of them is a real change whatever coat the pet
            // had before. The board stays open and has to follow within 5 steps.
            for (const std::int64_t color : {4, 6})
            {
                Game.Get<Engine::TaskScope>().Start(Game.Get<IUserProfileManager>().SavePet(
                    {.name = "Tom", .type = Online::PetType::Cat, .colorId = color}));
                Game.Step(5);
                const Engine::Object& lane = Lanes(*board)[0]->PetHolder();
                EXPECT_EQ(lane.GetInTree<PetColorPattern>().ColorId, color);
            }
            // The lane must still open its card after its pet has been changed.
            Game.Tap(*Lanes(*board)[0]);
            Game.Step(60);
            const auto& card = Game.Home().Scene.GetInTree<PlayerProfileView>();
            EXPECT_TRUE(card.IsLive());
            Game.Tap(*card.closeButton);
            Game.Step(60);
            board->Hide();
            Game.Step(60);
        }
}

TEST_F(RaceBoards, LookAsTheyShould)
{
    auto& hurdles = OpenHurdleRace();
    auto& run = OpenLongRun();
    const auto look = [&](RaceLeaderboardView& board, const Online::WorldEventInstanceEntry& race,
                          const std::string& picture)
    {
        // Watch gets its own copy, so the same race can be altered and shown again further down.
        Watch(board, race);
        Expect(picture);
        board.Hide();
        // Gives the board time to go, so it is not in the next picture.
        Game.Step(30);
    };
    Online::WorldEventInstanceEntry race = Race({4, 3, 2, 2, 0}, 1);
    race.items[2].userId = 12345; // whom nobody finds
    look(hurdles, race, "hurdle-race");
    look(hurdles, EndedRace({5, 3, 2, 1, 0}, 0, true), "hurdle-race-won");
    look(hurdles, EndedRace({5, 3, 2, 1, 0}, 1, false), "hurdle-race-lost");
    look(hurdles, Race(std::vector(12, 2), 1), "hurdle-race-full");
    look(hurdles, Race({}, 0), "hurdle-race-empty");
    // Leaves four racers, the unknown one among them, on a board that shows nine lanes.
    race.items.pop_back();
    look(run, race, "long-run");
    look(run, EndedRace({12, 12, 9, 7, 6, 6, 4, 3, 1, 1, 0, 0}, 1, true), "long-run-won");
    look(run, EndedRace({12, 12, 12, 9, 4}, 3, false), "long-run-lost");
    look(run, Race({}, 0), "long-run-empty");
}

} // namespace Vorsk::Shared
