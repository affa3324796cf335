#pragma once

#include "app/PlayerAtHome.h"
#include "core/storage/Storage.h"
#include "economy/GameToWorldContext.h"
#include "events/CollectionManager.h"
#include "game/hud/GameScreenView.h"
#include "scenes/loading/LoadingScreen.h"
#include "switcher/simulation/SwitcherMoves.h"

namespace Vorsk::Shared
{

// Somebody who plays levels by touch alone.
class PlayerInLevel : public PlayerAtHome
{
protected:
    using PlayerAtHome::PlayerAtHome;

    static constexpr int Level = 21; // without a lesson

    void OpenLevel(int level = Level)
    {
        ComeHomeAt(level);
        OpenPlayPopup();
        Tap(*View<PlayPopupView>().playButtonView);
        WaitForBoard();
    }
    // The level is built, and nobody has seen it yet.
    void WaitUntilUncovered()
    {
        ASSERT_TRUE(Game.StepUntil(
            [this] { return Scene() && View<LoadingScreen>()._defaultCanvasGroup->Alpha < 1; }));
    }
    void WaitForBoard()
    {
        ASSERT_TRUE(Game.StepUntil(
            [this]
            {
                auto* scene = Scene();
                return scene && Board().IsActive() && !Board().Simulation().Input().InputLocked &&
                       Board().Simulation().IdleState().IsGridIdle();
            }));
        Game.Step(30);
    }
    // What a won level has brought, until home books it.
    const GameToWorldContext& Won() { return Game.Get<IMutableStorage<GameToWorldContext>>().Data(); }
    std::int32_t WonCoins()
    {
        return Won().Empty || Won().IsPaid ? 0
                                           : Won().GatheredCurrencies.at(Consumable::Coin) * Won().Multiplier;
    }
    // And what events have paid for it when home was entered last.
    std::int32_t EventRewards(Consumable consumable)
    {
        std::int32_t sum = 0;
        for (const auto& [event, rewards] : Game.Get<CollectionManager>().Rewards())
            for (const Reward& reward : rewards)
                for (const ConsumableAmount& amount : reward.CurrencyAmounts)
                    sum += amount.Consumable == consumable ? amount.Amount : 0;
        return sum;
    }
    LevelScene* Scene() { return dynamic_cast<LevelScene*>(Game.Root->Scenes().Scene()); }
    Game::SwitcherGameController& Board() { return Scene()->Game().Controller(); }
    template <class T>
    T& InLevel()
    {
        return *Game.Root->Stage().Root().FindInTree<T>();
    }
    template <class T>
    bool WaitForView()
    {
        const Engine::Object& stage = Game.Root->Stage().Root();
        const bool isShown =
            Game.StepUntil([&] { return stage.FindInTree<T>(Engine::Inactive::Skip) != nullptr; });
        Game.Step(90); // until it has come in
        return isShown;
    }
    // The one that a lesson asks for.
    void Move()
    {
        const Switcher::TutorialHandler& lesson = Board().Simulation().Tutorial();
        if (lesson.IsTutorialActive())
            return Game.TouchBoard(lesson.CurrentTutorialStep().MatchingTiles);
        const auto swap = Switcher::FindPossibleSwaps(Board().Simulation().Grid()).front();
        Game.TouchBoard({swap.first, swap.second});
    }
    void ReachGoals() { PlayedGame::ReachGoals(Board().Simulation()); }
};

} // namespace Vorsk::Shared
