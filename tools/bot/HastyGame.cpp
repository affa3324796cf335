#include "tools/bot/HastyGame.h"

#include "engine/base/Record.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/ColumnQueries.h"
#include "switcher/board/MultiGridItem.h"
#include "switcher/board/PossibleMoves.h"
#include "tools/bot/BoardRecorder.h"
#include "tools/bot/BotLevel.h"
#include "tools/bot/BotStats.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

namespace Vorsk::Bot
{

using namespace Switcher;

namespace
{

constexpr int longestGame = 40'000; // ticks
constexpr int longestPause = 25;
constexpr int ticksAfterLoss = 400;
constexpr int ticksToSettle = 3'000;
constexpr std::array powerUps{GridItemType::Colorbomb, GridItemType::Bomb, GridItemType::Missile,
                              GridItemType::LineblastHorizontal, GridItemType::LineblastVertical};

// Boxes of all colours count for one goal, and of a block the item that heads it.
GridItemTypeColor GetGoalOf(const GridItem& item)
{
    const bool isColored = item.Type == GridItemType::Box && item.Color != GridColor::None;
    return {item.Type, isColored ? GridColor::AllColors : item.Color};
}
bool IsPartOfBlock(const GridItem& item)
{
    const auto* part = dynamic_cast<const MultiGridItem*>(&item);
    return part && part->Parent && part->Parent != part;
}

// Notices when something leaves the board without being removed, or appears on it without a view.
class Inventory
{
public:
    explicit Inventory(SwitcherSimulation& simulation)
        : _grid(simulation.Grid())
        , _lastSeen(std::size_t{1} << 16, -1)
        , _hasView(std::size_t{1} << 16)
        , _connections{simulation.ItemCreated.Connect([this](GridCoordinate, const GridItem& item)
                                                      { _hasView[item.ItemIndex] = true; }),
                       simulation.ItemGenerated.Connect([this](GridCoordinate, const GridItem& item)
                                                        { _hasView[item.ItemIndex] = true; }),
                       simulation.CommittedShuffle.Connect(
                           [this] {
                               std::erase_if(_items, [](const GridItem* item)
                                             { return item->IsPiece() || item->IsPowerUp(); });
                           })}
    {
    }

    void Check(bool isChangingViews)
    {
        ++_check;
        const std::vector<const GridItem*> before = std::exchange(_items, {});
        for (int y = 0; y < _grid.FullHeight(); ++y)
            for (int x = 0; x < _grid.Width(); ++x)
            {
                const GridCell& cell = *_grid.GetFullGrid(x, y);
                for (const GridItem* item : {cell.Base, cell.Item, cell.Overlay})
                    if (item)
                    {
                        _lastSeen[item->ItemIndex] = _check;
                        _items.push_back(item);
                    }
                if (_check == 1 && cell.Item)
                    _hasView[cell.Item->ItemIndex] = true;
                if (cell.Item && !isChangingViews && !_hasView[cell.Item->ItemIndex])
                    throw BrokenGameError(NameOf(*cell.Item) + " cannot be seen");
            }
        for (const GridItem* item : before)
        {
            if (_lastSeen[item->ItemIndex] == _check)
                continue;
            if (!item->IsStateSet(GridItemState::MarkedForRemoval))
                throw BrokenGameError(NameOf(*item) + " has disappeared");
            _removed[GetGoalOf(*item)] += !IsPartOfBlock(*item);
        }
    }

    // Each obstacle that has left counts once. Notes are counted while their box stays, and a bush also
    // brings the grass that was there already.
    void CheckGoals(const std::vector<Goal>& goals)
    {
        for (const Goal& goal : goals)
        {
            if (goal.Type == GridItemType::Piece || goal.Type == GridItemType::MusicBox ||
                goal.Type == GridItemType::Sand)
                continue;
            const int removed = _removed[{goal.Type, goal.Color}];
            const int counted = goal.TargetAmount - goal.Amount;
            if (counted != std::min(removed, goal.TargetAmount))
                throw BrokenGameError(std::to_string(removed) + " times " +
                                      std::string(Engine::EnumName(goal.Type)) + " counted " +
                                      std::to_string(counted));
        }
    }

private:
    static std::string NameOf(const GridItem& item)
    {
        return std::string(Engine::EnumName(item.Type)) + " at " + ToGridCoord(item.Position).ToString();
    }

