#pragma once

#include "economy/Consumables.h"
#include "economy/WorldToGameContext.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/ScrollView.h"
#include "switcher/board/LevelData.h"

#include <boost/describe/class.hpp>

#include <memory>
#include <vector>

namespace Vorsk::Shared
{
class ILevelProgressionManager;
class ISceneLoader;
class IUserProfileManager;
class LevelContextConfigurator;
class LevelDataLoader;
class LevelRuntimeManager;
class LoadingScreen;
class PlayPopupController;
} // namespace Vorsk::Shared

namespace Vorsk::Developer
{

class BoosterLevelsListPanel;
class LevelTesting;
class TestingUILevelButton;

// All levels, to play any of them at once: with a streak of wins, with boosters, or as a level of the show
// that follows the last one. Published are those that players get; the others only lie in the levels' folder.
class TestingUILevelsList : public Engine::Component
{
public:
    struct Parties
    {
        LevelTesting& Testing;
        Shared::ILevelProgressionManager& Progression;
        const Shared::IUserProfileManager& Profiles;
        Shared::LevelContextConfigurator& ContextConfigurator;
        Shared::PlayPopupController& PlayPopup;
        Shared::ISceneLoader& SceneLoader;
        Shared::LoadingScreen& Loading;
        const Shared::LevelRuntimeManager& LevelRuntime;
        const Shared::LevelDataLoader& Levels;
    };

    Engine::Ref<Engine::Object> levelButtonPrefab;
    Engine::Ref<Engine::ScrollView> scrollRect;
    Engine::Ref<Engine::Slider> scrollbar; // 0 shows the first level
    std::vector<Engine::Ref<Engine::Button>> streakButtons;
    Engine::Ref<Engine::Toggle> toggleEoC;
    Engine::Ref<Engine::Rect> contentPanelPublished;
    Engine::Ref<Engine::Rect> contentPanelUnPublished;
    Engine::Ref<Engine::Text> buttonPublishedText;
    Engine::Ref<Engine::Text> buttonUnPublishedText;
    Engine::Ref<Engine::Button> buttonPublished;
    Engine::Ref<Engine::Button> buttonUnPublished;
    Engine::Ref<Engine::Button> closeButton;
    Engine::Ref<BoosterLevelsListPanel> boosterPanel;
    int columns = 3;
    float spacing = 16;

    // With all levels, a few more in each frame.
    Engine::Task<> FillAsync();
    void AddLevel(const Switcher::LevelData& level, bool published, int levelNr);
    void LoadProgressionLevel(int levelNr, const Switcher::LevelData& levelData);

    void ShowPublishedLevelList(bool showPublished);
    void SaveCurrentScrollValue();
    void Hide();

    // Three wins at most, whatever is asked for.
    void SetTestStreak(int streakToSet);
    void SetTestStreak();
    void SetEndOfContent(bool isOn);
    void BoosterClicked(Shared::Consumable currency);

    void Construct(const Parties& parties) { _with = &parties; }
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    using Buttons = std::vector<Engine::Ref<TestingUILevelButton>>;

    Engine::Task<> LoadGameAsync(int levelNr);
    void AddUnpublishedLevels();
    void ChangeButtonText(bool chosen, Engine::Text& text);
    void UpdateEoCLevelsButtons();

    const Parties* _with = nullptr;
    std::shared_ptr<Shared::WorldToGameContext> _worldToGameContext =
        std::make_shared<Shared::WorldToGameContext>();
    Buttons _levelButtonsPublished;
    Buttons _levelButtonsUnPublished;
    Buttons _notEoCButtons; // lessons, and levels that don't suit the show
    std::vector<Engine::Connection> _connections;
};
BOOST_DESCRIBE_STRUCT(TestingUILevelsList, (),
                      (levelButtonPrefab, scrollRect, scrollbar, streakButtons, toggleEoC,
                       contentPanelPublished, contentPanelUnPublished, buttonPublishedText,
                       buttonUnPublishedText, buttonPublished, buttonUnPublished, closeButton, boosterPanel,
                       columns, spacing))

} // namespace Vorsk::Developer
