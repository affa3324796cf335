#pragma once

#include "economy/Consumables.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "game/hud/BoosterInGameItemView.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Shared
{
class AboveDimmer;
class ILevelProgressionManager;
struct UISpriteLookup;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class SwitcherGridView;

// The boosters that can be used in a level, the player's settings, and the way out of it.
class GameBottomBarView : public Engine::Component
{
public:
    static constexpr int Locked = -1;
    static constexpr int FirstIsFree = -128; // it opens with this level

    std::vector<Engine::Ref<BoosterInGameItemView>> boosters; // in the order of their consumables
    Engine::Ref<Shared::ButtonView> buttonView;               // opens the settings
    Engine::Ref<Engine::Object> settingsOverlay;
    Engine::Ref<Engine::ClipPlayer> settingsAnimator;
    Engine::Ref<Engine::Button> backgroundButton; // as large as the screen, behind the settings
    Engine::Ref<Shared::ButtonView> settingsButton;
    Engine::Ref<Shared::ButtonView> exitButton;
    Engine::Ref<Engine::Object> LifeCost; // above it
    Engine::Ref<Engine::Object> StreakCost;
    Engine::Ref<Engine::Image> streakImage;
    Engine::Ref<Engine::Object> RaceCost;
    Engine::Ref<Shared::ButtonView> musicButton;
    Engine::Ref<Shared::ButtonView> soundButton;
    Engine::Ref<Shared::ButtonView> vibrationButton;
    Engine::Ref<Engine::Image> musicImage;
    Engine::Ref<Engine::Image> soundImage;
    Engine::Ref<Engine::Image> vibrationImage;

    Engine::Event<Shared::Consumable> OnBoosterClicked;
    Engine::Event<> QuitButtonClicked;

    // Once, before the first level of a scene.
    void Setup();

    // How many the player owns, or one of the numbers above.
    void SetBoosterAmount(Shared::Consumable booster, int amount);
    // For the player, who has just bought it.
    void ClickBooster(Shared::Consumable booster);
    BoosterInGameItemView& FetchBooster(Shared::Consumable booster) const;

    // What the player loses by ending the level.
    void SetupCosts(bool isLife, int streak, bool isRace);
    void DisableSettings();

    void Construct(Audio::IAudioService& audioService, Core::VorskHaptics& haptics,
                   const Shared::UISpriteLookup& spriteLookup,
                   const Shared::ILevelProgressionManager& progressionManager, const SwitcherGridView& board,
                   const Shared::AboveDimmer& boosterAboveDimmer)
    {
        _audioService = &audioService;
        _haptics = &haptics;
        _spriteLookup = &spriteLookup;
        _progressionManager = &progressionManager;
        _board = &board;
        _boosterAboveDimmer = &boosterAboveDimmer;
    }

private:
    void OpenSettings();
    Engine::Task<> CloseSettingsAsync();
    void SwitchVibration();
    void SwitchMusic();
    void SwitchSound();
    void SetupViews();

    Audio::IAudioService* _audioService = nullptr;
    Core::VorskHaptics* _haptics = nullptr;
    const Shared::UISpriteLookup* _spriteLookup = nullptr;
    const Shared::ILevelProgressionManager* _progressionManager = nullptr;
    const SwitcherGridView* _board = nullptr;
    const Shared::AboveDimmer* _boosterAboveDimmer = nullptr;
    std::vector<Engine::Connection> _clicks;
};
BOOST_DESCRIBE_STRUCT(GameBottomBarView, (),
                      (boosters, buttonView, settingsOverlay, settingsAnimator, backgroundButton,
                       settingsButton, exitButton, LifeCost, StreakCost, streakImage, RaceCost, musicButton,
                       soundButton, vibrationButton, musicImage, soundImage, vibrationImage))

} // namespace Vorsk::Game
