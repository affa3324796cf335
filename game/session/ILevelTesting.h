#pragma once

#include "switcher/board/LevelData.h"

#include <optional>

namespace Vorsk::Shared
{
struct WorldToGameContext;
}

namespace Vorsk::Game
{

// Where a developer's build can choose the level.
struct ILevelTesting
{
    virtual ~ILevelTesting() = default;

    // The level that opens in place of the player's next one, if any. It may change what the level gets from
    // the world.
    virtual std::optional<Switcher::LevelData> TakeLevel(Shared::WorldToGameContext& context) = 0;
    // The level is lost. Answers whether it leads home, without another try.
    virtual bool ReturnsHome() = 0;
};

struct NoLevelTesting final : ILevelTesting
{
    std::optional<Switcher::LevelData> TakeLevel(Shared::WorldToGameContext&) override { return {}; }
    bool ReturnsHome() override { return false; }
};

} // namespace Vorsk::Game
