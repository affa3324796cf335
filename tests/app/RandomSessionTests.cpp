#include "Allocations.h"
#include "LongRun.h"
#include "app/PlayerInLevel.h"
#include "economy/WorldToGameContext.h"
#include "economy/store/StaggeredEgpSettings.h"
#include "game/session/SessionState.h"

#include <algorithm>
#include <array>
#include <map>
#include <random>
#include <string>

namespace Vorsk::Shared
{

// Somebody who plays many levels, in whom everything happens that a level allows: boosters, continues,
// retries, quits at any moment. He keeps books of what that must cost and bring.
//     SWITCHER_LONG_TESTS=1 build/release/app_tests --gtest_filter='RandomSessions.*' --gtest_random_seed=1
class RandomSessions : public PlayerInLevel
{
protected:
    RandomSessions()
    {
        Game.Root->Scenes().Add("Empty", [](Engine::Scope&) { return std::make_unique<EmptyScene>(); });
    }

    void Play(int level)
    {
        LevelNow = level;
        ComeHomeAt(level);
        Prepare();
        OpenPlayPopup();
        PressPlay();
        for (int turn = 0; turn < 400 && Scene(); ++turn)
            Act();
        ASSERT_EQ(Game.Root->Scenes().Name(), "World") << "The level has no end";
        CheckBooks();
    }

    // What stays when no scene is there, by name.
    std::map<std::string, int> CountObjects()
    {
        Game.Get<LifeManager>().SetLife(1); // he may have lost his last one
        OpenLevel();                        // popups keep what they have shown last
        const auto toNothing = Game.Root->Scenes().LoadSceneAsync("Empty");
        Game.Step(60);
        std::map<std::string, int> objects;
        Count(Game.Root->Stage().Root(), objects);
        return objects;
    }

    int Roll(int count) { return std::uniform_int_distribution(0, count - 1)(_chance); }

    std::map<std::string, int> Endings;

private:
    struct EmptyScene final : IScene
    {
        void Start() override {}
    };

    static void Count(const Engine::Object& object, std::map<std::string, int>& objects)
    {
        ++objects[object.Name];
        for (const auto& child : object.Children())
            Count(*child, objects);
    }

    // --- The books

    void Prepare()
    {
        Own(Consumable::Coin, Roll(5000));
        for (const Consumable booster : CurrencyGroup::PreGameBoosters)
            Own(booster, 5);
        for (const Consumable booster : CurrencyGroup::InGameBoosters)
            Own(booster, 5);
        _books.clear();
        for (const Consumable kind : Counted)
            _books[kind] = Owned(kind);
        auto& lives = Game.Get<LifeManager>();
        lives.SetLife(LifeManager::MaxLives); // so that none grows back for half an hour
        lives.SetLife(3);
        _lives = 3;
    }
    void CheckBooks()
    {
        EXPECT_EQ(Game.Get<ILevelProgressionManager>().CurrentLevel(), LevelNow);
        for (const Consumable kind : Counted)
            EXPECT_EQ(Owned(kind), _books[kind] + EventRewards(kind))
                << Engine::EnumName(kind) << ", level " << LevelNow;
        EXPECT_EQ(Game.Get<LifeManager>().Life(), _lives) << "level " << LevelNow;
    }

    // --- What he does

    void PressPlay()
    {
        auto& popup = View<PlayPopupView>();
        for (const auto& slot : popup.boosterPanel->BoosterViews())
            if (Roll(4) == 0)
                Tap(*slot);
        const auto& chosen = Game.Get<PlayPopupController>().Context().PreGameBoosters;
        for (const Consumable booster : CurrencyGroup::PreGameBoosters)
            _books[booster] -= chosen.contains(GetPowerUpFromPregameBooster(booster));
        _stake = Game.Get<LifeManager>().InfiniteLives ? 0 : 1; // a full yard brings endless ones
        _lives -= _stake;
        const LevelScene* last = Scene();
        Tap(*popup.playButtonView);
        ASSERT_TRUE(Game.StepUntil([&] { return Scene() && Scene() != last; }, 600));
        _continues = 0;
        _lastShuffle = -1;
        ASSERT_TRUE(Game.StepUntil([this] { return Board().IsActive(); }, 60 * 60));
        _won = InLevel<Game::WinScreenView>().OnContinueClicked.Connect([this] { BookWin(); });
        _used = Board().Simulation().InGameBoosterUsed.Connect(
            [this](Switcher::GridCoordinate, Switcher::InGameBoosterTypes type)
            { --_books[ToCurrency(type)]; });
    }

