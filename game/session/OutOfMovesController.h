#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "online/EventId.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/LevelData.h"

#include <array>
#include <string>
#include <vector>

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{
class CoinCounterView;
class IFeatureUnlockManager;
class ILevelProgressionManager;
class IOnlineEventManager;
class IUserProfileManager;
class LifeManager;
class LocalizationUtil;
class OvrinIAPManager;
class OvrinProductCatalogue;
class OvrinProductViewFactory;
class ShopController;
class TimedOfferManger;
class WorldEventManager;
struct UISpriteLookup;
struct WorldToGameContext;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class OutOfMovesView;
class SwitcherGameController;

// Offers more moves after the last one. Who declines is told once what that costs him. The session takes the
// coins and gives the moves.
class OutOfMovesController
{
public:
    struct Parties
    {
        OutOfMovesView& View;
        const SwitcherGameController& Board;
        const Shared::WorldToGameContext& Context;
        const Shared::ILevelProgressionManager& Progression;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::LifeManager& Lives;
        const Shared::IUserProfileManager& Profiles;
        Shared::TimedOfferManger& TimedOffers;
        const Shared::OvrinProductCatalogue& Catalogue;
        const Shared::OvrinProductViewFactory& ProductCards;
        Shared::ShopController& Shop;
        Shared::OvrinIAPManager& Purchases;
        const Shared::IOnlineEventManager& OnlineEvents;
        const Shared::WorldEventManager& Events;
        const Shared::UISpriteLookup& Sprites;
        const Shared::LocalizationUtil& Texts;
        Shared::CoinCounterView& CoinCounter;
        Core::VorskHaptics& Haptics;
        Dorvik::Events::Meta& Meta;
    };

    explicit OutOfMovesController(const Parties& parties);

    // Coins, moves, and the power-ups that come along. Answers whether the player goes on.
    Engine::Query<Engine::Task<bool>(int, int, std::vector<Switcher::GridItemType>)> ContinuePressed;
    // The player gives the level up.
    Engine::Event<> QuitClicked;

    void SetupDifficultySettings(Switcher::LevelDifficulty difficulty, bool configZandorMode,
                                 bool endOfContent);
    void ShowContinueSwipe();
    void HideContinueSwipe();
    bool CanShowLifeLost() const; // none is lost while they are endless

private:
    enum class ContinueState
    {
        AddMoves = 0,
        StreakLose = 1,
        RaceLose = 2,
        EventLossOnly = 3,
        LifeLossOnly = 4,
        GiveUp = 5
    };

    bool ShowsGoalsLeft() const;
    void SetupEgpProduct();
    Engine::Task<> BuyAsync();
    Engine::Task<> BuyBundleAsync();
    bool TryUseBundle();
    Engine::Task<> ContinueAsync(int cost);
    void Close();
    ContinueState FindLoss() const;
    // The first event that runs and that something was collected for, or None.
    Shared::Online::EventId FindCollection() const;
    int CountCollected(Shared::Online::EventId eventId) const;
    std::string LossText(ContinueState state, Shared::Online::EventId collection) const;
    std::string EventText(Shared::Online::EventId collection) const;
    void Track(const char* interaction);

    const Parties _with;

    ContinueState _continueState = ContinueState::AddMoves;
    bool _isOpen = false; // takes touches
    bool _isBuyingBundle = false;
    int _movesToAdd = 0;
    int _egpsBought = 0; // in this scene
    std::array<Engine::Connection, 3> _clicks;
    Engine::Connection _delivered;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
