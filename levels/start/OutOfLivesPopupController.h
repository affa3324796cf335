#pragma once

#include "economy/CoinPrices.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <array>
#include <cstdint>

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{

class ICurrencyInventory;
class IExtraLifeManager;
class IShopController;
class LifeManager;
class OutOfLivesView;

// Sells a player without lives all five of them, or takes those that friends have sent.
class OutOfLivesPopupController
{
public:
    static constexpr std::int32_t Amount = CoinPrices::AllLives; // of coins

    OutOfLivesPopupController(LifeManager& lives, ICurrencyInventory& inventory, Dorvik::Events::Meta& meta,
                              OutOfLivesView& view, IShopController& shopController,
                              IExtraLifeManager& extraLives);

    // Ends when the popup has closed.
    Engine::Task<> Start();

private:
    void ShowLives();
    void ShowNextLife();
    Engine::Task<> WaitForLifeAsync();
    Engine::Task<> BuyLives();
    Engine::Task<> UseFreeLives();

    LifeManager& _lives;
    ICurrencyInventory& _inventory;
    Dorvik::Events::Meta& _meta;
    OutOfLivesView& _view;
    IShopController& _shopController;
    IExtraLifeManager& _extraLives;
    std::array<Engine::Connection, 2> _connections;
    Engine::TaskScope _tasks;
    Engine::TaskScope _waiting;
};

} // namespace Vorsk::Shared
