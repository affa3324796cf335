#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"

#include <vector>

namespace Vorsk::Switcher
{

class GridIdleStateHandler;
class GridItem;
class IInteractionContext;
class InputHandler;
class ShuffleHandler;
class SwitcherStatCollector;
class TutorialHandler;
struct CellGridData;

// Places the power-ups that a player brings into a level: those chosen before it one after the other, those
// of a win streak together. What cannot be placed yet is tried again each time that the board settles.
class PreGameSpawnerHandler
{
public:
    // The level file's board tells which pieces a designer has placed. Boosters leave these alone as long as
    // there are others.
    PreGameSpawnerHandler(IInteractionContext& context, const CellGridData* levelGrid,
                          int stoppingBoosterSpawn, const ShuffleHandler& shuffle, InputHandler& input,
                          GridIdleStateHandler& idleState, TutorialHandler& tutorial,
                          SwitcherStatCollector& statistics);

    // Listens to the board until it settles with nothing left to place.
    void SetupGridIdleHandler();

    Engine::Task<> PreGameBoosterSpawn(std::vector<GridItemType> boosters);
    Engine::Task<> StreakBonusBoosterSpawn(std::vector<GridItemType> boosters);

    bool HasBoostersToSpawn() const { return !_preGameBoosters.empty() || !_streakBoosters.empty(); }
    bool IsSpawning() const { return _isSpawning; }

    int StoppingBoosterSpawn;    // no boosters for so many moves
    bool StreakEventSet = false; // the win-streak animation has come to where the boosters appear

    Engine::Event<int> StartStreakBoosterSpawn;
    Engine::Event<> StreakBoostersSpawned;

private:
    struct AllowedCells
    {
        std::vector<GridCoordinate> Preferred;
        std::vector<GridCoordinate> Fallback;

        bool IsEmpty() const { return Preferred.empty() && Fallback.empty(); }
    };

    Engine::Task<> GridEnterIdleState();
    std::vector<GridCoordinate> FindDesignedPieces() const;
    bool HasRoomFor(std::size_t boosters) const;
    AllowedCells FetchAllowedPieces() const;
    bool HoldPieces(const AllowedCells& cells) const;
    Engine::Task<> WaitForRestAsync();
    GridCoordinate DefaultCoordPicker(AllowedCells& cells);
    Engine::Task<> SpawnStreakBooster(GridCoordinate coordinate, GridItemType type, int index);
    GridItem& CreateBooster(GridCoordinate coordinate, GridItemType type);

    IInteractionContext& _context;
    const CellGridData* _levelGrid;
    const ShuffleHandler& _shuffle;
    InputHandler& _input;
    GridIdleStateHandler& _idleState;
    TutorialHandler& _tutorial;
    SwitcherStatCollector& _statistics;
    std::vector<GridItemType> _preGameBoosters;
    std::vector<GridItemType> _streakBoosters;
    bool _isSpawning = false; // since the board settled
    bool _isPlacing = false;  // boosters are on their way
    Engine::Connection _gridIdle;
};

} // namespace Vorsk::Switcher
