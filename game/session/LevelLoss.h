#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "switcher/board/GridItemType.h"

#include <array>
#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class CurrentApplicationSessionData;
struct ApplicationStart;
} // namespace Vorsk::Core

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{
class CoinCounterView;
class ICurrencyInventory;
class ILevelProgressionManager;
class IOnlineEventManager;
class IShopController;
class LevelContextConfigurator;
class LifeManager;
class OutOfLivesPopupController;
class PlayPopupController;
} // namespace Vorsk::Shared

namespace Vorsk::Switcher
{
class GameRoundStatistics;
}

namespace Vorsk::Game
{

class GamePluginManager;
class GameScreenView;
class IRaceSave;
class LevelTracking;
class LoadedLevelContainer;
class LooneyTunesCircleManager;
class OutOfMovesController;
class SwitcherGameController;
class WayHome;
struct SessionState;

// Leads from the last move to more of them, to another try or home.
class LevelLoss
{
public:
    LevelLoss(SessionState& session, SwitcherGameController& board, GameScreenView& hud,
              OutOfMovesController& outOfMoves, LooneyTunesCircleManager& iris, GamePluginManager& plugins,
              LevelTracking& tracking, Switcher::GameRoundStatistics& round,
              const LoadedLevelContainer& loadedLevel, Shared::ILevelProgressionManager& progression,
              Shared::ICurrencyInventory& inventory, const Shared::LifeManager& lives,
              Shared::IShopController& shop, Shared::LevelContextConfigurator& contextConfigurator,
              Shared::PlayPopupController& playPopup, Shared::OutOfLivesPopupController& outOfLives,
              Shared::CoinCounterView& coinCounter, const Shared::IOnlineEventManager& events,
              std::vector<IRaceSave*> raceSaves, Dorvik::Events::Meta& meta,
              Core::CurrentApplicationSessionData& sessionData, Audio::IAudioService& audio, WayHome& wayHome,
              const Core::ApplicationStart& start);

    // Of the level on the board, in place of any before. A replay ends without an offer.
    void FollowLevel();
    // Records the loss.
    Engine::Task<> QuitToWorld(bool fromButton);

private:
    Engine::Task<> OfferMovesAsync();
    Engine::Task<bool> ContinueAsync(int cost, int moves, std::vector<Switcher::GridItemType> spawn);
    Engine::Task<> DeclineAsync();
    Engine::Task<> EndWithoutMovesAsync();
    Engine::Task<> WaitForGoalsAsync();
    // True when the player tries the level again: the popup opens it by itself.
    Engine::Task<bool> RetryAsync();
    Engine::Task<> QuitAsync();
    Engine::Task<> OfferLivesAsync();
    bool IsPetLevel() const;
    bool IsLureLevel() const;

    SessionState& _session;
    SwitcherGameController& _board;
    GameScreenView& _hud;
    OutOfMovesController& _outOfMoves;
    LooneyTunesCircleManager& _iris;
    GamePluginManager& _plugins;
    LevelTracking& _tracking;
    Switcher::GameRoundStatistics& _round;
    const LoadedLevelContainer& _loadedLevel;
    Shared::ILevelProgressionManager& _progression;
    Shared::ICurrencyInventory& _inventory;
    const Shared::LifeManager& _lives;
    Shared::IShopController& _shop;
    Shared::LevelContextConfigurator& _contextConfigurator;
    Shared::PlayPopupController& _playPopup;
    Shared::OutOfLivesPopupController& _outOfLives;
    Shared::CoinCounterView& _coinCounter;
    const Shared::IOnlineEventManager& _events;
    std::vector<IRaceSave*> _raceSaves;
    Dorvik::Events::Meta& _meta;
    Core::CurrentApplicationSessionData& _sessionData;
    Audio::IAudioService& _audio;
    WayHome& _wayHome;
    const Core::ApplicationStart& _start;

    std::array<Engine::Connection, 4> _choices;
    std::array<Engine::Connection, 2> _level;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
