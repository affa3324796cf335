#pragma once

#include "app/PlayedGame.h"
#include "economy/shop/ShopScreenStatusPopupHolder.h"
#include "economy/shop/ShopScreenView.h"
#include "events/WorldEventManager.h"
#include "levels/start/BuyBoosterPopupView.h"
#include "levels/start/OutOfLivesView.h"
#include "levels/start/PlayPopupController.h"
#include "levels/start/PlayPopupView.h"
#include "ui/popups/Popup.h"

#include <gtest/gtest.h>

#include <cstdint>

namespace Vorsk::Shared
{

// Somebody who has played for a while and is at home.
class PlayerAtHome : public testing::Test
{
protected:
    explicit PlayerAtHome(RootSettings settings = {.Content = Engine::ContentFolder(), .Seed = 11})
        : Game(std::move(settings))
    {
        EXPECT_TRUE(Game.Agree() && Game.StepUntilIn("Game"));
        Game.GivePet();
        Game.Step(60); // until there are coins
        ComeHomeAt(25);
    }

    void ComeHomeAt(int level)
    {
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(level);
        ASSERT_TRUE(Game.ComeHome());
        Game.Get<WorldEventManager>().ResetAll(); // which of them run depends on the day
        CloseOffers();
    }
    void CloseOffers()
    {
        Game.Step(60); // until one has shown itself
        const HomeParts home = Game.Home();
        for (const auto& close : {home.EndlessOffers.closeButton, home.StoreOffer().closeButton})
            if (close->IsLive())
                Tap(*close);
    }

    void OpenPlayPopup()
    {
        Tap(Game.Home().Play);
        ASSERT_TRUE(Game.StepUntil([this] { return View<PlayPopupView>().IsShown(); }));
        Game.Step(45); // until it has come in
    }

    // Popups open and close within this time.
    void Tap(const Engine::Component& target)
    {
        Game.Tap(target);
        Game.Step(20);
    }

    std::int32_t Owned(Consumable consumable) { return Game.Get<ICurrencyInventory>().Amount(consumable); }
    void Own(Consumable consumable, std::int32_t amount)
    {
        auto& inventory = Game.Get<ICurrencyInventory>();
        inventory.Withdraw(consumable, inventory.Amount(consumable), "test");
        inventory.Deposit(consumable, amount, "test");
    }

    template <class T>
    T& View()
    {
        return Game.Get<T>();
    }

    PlayedGame Game;
};

} // namespace Vorsk::Shared
