#include "scenes/loading/LoadingScreen.h"

#include "core/Random.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/Stage.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "people/SaveLureManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetAnimator.h"
#include "ui/lookups/LocalizationUtil.h"

#include <algorithm>
#include <chrono>
#include <string_view>

namespace Vorsk::Shared
{

using Switcher::LevelDifficulty;

namespace
{

constexpr std::array screenTexts = {"",
                                    "LoadingScreen_Bomb",
                                    "LoadingScreen_Spinner",
                                    "LoadingScreen_Lineblast",
                                    "LoadingScreen_Lineblast",
                                    "LoadingScreen_ColorBall",
                                    "LoadingScreen_SuperCombo",
                                    "LoadingScreen_BigBlast",
                                    "LoadingScreen_SuperCombo",
                                    "LoadingScreen_SpecialCombo",
                                    "LoadingScreen_SpecialCombo"};
constexpr std::array saveScreenTexts = {"LoadingScreen_MatchToBreak", "LoadingScreen_SpecialCombo"};

constexpr std::array imageGroups = {"BGGlow", "BGStarGlow", "ShapeShadow", "Arrow", "BGRays"};

constexpr float newTrickDisplayTime = 1;
constexpr float unseen = 0.001f; // yet drawn

struct Trick
{
    FeatureId Feature;
    int Screen;
};
constexpr std::array tricks = {
    Trick{FeatureId::SmartLoadingScreen1, 3}, Trick{FeatureId::SmartLoadingScreen2, 4},
    Trick{FeatureId::SmartLoadingScreen3, 2}, Trick{FeatureId::SmartLoadingScreen4, 1},
    Trick{FeatureId::SmartLoadingScreen5, 5}, Trick{FeatureId::SmartLoadingScreen6, 6},
    Trick{FeatureId::SmartLoadingScreen7, 7}, Trick{FeatureId::SmartLoadingScreen8, 8},
    Trick{FeatureId::SmartLoadingScreen9, 9}, Trick{FeatureId::SmartLoadingScreen10, 10}};

} // namespace

void LoadingScreen::Construct(const IFeatureUnlockManager& featureUnlockManager,
                              const ILevelProgressionManager& levelProgressionManager,
                              AvatarFactory& avatarFactory, const SaveLureManager& saveLureManager,
                              Audio::IAudioService& audio, const LocalizationUtil& texts,
                              Core::RandomSource& random, Engine::Assets& assets)
{
    _avatarFactory = &avatarFactory;
    _saveLureManager = &saveLureManager;
    _audio = &audio;
    _assets = &assets;
    _featureUnlockManager = &featureUnlockManager;
    _levelProgressionManager = &levelProgressionManager;
    _texts = &texts;
    _random = &random;
}

void LoadingScreen::OnCreate()
{
    for (Engine::Image* image : Owner().AllInTree<Engine::Image>())
    {
        const auto group =
            std::ranges::find_if(imageGroups, [image](std::string_view name)
                                 { return image->Owner().Name.find(name) != std::string::npos; });
        if (group != imageGroups.end())
            _images[static_cast<std::size_t>(group - imageGroups.begin())].push_back(image);
    }
    Owner().SetActive(false);
}

Engine::Task<> LoadingScreen::FadeInAsync(float duration, float minimumDisplayTime)
{
    for (const FeatureId feature :
         _featureUnlockManager->QueryUnlocked(_levelProgressionManager->CurrentLevel()))
        if (const auto trick = std::ranges::find(tricks, feature, &Trick::Feature); trick != tricks.end())
            return FadeInAsync(duration, minimumDisplayTime + newTrickDisplayTime, trick->Screen);
    return FadeInAsync(duration, minimumDisplayTime, AnyScreen);
}

Engine::Task<> LoadingScreen::FadeInAsync(float duration, float minimumDisplayTime, int screenIndex)
{
    return _tasks.Run(PlayFadeInAsync(duration, minimumDisplayTime, screenIndex));
}

Engine::Task<> LoadingScreen::FadeOutAsync(float duration)
{
    return _tasks.Run(PlayFadeOutAsync(duration));
}

Engine::Task<> LoadingScreen::PlayFadeInAsync(float duration, float minimumDisplayTime, int screenIndex)
{
    const int fade = ++_fade;
    ShowFace(LoadingScreenType::Default);
    _defaultCanvasGroup->Alpha = duration > 0 ? unseen : 1;
    ShowScreen(screenIndex);
    _footerTask.End();
    _footerTask.Start(AnimateFooterAsync());
    if (Renderer)
        co_await WaitForPicturesAsync();
    if (!co_await FadeToAsync(fade, 1, duration))
        co_return;
    _shownUntil = Clock().Now() + Engine::FrameClock::Seconds(minimumDisplayTime);
}

Engine::Task<> LoadingScreen::PlayFadeOutAsync(float duration)
{
    const int fade = _fade;
    co_await WaitForPicturesAsync();
    if (_activeLoadingScreen != LoadingScreenType::Default)
    {
        const bool isLure = _activeLoadingScreen == LoadingScreenType::Lure;
        co_await (isLure ? _lureLoadingScreen : _endOfContentLoadingScreen)->Hide();
        if (fade != _fade)
            co_return;
        ShowFace(LoadingScreenType::Default);
        Owner().SetActive(false);
        SetLevelType(false, false, LevelDifficulty::Normal);
        co_return;
    }
    if (const auto now = Clock().Now(); _shownUntil > now)
        co_await Clock().DelayAsync(_shownUntil - now);
    if (fade != _fade)
        co_return;
    ++_fade;
    if (!co_await FadeToAsync(_fade, 0, duration))
        co_return;
    _footerTask.End();
    Owner().SetActive(false);
    SetLevelType(false, false, LevelDifficulty::Normal);
}

void LoadingScreen::ShowFace(LoadingScreenType type)
{
    _activeLoadingScreen = type;
    _defaultCanvasGroup->Owner().SetActive(type == LoadingScreenType::Default);
    _lureLoadingScreen->Owner().SetActive(type == LoadingScreenType::Lure);
    _endOfContentLoadingScreen->Owner().SetActive(type == LoadingScreenType::EndOfContentPet);
    Owner().SetActive(true);
}

AvatarView& LoadingScreen::ShowAvatar(const Online::UserProfile& profile, Engine::Rect& container)
{
    container.Owner().DestroyChildren();
    AvatarView& view = _avatarFactory->GetAvatarViewUI(profile.avatar, container.Owner());
    view.Figure->Masking = Engine::Masking::Inside;
    return view;
}

Engine::Task<> LoadingScreen::PlayLureAsync(Online::UserProfile player, Online::UserProfile target)
{
    _audio->PlayEvent(Audio::AudioEvents::CutsceneGroltingSequence);
    ShowFace(LoadingScreenType::Lure);
    ShowAvatar(player, *_lureLoadingScreen->_firstAvatarContainer).FreezeAtFirstFrameOfIdleAnimation();
    AvatarView& owner = ShowAvatar(target, *_lureLoadingScreen->_secondAvatarContainer);
    owner.Start(owner.PlayAnimationAsync(AvatarViewAnimation::Angry2, true, false));
    owner.Start(owner.PlayAnimationWithChanceAsync(AvatarViewAnimation::Cursing, false, true, 0.33f));
    co_await _lureLoadingScreen->Show(player, target.pet.value_or(Online::PlayerPet{}), target,
                                      _saveLureManager->IsRevengeTarget(target.id));
}

Engine::Task<> LoadingScreen::PlayShowAsync(Online::UserProfile player, Online::PlayerPet targetPet,
                                            Online::UserProfile target)
{
    ShowFace(LoadingScreenType::EndOfContentPet);
    LureLoadingScreen& screen = *_endOfContentLoadingScreen;
    ShowAvatar(player, *screen._firstAvatarContainer).FreezeAtFirstFrameOfIdleAnimation();
    ShowAvatar(target, *screen._secondAvatarContainer).FreezeAtFirstFrameOfIdleAnimation();
    co_await screen.Show(player, targetPet, target, _saveLureManager->IsRevengeTarget(target.id));
}

Engine::Task<> LoadingScreen::PrewarmAsync()
{
    for (const auto& prefab : {dogPrefab, catPrefab, boxDebrisPrefab})
    {
        Engine::Object& copy =
            Stage().Instantiate(_assets->Get<Engine::Template>(prefab.Path), *offscreenPosition);
        if (auto* pet = copy.Find<PetAnimator>())
            pet->TriggerRandomMetaIdle();
        co_await Clock().NextFrame(); // a pet fills one
    }
    co_await Clock().FramesAsync(50);
}

Engine::Task<> LoadingScreen::WaitForPicturesAsync()
{
    const std::uint64_t frame = Clock().Frame(); // which has yet to be drawn
    do
        co_await Clock().NextFrame();
    while (Clock().Frame() == frame || (Renderer && Renderer->LastFrame().MissingPictures > 0));
}

Engine::Task<bool> LoadingScreen::FadeToAsync(int fade, float alpha, float duration)
{
    if (fade != _fade)
        co_return false;
    const float start = _defaultCanvasGroup->Alpha;
    for (float time = 0; time < duration; time += Clock().DeltaSeconds())
    {
        _defaultCanvasGroup->Alpha = start + (alpha - start) * time / duration;
        co_await Clock().NextFrame();
        if (fade != _fade)
            co_return false;
    }
    _defaultCanvasGroup->Alpha = alpha;
    co_return true;
}

Engine::Task<> LoadingScreen::AnimateFooterAsync()
{
    const std::string text = _texts->GetSharedString("LoadingScreen_Loading");
    _footer->Content = text + ".";
    co_await Clock().DelayAsync(std::chrono::milliseconds(50));
    for (std::size_t dots = 2;; dots = dots % 3 + 1)
    {
        _footer->Content = text + std::string(dots, '.');
        co_await Clock().DelayAsync(std::chrono::milliseconds(350));
    }
}

void LoadingScreen::ShowScreen(int screenIndex)
{
    const auto& screens = _isSave ? _loadingScreensSave : _loadingScreens;
    std::size_t index = 0;
    if (_isSave)
        index = std::size_t(Core::PickIndex(*_random, int(screens.size())));
    else if (screenIndex == AnyScreen)
        index = 1 + std::size_t(Core::PickIndex(*_random, int(screens.size()) - 1));
    else
        index = static_cast<std::size_t>(screenIndex);

    for (const auto* all : {&_loadingScreens, &_loadingScreensSave})
        for (const Engine::Ref<Engine::Object>& screen : *all)
            screen->SetActive(false);
    screens[index]->SetActive(true);
    Backdrop->SetActive(screens[index] != _loadingScreens[0]);
    const std::string key = _isSave ? saveScreenTexts[index] : screenTexts[index];
    _text->Content = key.empty() ? key : _texts->GetSharedString(key);
}

void LoadingScreen::ShowSplashScreen()
{
    ++_fade;
    ShowFace(LoadingScreenType::Default);
    _defaultCanvasGroup->Alpha = 1;
    ShowScreen(0);
}

void LoadingScreen::SetLevelType(bool petLevel, bool isSave, LevelDifficulty difficulty)
{
    _isSave = petLevel && isSave;
    const char* caption = "";
    std::size_t colors = static_cast<std::size_t>(difficulty);
    int tapes = 0; // the first and last one, or all
    if (_isSave)
    {
        caption = "LevelType_Pet";
        colors = 3;
        tapes = _featureUnlockManager->HasUnlocked(FeatureId::PetLabelingScreens, false) ? 4 : 0;
    }
    else if (!petLevel && difficulty != LevelDifficulty::Normal)
    {
        const bool isSuperHard = difficulty == LevelDifficulty::SuperHard;
        caption = isSuperHard ? "LevelType_SuperHard" : "LevelType_Hard";
        tapes = isSuperHard ? 4 : 2;
    }
    _superHardPattern->SetActive(!petLevel && difficulty == LevelDifficulty::SuperHard);
    for (std::size_t i = 0; i < _tapes.size(); ++i)
        _tapes[i]->SetActive(tapes == 4 || (tapes == 2 && i % 3 == 0));
    _difficultyText->Owner().SetActive(*caption != 0);
    _difficultyText->Content = *caption != 0 ? _texts->GetSharedString(caption) : std::string();
    if (!petLevel || isSave)
        _backgroundImage->Picture = _difficultyColorSettings[colors].Background;
    ApplyColors(_difficultyColorSettings[colors]);
}

void LoadingScreen::ApplyColors(const DifficultyColorSettings& colors)
{
    const std::array tints = {colors.BackgroundGlow, colors.BackgroundStarGlow, colors.ShapeShadow,
                              colors.Arrow, colors.BackgroundRays};
    for (std::size_t group = 0; group < tints.size(); ++group)
        for (Engine::Image* image : _images[group])
            image->Tint = tints[group];
    for (Engine::Text* text : {&*_text, &*_footer, &*_difficultyText})
        text->Style.OutlineColor = colors.TextMaterial;
}

} // namespace Vorsk::Shared
