#pragma once

#include "core/Random.h"
#include "engine/base/FrameClock.h"
#include "switcher/TestLevel.h"
#include "switcher/petboard/PetItemFactory.h"
#include "switcher/petboard/PetPicture.h"
#include "switcher/petboard/ZandorSimulation.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <chrono>
#include <string>
#include <string_view>
#include <vector>

namespace Vorsk::Switcher::Testing
{

// At 20 ticks a second the projectiles of the game would skip rows.
inline const ZandorSimulationValues slowPetValues{.projectileVelocity = 10};

// A pet board played by a test, without a match-3 board: the test says which pieces leave. It notes what the
// board tells, with the tick.
struct TestPetBoard
{
    explicit TestPetBoard(std::string_view picture, ZandorModeType mode = ZandorModeType::Save,
                          Switcher::MetaSettings settings = {},
                          const SwitcherSimulationValues& values = slowValues,
                          const ZandorSimulationValues& petValues = slowPetValues)
        : Settings(SwitcherSimulationSettings(values), petValues)
        , MetaSettings(std::move(settings))
        , Grid(BuildPetGrid(PetGridFromPicture(picture), Items))
        , Board({Grid, Items, Random, Settings, MetaSettings, Clock, mode})
    {
        Note(Pet().SetVisualState,
             [](PetVisualStates look, int cells)
             {
                 return "the pet looks " + std::string(Engine::EnumName(look)) +
                        (cells < 0 ? "" : ", " + std::to_string(cells + 1) + " cells");
             });
        Note(Pet().TrySetVisualState,
             [](PetVisualStates look) { return "the pet looks " + std::string(Engine::EnumName(look)); });
        Note(Board.PetItemCreated, [](GridCoordinate cell, const ZandorItem& item)
             { return NameOf(item) + " comes to " + cell.ToString(); });
        Note(Board.SpawnSwitcherItem, [](GridItemType type, GridCoordinate from, int, const OperationData&)
             { return std::string(Engine::EnumName(type)) + " thrown from " + from.ToString(); });
        Note(Board.SpawnSwitcherItems, [](GridItemType type, GridCoordinate center, Engine::Vec2f)
             { return std::string(Engine::EnumName(type)) + " all around " + center.ToString(); });
    }

    static std::string NameOf(const ZandorItem& item) { return std::string(Engine::EnumName(item.Type)); }

    PlayerPetItem& Pet() { return Board.GetPlayerPetManager().PlayerPet(); }

    // The lowest item on the path of a cell, or what hangs over it, or lies under it.
    template <class T>
    T& Get(int x, int y)
    {
        const PetCell& cell = *Grid.Get(x, y);
        for (ZandorItem* item : {cell.PathItems[0], cell.Above, cell.Below})
            if (auto* found = dynamic_cast<T*>(item))
                return *found;
        throw std::invalid_argument("There is no such item at " + GridCoordinate(x, y).ToString());
    }

    // A frame passes with every tick.
    void Tick(int count = 1)
    {
        for (int i = 0; i < count; ++i)
        {
            Board.Tick({Time, Settings.FixedDeltaTime, ++TickCount});
            Time += Settings.FixedDeltaTime;
            Clock.Step(std::chrono::duration_cast<Engine::FrameClock::Duration>(
                std::chrono::duration<float>(Settings.FixedDeltaTime)));
        }
    }

    // Pieces leave the match-3 board in the row next to the pet board, below a column of it.
    void Fire(GridColor color, int column, int count = 1, bool byPlayer = false)
    {
        for (int i = 0; i < count; ++i)
            Board.PieceRemoved({8 - column, 0}, color, byPlayer);
    }

    // A move of the player, whose match sends pieces up a column.
    void Move(GridColor color = GridColor::Red, int column = 0, int count = 1)
    {
        Board.OnPlayerInput();
        Fire(color, column, count, true);
    }

    std::string Picture() const { return Draw(Grid); }

    struct Noted
    {
        int Tick;
        std::string What;
    };

    Engine::FrameClock Clock;
    Core::MersenneTwisterRandom Random{25};
    ZandorSimulationSettings Settings;
    Switcher::MetaSettings MetaSettings;
    PetItemFactory Items;
    PetGrid Grid;
    std::vector<Noted> Notes;
    int TickCount = 0;
    float Time = 0;
    ZandorSimulation Board;

private:
    template <class... Args, class Describe>
    void Note(const Engine::Event<Args...>& event, Describe describe)
    {
        _connections.push_back(event.Connect(
            [this, describe](Args... args) {
                Notes.push_back({TickCount, describe(args...)});
            }));
    }

    std::vector<Engine::Connection> _connections;
};

} // namespace Vorsk::Switcher::Testing
