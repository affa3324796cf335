/*
 * Runs the popup that offers lives to a player who is short of them. Start fills the view and
 * shows it; from then on the view's two click events drive the work. BuyLives trades coins for a
 * full set, and UseFreeLives claims lives that friends have sent. After a gain both play the
 * view's sequence and hide it.
 */
#include "levelstart/OutOfLivesPopupController.h"

#include "analytics/events/Meta.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "levelstart/IExtraLifeManager.h"
#include "levelstart/OutOfLivesView.h"
#include "ui/screen/Navigation.h"

#include <utility>

namespace Vorsk::Shared
{

OutOfLivesPopupController::OutOfLivesPopupController(LifeManager& lives, ICurrencyInventory& inventory,
                                                     Dorvik::Events::Meta& meta, OutOfLivesView& view,
                                                     IShopController& shopController,
                                                     std::vector<IExtraLifeManager*> extraLives)
    : _lives(lives)
    , _inventory(inventory)
    , _meta(meta)
    , _view(view)
    , _shopController(shopController)
    , _extraLives(std::move(extraLives))
    , _connections{_view.OnRefillClicked.Connect([this] { _tasks.Start(BuyLives()); }),
                   _view.OnFreeLivesClicked.Connect([this] { _tasks.Start(UseFreeLives()); })}
{
}

int OutOfLivesPopupController::SumExtraLives() const
{
    // Of several managers the last in the list counts and the others are passed over. An empty
    // list means no gathered lives.
    return _extraLives.empty() ? 0 : _extraLives.back()->SumExtraLives();
}

void OutOfLivesPopupController::ShowLives()
{
    _view.SetNumLives(_lives.Life());
    _view.EnableBuyLivesButton(!_lives.HasMaxLives());
    _view.SetLifeRegenTimer(_lives.RemainingRegenTime());
}

Engine::Task<> OutOfLivesPopupController::Start()
{
    ShowLives();
    _view.SetGatheredLives(SumExtraLives());
    _view.SetCoinAmount(Amount);
    return _view.Show();
}

Engine::Task<> OutOfLivesPopupController::BuyLives()
{
    // They may have grown back while the popup was open.
    if (_lives.HasMaxLives())
        co_return ShowLives();
    if (_inventory.Withdraw(Consumable::Coin, Amount, "buy_lives"))
    {
        // Fills up to the maximum, so the price is the same whether one life is missing or all of
        // them.
        _lives.SetLife(LifeManager::MaxLives);
        _meta.LivesChanged(_lives.Life(), LifeManager::MaxLives, "buy_lives");
    }
    else
        _shopController.Start(true, true);
    co_await _view.IncrementLifesSequence(_lives.Life());
    _view.Hide();
}

Engine::Task<> OutOfLivesPopupController::UseFreeLives()
{
    const int claimed = _extraLives.empty() ? 0 : _extraLives.back()->ClaimExtraLives();
    // Nothing was claimed, so the popup stays open with a hint, and the player can still buy.
    if (claimed < 1)
    {
        _view.FreeLivesTooltip();
        co_return;
    }
    _meta.LivesChanged(_lives.Life(), claimed, "free_lives");
    // Asked anew, because a claim is limited by the room for lives and may leave some over.
    _view.SetGatheredLives(SumExtraLives());
    co_await _view.IncrementLifesSequence(_lives.Life());
    _view.Hide();
}

} // namespace Vorsk::Shared
