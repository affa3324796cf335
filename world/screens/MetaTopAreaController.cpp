/*
 * Binds the top area to wallet, lives and yard: Start connects their events, sets the first labels
 * and begins the loop that lets lives grow. Losses and corrections of coins reach the label
 * through ConsumableChanged, while gains wait until AddCoins is called for them. The life bar is
 * written by UpdateLifeState, which holds back while the golden heart is shown.
 */
#include "world/screens/MetaTopAreaController.h"

#include "economy/ICurrencyInventory.h"
#include "economy/IPetYard.h"
#include "economy/LifeManager.h"
#include "engine/stage/Stage.h"
#include "events/CollectionManager.h"
#include "world/screens/MetaTopAreaView.h"

#include <algorithm>
#include <chrono>
#include <string>
#include <utility>

namespace Vorsk::World
{

using Shared::Consumable;

MetaTopAreaController::MetaTopAreaController(MetaTopAreaView& view, Engine::Stage& stage,
                                             Shared::LifeManager& lives,
                                             Shared::ICurrencyInventory& inventory, Shared::IPetYard& yard,
                                             const Shared::CollectionManager& collection)
    : _view(view)
    , _stage(stage)
    , _lives(lives)
    , _inventory(inventory)
    , _yard(yard)
    , _collection(collection)
{
}

void MetaTopAreaController::Start()
{
    _connections = {
        _view.Avatar->GetButtonView().AddListener([this] { OnAvatarClicked.Raise(); }),
        _lives.OnLifeChanged.Connect([this] { UpdateLifeState(); }),
        _yard.OnYardStateChanged.Connect(
            [this]
            {
                // Here the heart is only put out. Lighting it is left to ShowBeforeHandOut and to
                // callers of ToggleGoldenHeart.
                if (_isHeartGolden && !_yard.IsYardFull())
                    ToggleGoldenHeart(false, true, false);
            }),
        _inventory.CurrencyChanged.Connect([this](Consumable consumable, int amount, int oldAmount)
                                           { ConsumableChanged(consumable, amount, oldAmount); })};
    // The amount against which ConsumableChanged later tells a correction from an ordinary change.
    _ownedCoins = _inventory.Amount(Consumable::Coin);
    _tasks.Start(GrowLivesAsync());
    UpdateLifeState();
    ShowCoinsBeforeHandOut();
}

Engine::Task<> MetaTopAreaController::GrowLivesAsync()
{
    while (true)
    {
        _lives.CheckGenerateLife();
        // The next one comes when its countdown ends. Not in that very moment: the one after it would have no
        // time left either, and all would seem to be there.
        const Engine::FrameClock::Duration left = _lives.RemainingRegenTime();
        const Engine::FrameClock::Duration longest = std::chrono::seconds(1);
        // With 300 ms left it sleeps 301 ms; with twenty minutes left, or nothing to count down,
        // one second. So a countdown that changes meanwhile is noticed within about a second.
        co_await _stage.Clock.DelayAsync(
            left > left.zero() ? std::min(left + std::chrono::milliseconds(1), longest) : longest);
    }
}

void MetaTopAreaController::Show(bool animate)
{
    _tasks.Start(_view.Coins->Show(animate));
    _tasks.Start(_view.Lives->Show(animate));
    _tasks.Start(_view.Avatar->Show(animate));
    _tasks.Start(_view.Settings->Show(animate));
}

void MetaTopAreaController::Hide(bool animate)
{
    _tasks.Start(_view.Coins->Hide(animate));
    _tasks.Start(_view.Lives->Hide(animate));
    _tasks.Start(_view.Avatar->Hide(animate));
    _tasks.Start(_view.Settings->Hide(animate));
}

void MetaTopAreaController::Show(const Shared::Online::UserProfile& player)
{
    _view.Avatar->SetUserProfile(player);
}

// The heart may be about to come with the last guest.
void MetaTopAreaController::ShowBeforeHandOut()
{
    ShowCoinsBeforeHandOut();
    // If the yard isn't full, or the heart has been activated already, this passes false and so
    // puts out a heart that is still lit.
    ToggleGoldenHeart(_yard.IsYardFull() && !_collection.Yard().GoldenHeartActivated, false, false);
}

void MetaTopAreaController::ShowCoinsBeforeHandOut()
{
    // With 500 in the wallet and 80 still arriving, the label starts at 420, and AddCoins(80)
    // brings it to 500.
    UpdateCoinLabel(_inventory.Amount(Consumable::Coin) - _collection.Arriving(Consumable::Coin));
}

// A prize may be spent before it is shown.
void MetaTopAreaController::UpdateCoinLabel(int coins)
{
    // The wallet must not be below zero here, as std::clamp needs its bounds in order.
    _view.Coins->UpdateCoinLabel(std::clamp(coins, 0, _inventory.Amount(Consumable::Coin)));
}

void MetaTopAreaController::AddCoinsOf(const std::vector<Shared::ConsumableAmount>& arrived)
{
    for (const Shared::ConsumableAmount& amount : arrived)
        if (amount.Consumable == Consumable::Coin)
            AddCoins(amount.Amount);
}

int MetaTopAreaController::GetCoinLastSet() const
{
    return _view.Coins->GetLastSetAmount();
}

// A gain leaves the label alone, since its coins are still to arrive. For a loss the old label is
// set again and merely cut to the wallet: at 70 with 100 owned, spending 20 keeps 70, spending 50
// shows 50.
void MetaTopAreaController::ConsumableChanged(Consumable consumable, int amount, int oldAmount)
{
    if (consumable == Consumable::InfiniteLife)
        UpdateLifeState();
    if (consumable != Consumable::Coin)
        return;
    // Remembers the new amount for every coin event, so the next comparison is with what was last
    // reported.
    const int owned = std::exchange(_ownedCoins, amount);
    if (amount == oldAmount && amount != owned) // the server knows better
        UpdateCoinLabel(amount);
    else if (amount < oldAmount)
        UpdateCoinLabel(GetCoinLastSet());
}

void MetaTopAreaController::UpdateLifeState()
{
    // The labels are left as they are under the golden heart; ToggleGoldenHeartAsync comes back
    // here once it is gone.
    if (_isHeartGolden)
        return;
    const bool isEndless = _inventory.Amount(Consumable::InfiniteLife) > 0;
    _view.Lives->ToggleInfiniteLife(isEndless);
    _view.Lives->UpdateLifeLabel(std::to_string(_lives.Life()));
    _view.Lives->UpdateTimeLabel(
        isEndless ? std::min<Shared::ConsumableAmount::TimeSpan>(
                        _inventory.TimeLeft(Consumable::InfiniteLife), Shared::LifeManager::MaxTimeSpan)
                  : _lives.RemainingRegenTime());
}

void MetaTopAreaController::ToggleGoldenHeart(bool show, bool animate, bool fromPopup)
{
    _tasks.Start(ToggleGoldenHeartAsync(show, animate, fromPopup));
}

Engine::Task<> MetaTopAreaController::ToggleGoldenHeartAsync(bool show, bool animate, bool fromPopup)
{
    // Set before the wait, so that life changes during the animation already follow the new state.
    // After lighting the heart, the update below returns at once.
    _isHeartGolden = show;
    co_await _view.Lives->ToggleGoldenLife(show, animate, fromPopup);
    UpdateLifeState();
}

} // namespace Vorsk::World
