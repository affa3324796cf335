#include "levels/start/OutOfLivesPopupController.h"

#include "analytics/events/Meta.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "levels/start/OutOfLivesView.h"
#include "people/ExtraLifeManager.h"
#include "ui/screen/Navigation.h"

#include <chrono>
#include <optional>

namespace Vorsk::Shared
{

OutOfLivesPopupController::OutOfLivesPopupController(LifeManager& lives, ICurrencyInventory& inventory,
                                                     Dorvik::Events::Meta& meta, OutOfLivesView& view,
                                                     IShopController& shopController,
                                                     IExtraLifeManager& extraLives)
    : _lives(lives)
    , _inventory(inventory)
    , _meta(meta)
    , _view(view)
    , _shopController(shopController)
    , _extraLives(extraLives)
    , _connections{_view.OnRefillClicked.Connect([this] { _tasks.Start(BuyLives()); }),
                   _view.OnFreeLivesClicked.Connect([this] { _tasks.Start(UseFreeLives()); })}
{
}

void OutOfLivesPopupController::ShowLives()
{
    _view.SetNumLives(_lives.Life());
    _view.EnableBuyLivesButton(!_lives.HasMaxLives());
    ShowNextLife();
}

void OutOfLivesPopupController::ShowNextLife()
{
    _view.SetLifeRegenTimer(_lives.HasMaxLives() ? std::nullopt : std::optional(_lives.RemainingRegenTime()));
}

Engine::Task<> OutOfLivesPopupController::Start()
{
    ShowLives();
    _view.SetGatheredLives(_extraLives.SumExtraLives());
    _view.SetCoinAmount(Amount);
    Engine::Task<> closed = _view.Show();
    _waiting.End();
    _waiting.Start(WaitForLifeAsync());
    return closed;
}

// Who waits long enough sees the next life come, and goes on.
Engine::Task<> OutOfLivesPopupController::WaitForLifeAsync()
{
    while (!_lives.HasLives())
    {
        co_await _view.Clock().DelayAsync(std::chrono::seconds(1));
        if (!_view.IsShown())
            co_return;
        _lives.CheckGenerateLife();
    }
    ShowNextLife();
    co_await _view.IncrementLifesSequence(_lives.Life());
    _view.Hide();
}

Engine::Task<> OutOfLivesPopupController::BuyLives()
{
    // They may have grown back while the popup was open.
    _lives.CheckGenerateLife();
    if (_lives.HasMaxLives())
        co_return ShowLives();
    _waiting.End();
    if (_inventory.Withdraw(Consumable::Coin, Amount, "buy_lives"))
    {
        _lives.SetLife(LifeManager::MaxLives);
        _meta.LivesChanged(_lives.Life(), LifeManager::MaxLives, "buy_lives");
    }
    else
        _shopController.Start(true, true);
    ShowNextLife();
    co_await _view.IncrementLifesSequence(_lives.Life());
    _view.Hide();
}

Engine::Task<> OutOfLivesPopupController::UseFreeLives()
{
    _lives.CheckGenerateLife();
    if (_lives.HasMaxLives())
        co_return ShowLives();
    const int claimed = _extraLives.ClaimExtraLives();
    if (claimed < 1)
    {
        _view.FreeLivesTooltip();
        co_return;
    }
    _waiting.End();
    _meta.LivesChanged(_lives.Life(), claimed, "free_lives");
    _view.SetGatheredLives(_extraLives.SumExtraLives());
    ShowNextLife();
    co_await _view.IncrementLifesSequence(_lives.Life());
    _view.Hide();
}

} // namespace Vorsk::Shared