    const CellGrid& _grid;
    std::vector<const GridItem*> _items; // on the board
    std::vector<int> _lastSeen;          // by the item's index
    std::vector<bool> _hasView;
    std::unordered_map<GridItemTypeColor, int> _removed;
    int _check = 0;
    std::array<Engine::Connection, 3> _connections;
};

// An item that could fall, but hangs over an empty place.
std::string FindHole(const CellGrid& grid)
{
    for (int y = 0; y < grid.FullHeight(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const GridCell& cell = *grid.GetFullGrid(x, y);
            if (cell.Item && !cell.Item->IsStatic() && !cell.ItemIsStaticByOverlay() &&
                HasEmptyCellOrFallingItemsBelow(grid, {x, y}))
                return "Nothing falls from " + GridCoordinate(x, y).ToString();
        }
    return "";
}

template <class Level>
class HastyGame
{
public:
    HastyGame(Level& level, int seed, BotStats& stats)
        : _level(level)
        , _simulation(level.Simulation)
        , _player(seed)
        , _stats(stats)
        , _inventory(level.Simulation)
        , _connections{_simulation.LevelFailed.Connect([this] { _isLost = true; }),
                       _simulation.LevelCompletedPost.Connect([this] { _isWon = true; }),
                       _simulation.NoMorePossibleMoves.Connect([this] { _isStuck = true; })}
    {
        _simulation.PostViewInit();
        _simulation.Shuffle().ShuffleEnabled = true;
    }

    // Tells how the board came to be as it is, should the game break.
    void PlayRecorded()
    {
        try
        {
            _recorder.emplace(_level.Grid);
            Play();
        }
        catch (const std::exception& error)
        {
            throw BrokenGameError(error.what() + _recorder->Tell());
        }
    }

    void Play()
    {
        if (Chance(3))
            _simulation.Start(_simulation.PreGameBoosters().PreGameBoosterSpawn(
                {GridItemType::Bomb, GridItemType::Missile, GridItemType::Colorbomb}));
        int pause = 0;
        while (!_isLost && !_isWon && !_isStuck)
        {
            if (_level.TickCount() > longestGame)
                throw BrokenGameError("The game never ends");
            if (--pause < 0 && !_level.Goals.IsLevelCompleted())
            {
                Act();
                pause = Pick(longestPause);
            }
            PlayFrame();
        }
        Count();
        _inventory.CheckGoals(_level.Goals.GetCurrentGoalItems());
        if (_isWon)
            return;
        for (int tick = 0; tick < ticksAfterLoss; ++tick)
            PlayFrame();
        if (_isLost && _level.Goals.IsLevelCompleted())
            throw BrokenGameError("The level was lost and then won");
        Settle();
    }

private:
    static constexpr bool HasPetBoard = std::is_same_v<Level, ZandorLevel>;

    int Pick(int count) { return Core::PickIndex(_player, count); }
    bool Chance(int oneIn) { return Pick(oneIn) == 0; }
    GridCoordinate PickCell() { return GetRandomCoordinate(_level.Grid, _player, {}); }

    void Act()
    {
        InGameBoosterHandle& boosters = _simulation.Boosters();
        if (boosters.WaitingForInGameBoosterInput())
            return _level.Input.Tap(PickCell());
        if (Chance(25))
            return boosters.TriggerInGameBoosterSequence(
                std::array{InGameBoosterTypes::Whack, InGameBoosterTypes::Horizontal,
                           InGameBoosterTypes::Vertical, InGameBoosterTypes::Shuffle}[Pick(4)]);
        if (Chance(25) && IsAtRest(_level.Grid))
            return SwapPowerUps();
        if (Chance(10))
        {
            const GridCoordinate cell = PickCell();
            return _level.Input.Swipe(cell, Chance(2) ? cell.Up() : cell.Right());
        }
        const auto taps = FindPossibleTaps(_level.Grid);
        if (!taps.empty() && Chance(2))
            return _level.Input.Tap(taps[Pick(static_cast<int>(taps.size()))].first);
        const auto swaps = FindPossibleSwaps(_level.Grid);
        if (!swaps.empty())
        {
            const MatchFound& swap = swaps[Pick(static_cast<int>(swaps.size()))];
            _level.Input.Swipe(swap.first, swap.second);
        }
    }

    // Any two, anywhere: few games make a pair by themselves.
    void SwapPowerUps()
    {
        const GridCoordinate from = PickCell();
        const GridCoordinate to = Chance(2) ? from.Up() : from.Right();
        for (const GridCoordinate cell : {from, to})
            if (const GridCell* place = _level.Grid.Get(cell); !place || !IsValidPiece(*place))
                return;
        for (const GridCoordinate cell : {from, to})
            _simulation.ReplaceItem(cell, powerUps[Pick(std::size(powerUps))], GridItemConfig::Default,
                                    GridItemState::None);
        _level.Input.Swipe(from, to);
    }

    void PlayFrame()
    {
        _level.PlayFrame();
        if (_recorder)
            _recorder->NoteTick();
        _inventory.Check(_simulation.Shuffle().IsChangingViews());
    }

    void Count()
    {
        _stats.WinStats += _isWon;
        _stats.LoseStats += _isLost;
        _stats.SkipStats += !_isWon && !_isLost;
        if (_isWon)
            _stats.MovesLeftOnWin += _level.Moves.Amount();
    }

    void Settle()
    {
        for (int tick = 0; !HasSettled(); ++tick)
        {
            if (tick > ticksToSettle)
                throw BrokenGameError("The board never settles");
            PlayFrame();
        }
        std::string fault = FindFaultOfSettledBoard(_level.Grid);
        if (fault.empty())
            fault = FindHole(_level.Grid);
        if (!fault.empty())
            throw BrokenGameError(fault);
    }

    bool HasSettled()
    {
        if (!_simulation.IdleState().IsGridIdle() || _simulation.Shuffle().IsShuffling())
            return false;
        if constexpr (HasPetBoard)
            return _level.PetBoard.IsIdleIgnorePending();
        return true;
    }

    Level& _level;
    SwitcherSimulation& _simulation;
    Core::MersenneTwisterRandom _player; // not the level's: what the player does is no part of it
    BotStats& _stats;
    Inventory _inventory;
    std::optional<BoardRecorder> _recorder;
    bool _isLost = false;
    bool _isWon = false;
    bool _isStuck = false;
    std::array<Engine::Connection, 3> _connections;
};

} // namespace

int PlayHastyGame(int seed, const LevelData& level, BotStats& stats, const LevelTuning& tuning)
{
    try
    {
        return PlayLevel(seed, level, tuning, [&](auto& started) { HastyGame(started, seed, stats).Play(); });
    }
    catch (const BrokenGameError&)
    {
        // The same game again.
        BotStats counted;
        PlayLevel(seed, level, tuning,
                  [&](auto& started) { HastyGame(started, seed, counted).PlayRecorded(); });
        throw;
    }
}

} // namespace Vorsk::Bot
