#pragma once

#include "engine/base/TaskScope.h"
#include "switcher/board/LevelData.h"

#include <cstdint>
#include <optional>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class ILevelProgressionManager;
class IUserProfileManager;
class LevelDataLoader;
class LevelRuntimeManager;
class PlayPopupController;
} // namespace Vorsk::Shared

namespace Vorsk::Developer
{

// Takes the bots from home into the next level. It does nothing before it is told to.
class MetaBotController
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        Shared::PlayPopupController& PlayPopup;
        const Shared::LevelRuntimeManager& LevelRuntime;
        Shared::ILevelProgressionManager& Progression;
        const Shared::LevelDataLoader& Levels;
        Shared::IUserProfileManager& Profiles;
    };

    explicit MetaBotController(const Parties& parties)
        : _with(parties)
    {
    }

    // Presses play, as somebody with a pet and a name.
    void PostStart() { _tasks.Start(PlayAsync()); }
    void ProfileSetup() { _tasks.Start(SetupProfileAsync()); }

    // Of the next level. False when it can't be read.
    bool IsPetLevel() const;
    bool IsTutorial() const;

    std::int32_t GetCurrentLevel() const;
    void ResetLevel();
    void BumpCurrentLevel();
    std::int32_t GetAmountOfLevels() const;

private:
    Engine::Task<> PlayAsync();
    Engine::Task<> SetupProfileAsync();
    std::optional<Switcher::LevelData> LoadLevel() const;

    const Parties _with;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Developer
