#pragma once

#include "core/Random.h"
#include "economy/WorldToGameContext.h"
#include "engine/base/Application.h"
#include "engine/base/Container.h"
#include "engine/base/Preferences.h"
#include "game/GameStage.h"
#include "game/LevelsAlone.h"

#include <memory>
#include <optional>

namespace Vorsk::Switcher
{
struct LevelData;
}

namespace Vorsk::Game
{

class GameScene;

// Levels without a world around them: the next one follows a win, the same again a loss, and nothing is kept.
class LevelFlow : Engine::MemoryPreferences, public GameStage
{
public:
    // The same seed gives the same levels.
    explicit LevelFlow(const std::filesystem::path& content, int seed = Core::UnpredictableSeed(),
                       Engine::SoundTarget sound = Engine::SoundTarget::Loudspeakers);
    ~LevelFlow() override;

    // Leaves the present level and opens this one. The stage has to be stepped from here on.
    void Start(int level);

    // The level on the stage; none between two.
    GameScene* Scene() { return _scene.get(); }
    int LevelNumber() const { return _progression.CurrentLevel(); }
    // What a level needs.
    Engine::Scope& Services() { return _services; }

    Shared::WorldToGameContext World; // for the levels to come

private:
    Engine::Task<> PlayAsync();
    // Whether it was won. Nothing when it broke.
    Engine::Task<std::optional<bool>> TryPlayAsync(Switcher::LevelData level);
    Switcher::LevelData ReadLevel() const;

    LevelsAlone _progression;
    FeaturesAlone _features;
    Engine::NoApplication _application;
    Core::MersenneTwisterRandom _random;
    Engine::Scope _services;
    std::unique_ptr<GameScene> _scene;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
