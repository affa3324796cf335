/*
 * Runs a level tick by tick for a test and keeps a log of what happened. The constructor builds
 * the level, then ties handlers to events of the simulation; while Tick or Settle runs, they
 * append the current tick and a short text to Notes. Tests search that log with TickOf and
 * CountOf, or look at the board itself through Picture and Get.
 */
#pragma once

#include "engine/base/FrameClock.h"
#include "switcher/BoardPicture.h"
#include "switcher/simulation/SwitcherLevel.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace Vorsk::Switcher::Testing
{

// 20 ticks a second, where durations in ticks are easy to follow.
inline const SwitcherSimulationValues slowValues = []
{
    SwitcherSimulationValues values;
    // The two speeds below follow this rate: 20 a second at 20 ticks a second is one cell a tick.
    values.simulationHz = 20;
    values.lineblastVelocityVerticalBooster = 20;
    values.lineblastVelocityHorizontalBooster = 20;
    return values;
}();

// A level played by a test, which notes what the simulation tells.
struct TestLevel
{
    explicit TestLevel(std::string_view picture)
        : TestLevel(LevelFromPicture(picture))
    {
    }

    explicit TestLevel(LevelData data, const SwitcherSimulationValues& values = slowValues,
                       LevelOptions options = {})
        : Level(std::move(data), values, Clock, options)
    {
        SwitcherSimulation& simulation = Level.Simulation;
        Note(simulation.MatchProcessed,
             [](const Match& match) { return "match " + match.Coordinates[0].ToString(); });
        Note(simulation.ItemRemoved, [](const GridItem& item, bool) { return "removed " + NameOf(item); });
        Note(simulation.ItemCreated, [](GridCoordinate at, const GridItem& item)
             { return "created " + NameOf(item) + " " + at.ToString(); });
        Note(simulation.ItemLanded,
             [](const GridItem& item, Engine::Vec2f) { return "landed " + NameOf(item); });
        Note(simulation.InvalidSwapWasMade, [] { return std::string("invalid swap"); });
        Note(simulation.MoveCountChanged, [](int moves, bool) { return "moves " + std::to_string(moves); });
        Note(simulation.LevelCompletedPost, [] { return std::string("won"); });
        Note(simulation.LevelFailed, [] { return std::string("lost"); });
    }

    static std::string NameOf(const GridItem& item)
    {
        // A red piece is noted as Red and a bomb as Bomb, so "removed Red" can mean any red piece.
        return std::string(item.IsPiece() ? Engine::EnumName(item.Color) : Engine::EnumName(item.Type));
    }

    // The first tick takes up what the player has done.
    void Tick(int count = 1)
    {
        // Tick(3) is this one and two more; a count below 1 still runs this one.
        Level.Tick();
        Level.TickForTicks(count - 1);
    }
    void Settle() { Level.TickUntilIdle(); }

    std::string Picture() const { return Draw(Level.Grid); }

    template <class T>
    T& Get(GridCoordinate at) const
    {
        // There must be an item at this place, and an item of another type throws std::bad_cast.
        return dynamic_cast<T&>(*Level.Grid.GetItem(at));
    }

    // The tick in which something was noted for the first time, or -1.
    int TickOf(std::string_view what) const
    {
        const auto found = std::ranges::find(Notes, what, &Noted::What);
        return found == Notes.end() ? -1 : found->Tick;
    }
    int CountOf(std::string_view what) const
    {
        return static_cast<int>(std::ranges::count(Notes, what, &Noted::What));
    }

    // Also notes this.
    template <class... Args, class Describe>
    void Note(const Engine::Event<Args...>& event, Describe describe)
    {
        _connections.push_back(event.Connect(
            [this, describe](Args... args) {
                // The text is made at once, so later changes to the item do not reach the note.
                // The handler holds this, so a TestLevel must stay at its address.
                Notes.push_back({Level.Simulation.GetTick(), describe(args...)});
            }));
    }

    struct Noted
    {
        int Tick;
        std::string What;
        bool operator==(const Noted&) const = default;
    };

    // Has to stand before Level, whose constructor is given it: members are built in the order
    // they are declared.
    Engine::FrameClock Clock;
    SwitcherLevel Level;
    std::vector<Noted> Notes;

private:
    // Last, so the connections are dropped before Notes and Level are destroyed.
    std::vector<Engine::Connection> _connections;
};

} // namespace Vorsk::Switcher::Testing
