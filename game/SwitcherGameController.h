#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Event.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Task.h"
#include "game/ReplaySystem.h"
#include "game/SwitcherAudio.h"
#include "game/petviews/ZandorViewBridge.h"
#include "game/views/BoardTouches.h"
#include "game/views/SwitcherViewBridge.h"
#include "switcher/simulation/FixedTimeTick.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Switcher
{
class IGoalsHandler;
class Level;
class SwitcherSimulation;
struct LevelData;
struct UserInput;
struct UserInputData;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

class BoosterStreakAnim;
class CoinSwitcherSpawnHandle;
class GridItemView;
class GridItemViewFactory;
class PetBoardView;
struct ISwitcherCheatHandle;
class LoadedLevelContainer;
class SwitcherGridView;
struct SharedViewContainer;
struct SwitcherGameSettings;

enum class SwitcherGameControllerState
{
    Normal = 0,
    Replay = 1,            // what was recorded is done, not what the player does
    FullControllerStop = 3 // what falls comes to rest, but nothing matches any more
};

// Hosts the board of a level: ticks its simulation, hands it what the player does, tells the board view what
// comes and goes, and moves the views between two ticks. All that changes the course of a level goes through
// here and is recorded, and the level's own time passes only with its ticks; so a replay ends the same way.
class SwitcherGameController final : public Switcher::IFixedTickable
{
public:
    SwitcherGameController(Engine::Stage& stage, GridItemViewFactory& itemViewFactory,
                           const SharedViewContainer& container, PetBoardView& petBoard,
                           CoinSwitcherSpawnHandle& coinSpawner, BoosterStreakAnim& streakAnim,
                           LoadedLevelContainer& loadedLevel, ISwitcherCheatHandle& cheats);
    ~SwitcherGameController() override;

    // Builds the level and its views, in place of any level before. Nothing moves yet. A replay shows the
    // player, or whose pet the level is about.
    Engine::Task<> StartAsync(Switcher::LevelData levelData,
                              std::optional<Shared::Online::UserProfile> player = {});
    // The pieces on the board dress up for the party of the level, one after the other.
    Engine::Task<> TriggerPiecesTransformationAsync();
    // Takes two moves from a stage of the show. Stages have the moves of their levels, though.
    // Nothing in the game uses this.
    void SetupEndOfContentMoves(Switcher::LevelData& levelData) const;
    // Lets it run.
    void MakeSwitcherActive();
    void ToggleActive() { _isActive = !_isActive; }
    bool IsActive() const { return _isActive; }
    // Places what the player brings, right after that. Ends when he may play.
    Engine::Task<> TriggerBoosterSequencesAsync(std::vector<Switcher::GridItemType> preGame,
                                                std::vector<Switcher::GridItemType> winStreak);
    // The level is over.
    void SwapStateTooFullStop();
    // Nothing moves any more.
    void Stop() { _isActive = false; }

    // --- In the middle of a level

    // The board rests, and no booster is on its way.
    bool IsSwitcherBoosterAllowed() const;
    // Shuffles the board. It needs no target, so it begins at once.
    void UseShuffleBooster();
    // He has bought more moves, and power-ups that appear on the board.
    Engine::Task<> ContinueAsync(int moves, std::vector<Switcher::GridItemType> items);
    // Goes off on a cell, whatever is there.
    Engine::Task<> TriggerPowerup(Switcher::GridCoordinate coordinate, Switcher::GridItemType itemType);

    // --- Replays

    // The random numbers that the level was played from.
    int Seed() const { return _replay.Seed(); }
    ReplayLevelData GetReplayLevelData() const;
    // Builds a recorded level. It plays by itself once it is made active.
    Engine::Task<> InitializeFromReplayData(const ReplayLevelData& data);
    // The player goes on from here.
    void StopReplay();
    SwitcherGameControllerState State() const { return _state; }

    const SwitcherGameSettings& Settings() const { return _settings; }
    bool HasCheated() const;
    // For bots, who play as fast as the device can.
    void SetMaxTicksPerFrame(int count) { _fixedTimeTick.MaxUpdatesPerFrame = count; }
    Switcher::SwitcherSimulation& Simulation() const;
    Switcher::IGoalsHandler& GoalsHandler() const;
    Switcher::UserInput& Input() const; // of the next tick

    void Tick(Switcher::FixedTime time) override;
    void UpdateInterpolated(float alpha) override;

private:
    Engine::Task<> BuildAsync(Switcher::LevelData levelData, ReplayData replay);
    std::unique_ptr<Switcher::Level> MakeLevel(Switcher::LevelData data);

    void ListenToLevel();

    Engine::Task<> GatherStreakBoostersAsync(int count);

    void RecordInputs();
    void AddReplayAction(ReplayFrame action);
    void PlayFrameOfReplay();
    void HandleReplayAction(const ReplayFrame& frame);

    void Update();
    GridItemView* FindView(Switcher::GridCoordinate coordinate) const;

    void OnCellClicked(Switcher::GridCoordinate coordinate);
    void OnCellDragged(CellInteractionEvent drag);
    // The level hears it at its next tick.
    void TakeInput(const Switcher::UserInputData& input);
    // In a lesson many a finger slips, presses the hand, which covers what lies beside, or drags it along.
    Switcher::UserInputData FindMeant(const Switcher::UserInputData& input) const;
    // What the player wants to move or to set off. If it doesn't follow, it shakes.
    std::vector<const Switcher::GridItem*> FindTouched() const;
    void Refuse(const std::vector<const Switcher::GridItem*>& touched) const;

    Engine::Stage& _stage;
    GridItemViewFactory& _itemViewFactory;
    const SharedViewContainer& _container;
    SwitcherGridView& _view;
    PetBoardView& _petBoard;
    const SwitcherGameSettings& _settings;
    CoinSwitcherSpawnHandle& _coinSpawner;
    BoosterStreakAnim& _streakAnim;
    LoadedLevelContainer& _loadedLevel;
    ISwitcherCheatHandle& _cheats;

    Engine::FrameClock _levelTime;
    std::unique_ptr<Switcher::Level> _level;
    std::optional<SwitcherAudio> _sounds;
    std::optional<SwitcherViewBridge> _boardBridge;
    std::optional<ZandorViewBridge> _petBridge; // none without a pet board
    SwitcherGameControllerState _state = SwitcherGameControllerState::Normal;
    ReplaySystem _replay;
    std::vector<Switcher::GridItemType> _preGameBoosters;
    std::vector<Switcher::GridItemType> _winStreakBoosters;
    bool _isActive = false;
    Engine::ManualClock _frameTime; // the stage's, so that whoever steps the stage steps the board
    Switcher::FixedTimeTick _fixedTimeTick;
    std::array<Engine::Connection, 3> _levelConnections;
    std::vector<Engine::Connection> _connections;
};

} // namespace Vorsk::Game
