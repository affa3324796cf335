#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "switcher/board/LevelData.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{
class EndOfContentManager;
class ErrorPopupView;
class FastForward;
class ILevelProgressionManager;
class LevelContextConfigurator;
class LevelDataLoader;
class LifeManager;
class LocalizationUtil;
class OnlineEventManager;
class OutOfLivesPopupController;
class PlayPopupController;
class SoftUpdateGamePopupView;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenView;
class HomeSequenceHandler;
class InspectPetView;
class OnlineCheck;
class SocialGifts;
class WorldPluginManager;

// Leads from home into the next level. Whatever stands in the way, the player is told of it, and the play
// button works again.
class RoadIntoLevel
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        HomeScreenView& HomeScreen;
        HomeSequenceHandler& Sequences;
        InspectPetView& PetTag;
        Shared::WorldInputToggler& Input;
        Shared::FastForward& FastForward;
        WorldPluginManager& Plugins;
        Shared::PlayPopupController& PlayPopup;
        Shared::LevelContextConfigurator& Configurator;
        const Shared::LevelDataLoader& Levels;
        const Shared::ILevelProgressionManager& Progression;
        const Shared::LifeManager& Lives;
        Shared::OutOfLivesPopupController& OutOfLives;
        Shared::EndOfContentManager& EndOfContent;
        const Shared::OnlineEventManager& OnlineEvents;
        const OnlineCheck& Online;
        const SocialGifts& Gifts;
        const Core::IDateTimeProvider& Dates;
        const Shared::LocalizationUtil& Texts;
        Shared::ErrorPopupView& Errors;
        Shared::SoftUpdateGamePopupView& NewVersion;
    };

    explicit RoadIntoLevel(const Parties& parties);

    // Also for events that want the player to play. One road at a time.
    void PlayButtonClicked();

private:
    Engine::Task<> SetOutAsync();
    void ShowPlayButton();
    // Answers whether the player is on his way.
    Engine::Task<bool> GoAsync();
    // In the show after the last level.
    Engine::Task<bool> MayPlayShowAsync();
    Engine::Task<bool> IsConnectedAsync();
    void SayThatShowIsClosed();
    bool HasLevelsLeft();
    Engine::Task<bool> HasLivesAsync();
    Engine::Task<> PrepareLevelAsync();
    Engine::Task<bool> PlayWithPosterAsync(Switcher::LevelConfigData config);

    const Parties _with;
    Engine::Connection _levelFailed;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
