#pragma once

#include "economy/Consumables.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"

#include <array>
#include <chrono>

namespace Engine
{
class Stage;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{
class AboveDimmer;
class BuyBoosterPopupView;
class CoinCounterView;
class ICurrencyInventory;
class IFeatureUnlockManager;
class ShopScreenPopupView;
class TutorialFunnelManager;
} // namespace Vorsk::Shared

namespace Vorsk::Switcher
{
class GameRoundStatistics;
}

namespace Vorsk::Game
{

class GameScreenDimmer;
class GameScreenView;
class SwitcherGameController;
struct SessionState;

// The boosters below the board: which ones the player may use, and what he pays. A button arms its booster;
// it is paid for when it hits.
class BoosterButtons
{
public:
    struct Parties
    {
        const SessionState& Session;
        Engine::Stage& Stage;
        SwitcherGameController& Board;
        GameScreenView& Hud;
        GameScreenDimmer& ScreenDimmer;
        Shared::AboveDimmer& AboveDimmer;
        Shared::CoinCounterView& CoinCounter;
        Shared::BuyBoosterPopupView& BuyBoosterPopup;
        Shared::ShopScreenPopupView& Shop;
        Shared::ICurrencyInventory& Inventory;
        const Shared::IFeatureUnlockManager& Features;
        Shared::TutorialFunnelManager& Funnel;
        Switcher::GameRoundStatistics& Round;
        Audio::IAudioService& Audio;
    };

    explicit BoosterButtons(const Parties& parties);

    // Shows what the player owns.
    void SetupButtons();
    // Of the level on the board, in place of any before.
    void FollowLevel();
    // Puts an armed booster back, and sells no more: the level is won.
    void Close();

private:
    struct Press
    {
        Shared::Consumable Booster = {};
        std::chrono::nanoseconds Moment{};
    };

    void ShowAmount(Shared::Consumable booster);
    void OnBoosterClicked(Shared::Consumable booster);
    Engine::Task<> ClickAsync(Shared::Consumable booster);
    bool MayUse() const;
    void Arm(Shared::Consumable booster);
    Engine::Task<> BuyAsync(Shared::Consumable booster);
    void ShuffleClicked();
    void OnUsed(Switcher::GridCoordinate cell, Switcher::InGameBoosterTypes type);
    void Pay(Shared::Consumable booster);
    void DisableInGameBoosterView();
    bool IsInTutorial() const;

    const Parties _with;

    bool _isChoosing = false; // a target, or whether to shuffle
    Press _switched;          // that has armed one, or put it away
    bool _nextBoosterFree = false;
    Engine::Connection _clicked;
    Engine::Connection _changed;
    Engine::Connection _bought;
    std::array<Engine::Connection, 4> _level;
    Engine::TaskScope _tasks;
    Engine::TaskScope _press; // the last one, which may have to wait
};

} // namespace Vorsk::Game
