/*
 * Plays levels with random acts, kills the game at a random frame and compares what the next start
 * finds with what was there before. From the tap on play, each frame notes the account that a kill
 * would have to leave. Saving lags behind, so the account found may match any of the last few
 * notes. A session runs through ComeHome, PressPlay, Act and Kill in this order, since each relies
 * on what the one before has set.
 */
#include "LongRun.h"
#include "app/PlayerInLevel.h"
#include "core/storage/Storage.h"
#include "economy/LevelStakes.h"
#include "engine/base/Event.h"
#include "game/session/SessionState.h"

#include <algorithm>
#include <array>
#include <deque>
#include <map>
#include <ostream>
#include <random>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// Somebody whose phone ends the game at any moment: while a level loads, is played or won, and again right
// after the next start.
//     SWITCHER_LONG_TESTS=1 build/release/app_tests --gtest_filter='KilledSessions.*' --gtest_random_seed=1
class KilledSessions : public PlayerInLevel
{
protected:
    // What the player owns at one moment. Equality takes in all the fields, Unpaid too, which is
    // why Kill clears that one before it compares.
    struct Account
    {
        int Level = 0;
        int Lives = 0;
        int Streak = 0;
        int Attempt = 0;
        int Coins = 0;
        std::vector<int> Boosters;
        int Unpaid = 0; // coins at most, and at least one

        bool operator==(const Account&) const = default;
        friend std::ostream& operator<<(std::ostream& out, const Account& account)
        {
            out << "level " << account.Level << ", " << account.Lives << " lives, streak " << account.Streak
                << ", attempt " << account.Attempt << ", " << account.Coins << " coins, boosters";
            for (const int amount : account.Boosters)
                out << ' ' << amount;
            return account.Unpaid == 0 ? out : out << ", " << account.Unpaid << " coins to come";
        }
    };

    void Play()
    {
        ComeHome();
        OpenPlayPopup();
        for (const auto& slot : View<PlayPopupView>().boosterPanel->BoosterViews())
            if (Roll(3) == 0)
                Tap(*slot);
        PressPlay();
        // A third of the sessions end within 90 frames, to hit the loading of the level. The
        // others have up to 3999 frames.
        const int kill = Roll(3) == 0 ? Roll(90) : Roll(4000);
        bool hasOpened = false; // it takes a while
        // Right after the tap the player is still at home, and without hasOpened the loop would
        // end at once. An act takes several frames, so the kill may come somewhat later than
        // drawn.
        while (_frame < kill && !(hasOpened && IsHome()))
        {
            Act();
            hasOpened |= !IsHome();
        }
        Kill();
    }

    int Roll(int count) { return std::uniform_int_distribution(0, count - 1)(_chance); }

    std::map<std::string, int> Endings;

private:
    Account Read()
    {
        const auto& progression = Game.Get<ILevelProgressionManager>();
        Account account{.Level = progression.CurrentLevel(),
                        .Lives = Game.Get<LifeManager>().Life(),
                        .Streak = progression.LevelStreak(),
                        .Attempt = progression.CurrentLevelAttempt(),
                        .Coins = Owned(Consumable::Coin) + WonCoins()};
        // Keeps the order of the array, as Kill adds rewards by index.
        for (const Consumable booster : Boosters)
            account.Boosters.push_back(Owned(booster));
        return account;
    }

    bool IsHome() { return Game.Root->Scenes().Name() == "World"; }

    // What the next start has to find, would the game end now.
    Account Expect()
    {
        // Until the level is shown nothing is at stake, so a kill while it loads must cost neither
        // a life nor a booster.
        if (!Game.Get<IMutableStorage<LevelStakes>>().Data().IsLevelShown)
            return _before;
        Account account = Read();
        const bool isWon = account.Level > _before.Level;
        // Until the win screen is there, the coins for the win may be found on top of those
        // counted here.
        if (isWon && Scene() && !InLevel<Game::WinScreenView>().Owner().IsActive())
            account.Unpaid = 200;
        // The win counts as 0 or 1: from level 12 the player is at 12 or 13.
        EXPECT_EQ(account.Level, _before.Level + isWon);
        // The life is gone as soon as the level is shown and is back with the win: from 3 lives
        // there are 2 during the level and 3 after it is won. With endless lives the number stays.
        EXPECT_EQ(account.Lives, _before.Lives - (!isWon && !_isEndless));
        return account;
    }

    void Note()
    {
        _recent.push_back(Expect());
        if (_recent.size() > FramesUntilSaved)
            _recent.pop_front();
    }

    void ComeHome()
    {
        ASSERT_TRUE(Game.StepUntilIn("World"));
        auto& progression = Game.Get<ILevelProgressionManager>();
        // Above level 80 the player goes back to 30, so long runs do not leave this range.
        const int level = progression.CurrentLevel();
        // The first missions lead the player to their page.
        ComeHomeAt(level > 80 ? 30 : level == 45 ? 46 : level);
        Own(Consumable::Coin, 2000);
        for (const Consumable booster : Boosters)
            Own(booster, 5);
        auto& lives = Game.Get<LifeManager>();
        lives.SetLife(LifeManager::MaxLives); // so that none grows back for half an hour
        lives.SetLife(3);
        // Gives the new amounts time to be saved. A kill soon after would otherwise bring back
        // older ones, which are in no note.
        Game.Step(FramesUntilSaved);
    }

