#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{
class IFeatureUnlockManager;
class ILevelProgressionManager;
struct WorldToGameContext;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class BoosterUnlockedView;
class GamePluginManager;
class GameScreenView;
class GameThemeManager;
class SwitcherGameController;
class SwitcherGridView;
class TutorialSteps;
struct SessionState;

// Opens a level that is built: what is new introduces itself, the pieces drop in, and the boosters that the
// player brings are placed.
class LevelOpening
{
public:
    struct Parties
    {
        SessionState& Session;
        Engine::Stage& Stage;
        SwitcherGameController& Board;
        SwitcherGridView& GridView;
        GameScreenView& Hud;
        BoosterUnlockedView& BoosterUnlocked;
        GameThemeManager& Themes;
        GamePluginManager& Plugins;
        TutorialSteps& Tutorial;
        Shared::WorldToGameContext& Context;
        const Shared::ILevelProgressionManager& Progression;
        const Shared::IFeatureUnlockManager& Features;
        const Core::IKeyValueStore& Preferences;
        Audio::IAudioService& Audio;
    };

    explicit LevelOpening(const Parties& parties)
        : _with(parties)
    {
    }

    // Ends when the player may play.
    Engine::Task<> PostStart();

private:
    Engine::Task<> UnlockFeaturesAsync();
    Engine::Task<> PlayStartSoundAsync();
    Engine::Task<> IntroducePetAsync();

    const Parties _with;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
