#pragma once

#include "switcher/TestLevel.h"
#include "switcher/petboard/PetPicture.h"
#include "switcher/petboard/ZandorLevel.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace Vorsk::Switcher::Testing
{

// A level file whose boards look like the pictures when they are played. Nothing enters from above.
inline LevelData ZandorLevelFromPictures(std::string_view board, std::string_view petBoard,
                                         ZandorModeType mode = ZandorModeType::Save)
{
    LevelData level = LevelFromPicture(board);
    std::ranges::reverse(level.Grid->Cells); // files hold the board as it is without a pet board
    level.SpawnerGrid->_spawnerItems.assign(level.Grid->Width, std::nullopt);
    level.PetGrid = PetGridFromPicture(petBoard);
    level.Config->ZandorMode = true;
    level.Config->PetModeType = mode;
    return level;
}

// A whole level, played by a test at the game's own settings.
struct TestZandorLevel
{
    explicit TestZandorLevel(LevelData data, ZandorLevelOptions options = {})
        : Level(std::move(data), {}, {}, Clock, options)
    {
        Note(Level.Simulation.LevelCompletedPost, "won");
        Note(Level.Simulation.LevelFailed, "lost");
        Level.PostStart();
    }
    TestZandorLevel(std::string_view board, std::string_view petBoard)
        : TestZandorLevel(ZandorLevelFromPictures(board, petBoard))
    {
    }

    void Tick(int count = 1)
    {
        for (int i = 0; i < count; ++i)
            Level.PlayFrame();
    }
    void Swipe(GridCoordinate from, GridCoordinate to, int ticks = 200)
    {
        Level.Input.Swipe(from, to);
        Tick(ticks);
    }
    void Tap(GridCoordinate cell, int ticks = 200)
    {
        Level.Input.Tap(cell);
        Tick(ticks);
    }

    std::string Picture() const { return Draw(Level.Grid); }
    std::string PetPicture() const { return Draw(Level.PetGrid); }

    Engine::FrameClock Clock;
    ZandorLevel Level;
    std::string Notes;

private:
    void Note(const Engine::Event<>& event, const char* what)
    {
        _connections.push_back(event.Connect([this, what] { Notes += std::string(what) + ' '; }));
    }

    std::vector<Engine::Connection> _connections;
};

} // namespace Vorsk::Switcher::Testing