    void PressPlay()
    {
        // Has to be read before the tap, as all that follows is measured against it. The notes of
        // the last session are dropped with it.
        _before = Read();
        _recent = {_before};
        _isEndless = Game.Get<LifeManager>().InfiniteLives; // a full yard brings that
        // Its three frames are too few for a save of what comes after them.
        Game.Tap(*View<PlayPopupView>().playButtonView);
        _frame = 0;
        // Counts the frames inside taps and touches as well, not just those that Act steps itself.
        _stepped = Game.Stepped.Connect(
            [this]
            {
                ++_frame;
                Note();
            });
    }

    // Lets 1 to 40 frames pass and then does one thing. Whatever covers the board is answered
    // first: the win screen, the play popup, the offer for more moves. Only a free board gets one
    // of the random acts.
    void Act()
    {
        Game.Step(1 + Roll(40));
        if (!Scene() || !Board().IsActive())
            return;
        if (InLevel<Game::WinScreenView>().Owner().IsActive())
            return Game.Tap(*InLevel<Game::WinScreenView>().playButton);
        if (View<PlayPopupView>().IsShown())
            return Game.Tap(*View<PlayPopupView>().closeButton);
        if (const auto& offer = InLevel<Game::OutOfMovesView>(); offer.Owner().Get<Popup>().IsShown())
            return Game.Tap(Roll(2) == 0 ? *offer.EndButton : *offer.buyButton);
        Switcher::SwitcherSimulation& simulation = Board().Simulation();
        const bool isPlayed = Scene()->Game().Services().Get<Game::SessionState>().IsPlayed();
        // Cases 0 to 5 have one chance in sixteen each, and the other ten numbers make a move.
        switch (Roll(16))
        {
        case 0:
            if (isPlayed && !Board().GoalsHandler().IsLevelCompleted())
                ReachGoals();
            return;
        case 1:
            // With one move left, the next one can bring the offer for more moves or the loss.
            if (simulation.Moves().HasMovesLeft() && !Board().GoalsHandler().IsLevelCompleted())
                simulation.Moves().SetAmount(1);
            return;
        case 2:
            Game.Tap(*InLevel<Game::GameScreenView>().bottomBarView->boosters[std::size_t(Roll(3))]->button);
            if (Scene()) // the touch takes three frames, in which the way home may end
                Game.TouchBoard({{Roll(9), Roll(9)}});
            return;
        case 3:
            return InLevel<Game::GameScreenView>().bottomBarView->QuitButtonClicked.Raise();
        case 4:
            // With the roll of three this comes up in one of 48 draws at most.
            if (Board().IsSwitcherBoosterAllowed() && Roll(3) == 0)
                simulation.NoMorePossibleMoves.Raise();
            return;
        case 5:
            return Game.Touch({270, 480}, {270, 480});
        default:
            // Outside a tutorial a move needs a possible swap, and the board may have none for
            // now.
            if (simulation.Tutorial().IsTutorialActive() ||
                !Switcher::FindPossibleSwaps(simulation.Grid()).empty())
                Move();
        }
    }

    void Kill()
    {
        // Comes first, so that frames of the next start are not noted as part of this session.
        _stepped.Disconnect();
        Note(); // the last goals may have been reached since the last frame
        Game.Kill();
        Account found = Read();
        // Works on a copy, as it changes the coins. With 2000 expected and 200 unpaid, 2150 found
        // coins fit and 2201 do not.
        const auto fits = [&](Account expected)
        {
            const int extra = found.Coins - expected.Coins;
            if (expected.Unpaid > 0 && extra > 0 && extra <= expected.Unpaid)
                expected.Coins = found.Coins;
            expected.Unpaid = 0;
            return expected == found;
        };
        EXPECT_TRUE(std::ranges::any_of(_recent, fits))
            << "found " << found << "\nafter " << _recent.front() << "\nand   " << _recent.back();
        // A loss with endless lives takes no life, and so is counted as "not seen".
        ++Endings[found.Level > _before.Level ? "won" : found.Lives < _before.Lives ? "lost" : "not seen"];
        // Up to two more kills, each within 30 frames of a start, must change nothing. The rewards
        // of events are the exception, and are added to what the next start has to find.
        for (int again = Roll(3); again > 0; --again)
        {
            Game.Step(Roll(30));
            found.Coins += EventRewards(Consumable::Coin); // home has opened
            for (std::size_t i = 0; i < Boosters.size(); ++i)
                found.Boosters[i] += EventRewards(Boosters[i]);
            Game.Kill();
            EXPECT_EQ(Read(), found);
        }
    }

    // Sets both how many notes are kept and how long ComeHome waits. If saving took longer than
    // this, a correct but older account would fit no note.
    static constexpr std::size_t FramesUntilSaved = 14;
    static constexpr std::array Boosters{Consumable::PreGameBooster1, Consumable::PreGameBooster2,
                                         Consumable::PreGameBooster3, Consumable::InGameBooster1,
                                         Consumable::InGameBooster2,  Consumable::InGameBooster3};
    Account _before;
    bool _isEndless = false;
    std::deque<Account> _recent;
    int _frame = 0; // since he has pressed play
    Engine::Connection _stepped;
    // Drawn from through all sessions, so each one depends on those before it. To repeat a
    // failure, run from the first session with the same seed.
    std::mt19937 _chance{5 + std::uint32_t(testing::UnitTest::GetInstance()->random_seed())};
};

TEST_F(KilledSessions, LoseNothingAndGainNothing)
{
    for (int session = 0; session < (IsLongRun ? 1000 : 8) && !HasFailure(); ++session)
    {
        SCOPED_TRACE("session " + std::to_string(session));
        Play();
    }
    // If all kills came before a level was won or lost, the comparisons would have shown little.
    EXPECT_GT(Endings["won"] + Endings["lost"], 0);
    for (const auto& [ending, count] : Endings)
        RecordProperty(ending, count);
}

} // namespace Vorsk::Shared