    void Act()
    {
        Game.Step(1 + Roll(40));
        if (!Scene() || !Board().IsActive() || EndLevel()) // or on the way home
            return;
        Switcher::SwitcherSimulation& simulation = Board().Simulation();
        const bool isPlayed = Scene()->Game().Services().Get<Game::SessionState>().IsPlayed();
        switch (Roll(24))
        {
        case 0:
            return Quit();
        case 1:
        case 2:
            return UseBooster();
        case 3:
            if (isPlayed && simulation.Moves().HasMovesLeft())
                simulation.Moves().SetAmount(1); // so that an end comes
            return;
        case 4:
            if (isPlayed && simulation.IdleState().IsGridIdle() && !simulation.Tutorial().IsTutorialActive())
                ReachGoals();
            return;
        case 5:
            if (isPlayed && Board().IsSwitcherBoosterAllowed() && Roll(3) == 0)
                simulation.NoMorePossibleMoves.Raise();
            return;
        case 6:
        {
            const Engine::Vec2f pixel{float(Roll(540)), float(200 + Roll(560))};
            return Game.Touch(pixel, pixel);
        }
        default:
            return MakeMove();
        }
    }

    void MakeMove()
    {
        const Switcher::SwitcherSimulation& simulation = Board().Simulation();
        const Switcher::TutorialHandler& lesson = Board().Simulation().Tutorial();
        if (lesson.IsTutorialActive())
            return Game.TouchBoard(lesson.CurrentTutorialStep().MatchingTiles);
        const auto swaps = Switcher::FindPossibleSwaps(simulation.Grid());
        if (swaps.empty())
            return;
        const auto& swap = swaps[std::size_t(Roll(int(swaps.size())))];
        Game.TouchBoard({swap.first, swap.second});
    }

    void UseBooster()
    {
        const auto& hud = InLevel<Game::GameScreenView>();
        const std::size_t index = std::size_t(Roll(4));
        Game.Tap(*hud.bottomBarView->boosters[index]->button);
        Game.Step(1 + Roll(20));
        if (const auto& shop = View<BuyBoosterPopupView>(); shop.Owner().IsActive())
            return Tap(*shop.closeButton);
        if (HasEnded())
            return;
        if (index < 3)
            return Game.TouchBoard({{Roll(9), Roll(9)}});
        if (!hud.boosterActiveView->Owner().IsActive())
            return;
        Game.Tap(*hud.boosterActiveView->shuffle);
        Game.Step(4);
        for (const Game::ReplayFrame& frame : Board().GetReplayLevelData().Replay.Frames)
            if (frame.Action == Game::ReplayAction::InGameBooster4 && frame.TickCount > _lastShuffle)
            {
                _lastShuffle = frame.TickCount;
                --_books[Consumable::InGameBooster4];
            }
    }

    void Quit()
    {
        const auto& bar = *InLevel<Game::GameScreenView>().bottomBarView;
        Game.Tap(*bar.settingsButton);
        Game.Step(ToReadPrices + Roll(30));
        if (HasEnded())
            return;
        Game.TapInHaste(*bar.exitButton);
        Game.Step(20);
        if (!Scene())
            ++Endings["quit"];
    }

    // --- Where a level ends

    // What was meant for the board would press a button.
    bool HasEnded()
    {
        return !Scene() || InLevel<Game::WinScreenView>().Owner().IsActive() ||
               InLevel<Game::OutOfMovesView>().Owner().Get<Popup>().IsShown() ||
               View<PlayPopupView>().IsShown();
    }

