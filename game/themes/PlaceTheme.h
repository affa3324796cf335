#pragma once

#include "engine/stage/Template.h"
#include "game/themes/GameTheme.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{
class ILevelProgressionManager;
}

namespace Vorsk::Game
{

// Where the last level was played. It stays in memory, since the next one is mostly played there too.
struct LastPlace
{
    Engine::Asset<Engine::Template> Look;
};

// Leads the player through the places of the world, some levels in each.
class PlaceTheme : public GameTheme
{
public:
    std::vector<Engine::AssetPath<Engine::Template>> Places; // each with a Landscape
    int LevelsInEach = 10;

    void Initialise(SwitcherGridView& board, const ThemedLevel& level) override;

    void Construct(Engine::Assets& assets, LastPlace& lastPlace,
                   const Shared::ILevelProgressionManager& progression)
    {
        _assets = &assets;
        _lastPlace = &lastPlace;
        _progression = &progression;
    }

private:
    Engine::Assets* _assets = nullptr;
    LastPlace* _lastPlace = nullptr;
    const Shared::ILevelProgressionManager* _progression = nullptr;
};
BOOST_DESCRIBE_STRUCT(PlaceTheme, (GameTheme), (Places, LevelsInEach))

} // namespace Vorsk::Game
