#pragma once

#include "engine/base/Event.h"
#include "engine/base/Files.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/LevelData.h"

#include <algorithm>
#include <filesystem>
#include <vector>

// What level tools and the game agree on.
// Nothing in the game uses this.
namespace Vorsk::Switcher
{

// What a new level starts from.
struct LevelConfigScriptableObject
{
    static constexpr int MaxHeight = 11; // the tallest board that still fits the screen

    int Seed = 0;
    int Width = CellGrid::MaxWidth;
    int Height = 9;
    int ColorCount = 4;
    int Moves = 20;
    std::vector<GoalData> Goals;

    Engine::Event<> ValueChanged;

    // To be called after each change: brings the values back into their bounds and tells everybody.
    void OnValidate()
    {
        ColorCount = std::clamp(ColorCount, 2, 4);
        Width = std::clamp(Width, 2, CellGrid::MaxWidth);
        Height = std::clamp(Height, 2, MaxHeight);
        ValueChanged.Raise();
    }
};

namespace LevelEditorUtility
{

// Whether a tool has started the game to try a level out.
inline constexpr bool IsPlayModeFromLevelEditor = false;

// Where it would leave the level.
inline std::filesystem::path GetPlayJsonLevelFileName()
{
    return Engine::UserDataFolder() / "editor-level.json";
}

} // namespace LevelEditorUtility

// Boards have none yet.
constexpr int GetChecksum(const CellGrid&)
{
    return 0;
}

} // namespace Vorsk::Switcher
