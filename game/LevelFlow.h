#pragma once

#include "core/Random.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioBankLoader.h"
#include "core/audio/AudioService.h"
#include "engine/base/Container.h"
#include "engine/base/Haptics.h"
#include "engine/base/Preferences.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/sound/SoundOutput.h"
#include "game/views/SwitcherGameSettings.h"
#include "game/views/WorldToGameContext.h"
#include "ui/lookups/GridItemRegistry.h"

#include <filesystem>
#include <memory>

namespace Vorsk::Switcher
{
struct LevelData;
}

namespace Vorsk::Game
{

class GameScene;

// A stage on which one level follows the other: the next one after a win, the same again after a loss.
class LevelFlow
{
public:
    // The same seed gives the same levels.
    explicit LevelFlow(const std::filesystem::path& content, int seed = Core::UnpredictableSeed(),
                       Engine::SoundTarget sound = Engine::SoundTarget::Loudspeakers);
    ~LevelFlow();
    LevelFlow(const LevelFlow&) = delete;
    LevelFlow& operator=(const LevelFlow&) = delete;

    // Leaves the present level and opens this one. The stage has to be stepped from here on.
    void Start(int level);

    // The level on the stage; none between two.
    GameScene* Scene() { return _scene.get(); }
    int LevelNumber() const { return _level; }
    // What a level needs.
    Engine::Scope& Services() { return _services; }
    Engine::SoundOutput& Sound() { return _sound; }

    Engine::Assets Assets;
    // For the levels to come.
    SwitcherGameSettings Settings;
    WorldToGameContext World;

    Engine::ComponentRegistry Components;
    Engine::Localization Texts;
    Engine::Stage Stage;

private:
    Engine::Task<> PlayAsync();
    Switcher::LevelData ReadLevel() const;

    std::filesystem::path _levels;
    int _level = 1;
    Engine::MemoryPreferences _preferences;
    Engine::NoHapticDevice _hapticDevice;
    Core::VorskHaptics _haptics;
    Engine::SoundOutput _sound;
    Audio::AudioService _audio;
    Audio::AudioBankLoader _audioBanks;
    Core::MersenneTwisterRandom _random;
    Shared::GridItemRegistry _items;
    Engine::Scope _services;
    std::unique_ptr<GameScene> _scene;
    Engine::Connection _focusChanged;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
