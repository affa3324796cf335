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
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "switcher/board/LevelData.h"

#include <boost/describe/class.hpp>

#include <array>
#include <string>
#include <vector>

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Shared
{

class IFeatureUnlockManager;
class ILevelProgressionManager;
class LocalizationUtil;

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
    Engine::Ref<Engine::Image> _backgroundImage;
    Engine::Ref<Engine::Text> _difficultyText;
    std::vector<Engine::Ref<Engine::Object>> _tapes;
    Engine::Ref<Engine::Object> _superHardPattern;
    Engine::Ref<Engine::Text> _text;
    Engine::Ref<Engine::Text> _footer;
    std::vector<Engine::Ref<Engine::Object>> _loadingScreens; // the first one is the splash
    std::vector<Engine::Ref<Engine::Object>> _loadingScreensSave;
    std::vector<DifficultyColorSettings> _difficultyColorSettings; // normal, hard, very hard, rescue

    // Times are in seconds. Shown again before it has gone, it stays.
    Engine::Task<> FadeInAsync(float duration) { return FadeInAsync(duration, 0, AnyScreen); }
    // With the trick that opens at the player's level, which stays a little longer, or else any.
    Engine::Task<> FadeInAsync(float duration, float minimumDisplayTime);
    Engine::Task<> FadeInAsync(float duration, float minimumDisplayTime, int screenIndex);
    // Waits until the cover has been seen for long enough.
    Engine::Task<> FadeOutAsync(float duration);

    // For the level to come; the next fade-out takes it back.
    void SetLevelType(bool petLevel, bool isSave, Switcher::LevelDifficulty difficulty);

    void ShowSplashScreen();
    void HideFooter() { _footer->Owner().SetActive(false); }
    void ShowFooter() { _footer->Owner().SetActive(true); }

    void Construct(const IFeatureUnlockManager& featureUnlockManager,
                   const ILevelProgressionManager& levelProgressionManager, const LocalizationUtil& texts,
                   Core::RandomSource& random);
    void OnCreate() override;

private:
    static constexpr int AnyScreen = -1;

    Engine::Task<> PlayFadeInAsync(float duration, float minimumDisplayTime, int screenIndex);
    Engine::Task<> PlayFadeOutAsync(float duration);
    // False when another fade has taken its place.
    Engine::Task<bool> FadeToAsync(float alpha, float duration);
    Engine::Task<> AnimateFooterAsync();
    void ShowScreen(int screenIndex);
    void ApplyColors(const DifficultyColorSettings& colors);

    const IFeatureUnlockManager* _featureUnlockManager = nullptr;
    const ILevelProgressionManager* _levelProgressionManager = nullptr;
    const LocalizationUtil* _texts = nullptr;
    Core::RandomSource* _random = nullptr;

    std::array<std::vector<Engine::Image*>, 5> _images; // in the order of their colours above
    Engine::FrameClock::Duration _shownUntil{};         // at least
    bool _isSave = false;
    int _fade = 0; // counts them
    Engine::TaskScope _footerTask;
    Engine::TaskScope _tasks;
};
BOOST_DESCRIBE_STRUCT(LoadingScreen, (),
                      (_defaultCanvasGroup, _backgroundImage, _difficultyText, _tapes, _superHardPattern,
                       _text, _footer, _loadingScreens, _loadingScreensSave, _difficultyColorSettings))

} // namespace Vorsk::Shared
