#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "game/SwitcherAudio.h"
#include "game/petviews/ZandorViewBridge.h"
#include "game/views/BoardTouches.h"
#include "game/views/MatchEffects.h"
#include "switcher/simulation/FixedTimeTick.h"

#include <memory>
#include <optional>
#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Switcher
{
class GridItem;
class IGoalsHandler;
class Level;
class SwitcherSimulation;
struct LevelData;
struct UserInput;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

class GridItemView;
class GridItemViewFactory;
class PetBoardView;
class SwitcherGridView;
struct SharedViewContainer;
struct SwitcherGameSettings;

// Hosts the board of a level: ticks its simulation, hands it what the player does, tells the board view what
// comes and goes, and moves the views between two ticks.
class SwitcherGameController final : public Switcher::IFixedTickable
{
public:
    SwitcherGameController(Engine::Stage& stage, GridItemViewFactory& itemViewFactory,
                           const SharedViewContainer& container, PetBoardView& petBoard);
    ~SwitcherGameController() override;

    // Builds the level and its views, in place of any level before. Nothing moves yet.
    Engine::Task<> StartAsync(Switcher::LevelData levelData);
    // Lets it run.
    void MakeSwitcherActive();
    bool IsActive() const { return _isActive; }
    // The pieces on the board dress up for the party of the level, one after the other.
    Engine::Task<> TriggerPiecesTransformationAsync();
    // The level is over: what falls comes to rest, but nothing matches any more, and no touch is taken.
    void SwapStateTooFullStop();

    Switcher::SwitcherSimulation& Simulation() const;
    Switcher::IGoalsHandler& GoalsHandler() const;
    Switcher::UserInput& Input() const; // of the next tick

    void Tick(Switcher::FixedTime time) override;
    void UpdateInterpolated(float alpha) override;

private:
    std::unique_ptr<Switcher::Level> MakeLevel(Switcher::LevelData data) const;

    template <class... Args, class Handler>
    void Listen(const Engine::Event<Args...>& event, Handler handler);
    void AddSimulationEventListeners();

    void Update();
    void PlaceItem(Switcher::GridItem& item, float alpha);
    void UpdateHints();
    GridItemView* FindView(const Switcher::GridItem* item) const;
    GridItemView* FindView(Switcher::GridCoordinate coordinate) const;

    void OnCellClicked(Switcher::GridCoordinate coordinate);
    void OnCellDragged(CellInteractionEvent drag);

    Engine::Stage& _stage;
    GridItemViewFactory& _itemViewFactory;
    const SharedViewContainer& _container;
    SwitcherGridView& _view;
    PetBoardView& _petBoard;
    const SwitcherGameSettings& _settings;
    MatchEffects _matchEffects;

    std::unique_ptr<Switcher::Level> _level;
    std::optional<SwitcherAudio> _sounds;
    std::optional<ZandorViewBridge> _petBridge; // none without a pet board
    bool _isActive = false;
    Engine::ManualClock _frameTime; // the stage's, so that whoever steps the stage steps the board
    Switcher::FixedTimeTick _fixedTimeTick;
    std::vector<Engine::Connection> _levelConnections;
    std::vector<Engine::Connection> _connections;
};

} // namespace Vorsk::Game
