#pragma once

#include "engine/base/FrameClock.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Color.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Sprite.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarView.h"
#include "scenes/loading/LureLoadingScreen.h"
#include "switcher/board/LevelData.h"

#include <boost/describe/class.hpp>

#include <array>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace Engine
{
class Renderer;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Shared
{

class AvatarFactory;
class IFeatureUnlockManager;
class ILevelProgressionManager;
class LocalizationUtil;
class SaveLureManager;

enum class LoadingScreenType : std::int32_t
{
    Default = 0,
    Lure = 1,
    EndOfContentPet = 2
};

// How the cover looks before levels of one kind.
struct DifficultyColorSettings
{
    std::string Name;
    Engine::Asset<Engine::Sprite> Background;
    Engine::Color BackgroundGlow;
    Engine::Color BackgroundStarGlow;
    Engine::Color ShapeShadow;
    Engine::Color Arrow;
    Engine::Color BackgroundRays;
    Engine::Color TextMaterial; // of the outlines of its texts
};
BOOST_DESCRIBE_STRUCT(DifficultyColorSettings, (),
                      (Name, Background, BackgroundGlow, BackgroundStarGlow, ShapeShadow, Arrow,
                       BackgroundRays, TextMaterial))

// Covers the change from one scene to the next, and shows a trick meanwhile: loading/LoadingScreen.
class LoadingScreen : public Engine::Component
{
public:
    Engine::Ref<Engine::CanvasGroup> _defaultCanvasGroup;
    Engine::Ref<Engine::Object> Backdrop; // behind every screen but the splash, which fills its own
    Engine::Ref<Engine::Image> _backgroundImage;
    Engine::Ref<Engine::Text> _difficultyText;
    std::vector<Engine::Ref<Engine::Object>> _tapes;
    Engine::Ref<Engine::Object> _superHardPattern;
    Engine::Ref<Engine::Text> _text;
    Engine::Ref<Engine::Text> _footer;
    std::vector<Engine::Ref<Engine::Object>> _loadingScreens; // the first one is the splash
    std::vector<Engine::Ref<Engine::Object>> _loadingScreensSave;
    std::vector<DifficultyColorSettings> _difficultyColorSettings; // normal, hard, very hard, rescue
    Engine::Ref<LureLoadingScreen> _lureLoadingScreen;
    Engine::Ref<LureLoadingScreen> _endOfContentLoadingScreen;
    Engine::AssetPath<Engine::Template> dogPrefab;
    Engine::AssetPath<Engine::Template> catPrefab;
    Engine::AssetPath<Engine::Template> boxDebrisPrefab;
    Engine::Ref<Engine::Object> offscreenPosition;
    const Engine::Renderer* Renderer = nullptr; // draws what lies below; a game without a window has none

    // Times are in seconds. It comes once its pictures are there, and then hides everything. Shown again
    // before it has gone, it stays.
    Engine::Task<> FadeInAsync(float duration) { return FadeInAsync(duration, 0, AnyScreen); }
    // With the trick that opens at the player's level, which stays a little longer, or else any.
    Engine::Task<> FadeInAsync(float duration, float minimumDisplayTime);
    Engine::Task<> FadeInAsync(float duration, float minimumDisplayTime, int screenIndex);
    // Before levels in which the player lures a pet. They end when they have been played, and stay until the
    // next fade-out.
    Engine::Task<> PlayPetLevelLureTransition(Online::UserProfile player, Online::UserProfile target)
    {
        return _tasks.Run(PlayLureAsync(std::move(player), std::move(target)));
    }
    Engine::Task<> PlayPetLevelEndOfContentTransition(Online::UserProfile player, Online::PlayerPet targetPet,
                                                      Online::UserProfile target)
    {
        return _tasks.Run(PlayShowAsync(std::move(player), std::move(targetPet), std::move(target)));
    }
    // Waits until the cover has been seen for long enough, and all pictures below it are there.
    Engine::Task<> FadeOutAsync(float duration);

    // For the level to come; the next fade-out takes it back.
    void SetLevelType(bool petLevel, bool isSave, Switcher::LevelDifficulty difficulty);

    // Shows pets where nobody sees them, so that they are there when they are needed.
    Engine::Task<> PrewarmGameAssets() { return _tasks.Run(PrewarmAsync()); }

    void ShowSplashScreen();
    void HideFooter() { _footer->Owner().SetActive(false); }
    void ShowFooter() { _footer->Owner().SetActive(true); }

    void Construct(const IFeatureUnlockManager& featureUnlockManager,
                   const ILevelProgressionManager& levelProgressionManager, AvatarFactory& avatarFactory,
                   const SaveLureManager& saveLureManager, Audio::IAudioService& audio,
                   const LocalizationUtil& texts, Core::RandomSource& random, Engine::Assets& assets);
    void OnCreate() override;

private:
    static constexpr int AnyScreen = -1;

    Engine::Task<> PlayFadeInAsync(float duration, float minimumDisplayTime, int screenIndex);
    Engine::Task<> PlayFadeOutAsync(float duration);
    Engine::Task<> PlayLureAsync(Online::UserProfile player, Online::UserProfile target);
    Engine::Task<> PlayShowAsync(Online::UserProfile player, Online::PlayerPet targetPet,
                                 Online::UserProfile target);
    Engine::Task<> PrewarmAsync();
    // In place of the face that was there.
    void ShowFace(LoadingScreenType type);
    AvatarView& ShowAvatar(const Online::UserProfile& profile, Engine::Rect& container);
    // Those of everything that is there now, which asks for them when it is drawn.
    Engine::Task<> WaitForPicturesAsync();
    // False when another fade has taken its place.
    Engine::Task<bool> FadeToAsync(int fade, float alpha, float duration);
    Engine::Task<> AnimateFooterAsync();
    void ShowScreen(int screenIndex);
    void ApplyColors(const DifficultyColorSettings& colors);

    const IFeatureUnlockManager* _featureUnlockManager = nullptr;
    const ILevelProgressionManager* _levelProgressionManager = nullptr;
    AvatarFactory* _avatarFactory = nullptr;
    const SaveLureManager* _saveLureManager = nullptr;
    Audio::IAudioService* _audio = nullptr;
    const LocalizationUtil* _texts = nullptr;
    Core::RandomSource* _random = nullptr;
    Engine::Assets* _assets = nullptr;

    std::array<std::vector<Engine::Image*>, 5> _images; // in the order of their colours above
    Engine::FrameClock::Duration _shownUntil{};         // at least
    LoadingScreenType _activeLoadingScreen = LoadingScreenType::Default;
    bool _isSave = false;
    int _fade = 0; // the number of the last one
    Engine::TaskScope _footerTask;
    Engine::TaskScope _tasks;
};
BOOST_DESCRIBE_STRUCT(LoadingScreen, (),
                      (_defaultCanvasGroup, Backdrop, _backgroundImage, _difficultyText, _tapes,
                       _superHardPattern, _text, _footer, _loadingScreens, _loadingScreensSave,
                       _difficultyColorSettings, _lureLoadingScreen, _endOfContentLoadingScreen, dogPrefab,
                       catPrefab, boxDebrisPrefab, offscreenPosition))

} // namespace Vorsk::Shared