    bool EndLevel()
    {
        if (const auto& won = InLevel<Game::WinScreenView>(); won.Owner().IsActive())
        {
            Game.Tap(*won.playButton);
            return true;
        }
        if (const auto& retry = View<PlayPopupView>(); retry.IsShown())
            return AnswerRetry(retry);
        if (const auto& offer = InLevel<Game::OutOfMovesView>(); offer.Owner().Get<Popup>().IsShown())
            return AnswerOffer(offer);
        return false;
    }

    void BookWin()
    {
        std::string coins = InLevel<Game::WinScreenView>().Coins->Content;
        std::erase_if(coins, [](char letter) { return letter < '0' || letter > '9'; });
        _books[Consumable::Coin] += std::stoi(coins) * Won().Multiplier;
        _lives = std::min(_lives + _stake, LifeManager::MaxLives);
        ++LevelNow;
        ++Endings["won"];
    }

    bool AnswerOffer(const Game::OutOfMovesView& offer)
    {
        Game.Step(ToReadPrices + Roll(90));
        if (View<PlayPopupView>().IsShown())
            return true;
        if (Roll(2) == 0)
        {
            Game.TapInHaste(*offer.EndButton);
            return true;
        }
        const int price = StaggeredEgpSettings::Get(_continues).Cost;
        const bool canPay = Owned(Consumable::Coin) >= price;
        const int before = Owned(Consumable::Coin);
        Game.TapInHaste(*offer.buyButton);
        if (Owned(Consumable::Coin) != before)
        {
            EXPECT_TRUE(canPay);
            _books[Consumable::Coin] -= price;
            ++_continues;
            ++Endings["continued"];
        }
        Game.Step(60);
        if (auto& shop = View<ShopScreenPopupView>(); shop.Owner().IsActive())
            Tap(*shop.closeButton);
        return true;
    }

    bool AnswerRetry(const PlayPopupView& retry)
    {
        Game.Step(60);
        if (_lives > 0 && Roll(2) == 0)
        {
            ++Endings["tried again"];
            PressPlay();
            return true;
        }
        ++Endings["lost"];
        Tap(*retry.closeButton);
        Game.Step(60);
        return true;
    }

    // Costly buttons hear him then. What he has waited for may be gone, with something else in its place.
    static constexpr int ToReadPrices = 40;

    static constexpr std::array Counted{Consumable::Coin,
                                        Consumable::PreGameBooster1,
                                        Consumable::PreGameBooster2,
                                        Consumable::PreGameBooster3,
                                        Consumable::InGameBooster1,
                                        Consumable::InGameBooster2,
                                        Consumable::InGameBooster3,
                                        Consumable::InGameBooster4};
    std::map<Consumable, int> _books;
    int LevelNow = 0;
    int _lives = 0;
    int _stake = 0;
    int _continues = 0;
    int _lastShuffle = 0;
    Engine::Connection _used;
    Engine::Connection _won;
    std::mt19937 _chance{3 + std::uint32_t(testing::UnitTest::GetInstance()->random_seed())};
};

TEST_F(RandomSessions, AddUpAndLeaveNothingBehind)
{
    // Boosters are free in the levels that bring them, and the first missions lead the player to their page.
    const auto isSpecial = [](int level) { return level == 18 || level == 27 || level == 37 || level == 45; };
    const int sessions = IsLongRun ? 1000 : 6;
    std::map<std::string, int> objects;
    std::size_t memory = 0;
    for (int session = 0; session < sessions && !HasFailure(); ++session)
    {
        SCOPED_TRACE("session " + std::to_string(session));
        const int level = 8 + Roll(60);
        Play(level + isSpecial(level));
        if (session != sessions / 2)
            continue;
        objects = CountObjects();
        memory = Engine::HeldMemory();
    }
    const auto objectsAtTheEnd = CountObjects();
    if (IsLongRun) // by half of it all that comes once has come
    {
        EXPECT_EQ(objectsAtTheEnd, objects);
        EXPECT_LT(Engine::HeldMemory(), memory + 1'000'000);
    }
    for (const auto& [ending, count] : Endings)
        RecordProperty(ending, count);
}

} // namespace Vorsk::Shared
