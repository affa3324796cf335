/*
 * Chooses, loads and drives the scene in which a level plays. SetupTheme turns the level into a
 * GameThemeType, looks up its asset, and places and initialises the theme. It has to finish before
 * play starts, because later calls use _activeTheme without a check, apart from TearDown. The
 * poster and its toaster need no theme; they take their person from the world context or fall back
 * to the onboarding character.
 */
#include "game/themes/GameThemeManager.h"

#include "core/audio/AudioService.h"
#include "economy/WorldToGameContext.h"
#include "engine/base/Errors.h"
#include "engine/base/WaitAtMost.h"
#include "engine/stage/Stage.h"
#include "game/hud/GameScreenView.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>

namespace Vorsk::Game
{

namespace
{

// By the theme that the level names.
constexpr std::array saveThemes{GameThemeType::PetSaveCrypt, GameThemeType::PetSaveBurningHouse,
                                GameThemeType::PetSaveIceWorld, GameThemeType::PetSaveFactory,
                                GameThemeType::PetSaveDarkTunnel};
// The position counts in both lists, not the enum's value: lure theme 2 is PetLurePark, whose
// value is 9. Reordering a list would send existing levels to other scenes.
constexpr std::array lureThemes{GameThemeType::PetLureDefault, GameThemeType::PetEndOfContent,
                                GameThemeType::PetLurePark};

// The limit follows the length of the list. With five save themes, 4 is the last one accepted,
// while 5 and -1 raise the error.
template <std::size_t Count>
GameThemeType At(const std::array<GameThemeType, Count>& themes, int theme)
{
    if (theme < 0 || theme >= static_cast<int>(Count))
        throw Engine::ArgumentOutOfRangeError("PetModeTheme",
                                              "There is no scene " + std::to_string(theme) + ".");
    return themes[static_cast<std::size_t>(theme)];
}

// The pointer leads into the optional itself, so it holds just as long as that value stays in
// place.
const Shared::Online::UserProfile* ToPointer(const std::optional<Shared::Online::UserProfile>& profile)
{
    return profile ? &*profile : nullptr;
}

} // namespace

const Shared::Online::PlayerAvatar GameThemeManager::OnboardingAvatar{.headId = 1,
                                                                      .skinToneId = 1,
                                                                      .hairId = 12,
                                                                      .hairColorId = 1,
                                                                      .eyeColorId = 1,
                                                                      .eyeBrowId = 1,
                                                                      .accessoryId = -1,
                                                                      .facialHairId = -1,
                                                                      .facialHairColorId = -1};

GameThemeType ChooseTheme(const Switcher::LevelConfigData& level, bool endOfContent)
{
    if (!level.ZandorMode)
        return endOfContent ? GameThemeType::SwitcherEndOfContent : GameThemeType::SwitcherDefault;
    // Comes before the switch, so PetModeTheme is not read here and cannot raise an error in
    // endless play.
    if (endOfContent)
        return GameThemeType::PetEndOfContent;
    switch (level.PetModeType)
    {
    case Switcher::ZandorModeType::Save:
        return At(saveThemes, level.PetModeTheme);
    case Switcher::ZandorModeType::Lure:
        return At(lureThemes, level.PetModeTheme);
    }
    // Reached when the mode holds a number that is none of the cases above, which an enum can do
    // after a cast.
    throw Engine::ArgumentOutOfRangeError("PetModeType", "The level neither saves nor lures a pet.");
}

// This coroutine still reads `level` and `player` after the asset has loaded, so the caller has to
// keep both alive until the task is done.
Engine::Task<> GameThemeManager::SetupTheme(const Switcher::LevelConfigData& level,
                                            const Shared::Online::UserProfile* player,
                                            std::function<void()> allowSkip, bool isReplay, bool lessThreat)
{
    // Kept for OnGameStart and OnGameEnd, which do nothing on a replay.
    _isReplay = isReplay;
    const GameThemeType type = ChooseTheme(level, _worldToGameContext->EndOfContent);
    // If a theme is listed twice, the first entry wins.
    const auto config = std::ranges::find(gameThemeConfigs, type, &GameThemeConfig::gameTheme);
    if (config == gameThemeConfigs.end())
        throw Engine::KeyNotFoundError("No scene is given for the theme " +
                                       std::to_string(static_cast<int>(type)) + ".");
    const auto look = co_await _assets->GetAsync<Engine::Template>(config->themeReference.Path);
    _activeTheme = Stage().Instantiate(look, Owner()).Get<GameTheme>();
    _activeTheme->Initialise(*_board, {.Config = level,
                                       .Target = ToPointer(_worldToGameContext->SaveLureTarget),
                                       .LocalProfile = player,
                                       .EndOfContent = _worldToGameContext->EndOfContent,
                                       .IsReplay = isReplay,
                                       .LessThreat = lessThreat,
                                       .AllowSkip = std::move(allowSkip)});
    if (level.ZandorMode)
        co_await Clock().NextFrame();
}

void GameThemeManager::TearDown()
{
    if (!_activeTheme)
        return;
    // Leave has to come first, while the theme still exists to let go of the level.
    _activeTheme->Leave();
    _activeTheme->Owner().Destroy();
}

Engine::Task<> GameThemeManager::OnGameStart()
{
    if (!_isReplay)
        co_await _activeTheme->Run(_activeTheme->OnGameStart());
}

Engine::Task<> GameThemeManager::OnGameEnd()
{
    if (!_isReplay)
        co_await _activeTheme->Run(_activeTheme->OnGameEnd());
}

void GameThemeManager::SetupToaster()
{
    Engine::Object& place = _saveToasterView->_avatarPlaceHolder->Owner();
    if (const auto& target = _worldToGameContext->SaveLureTarget)
    {
        _saveToasterView->SetPlayerName(Shared::NameOf(*target));
        _saveToasterView->SetAvatarView(_avatarFactory->GetAvatarViewUI(target->avatar, place));
        _saveToasterView->SetTeamIcon(Shared::PetTypeOf(*target));
        return;
    }
    // No team icon is set on this path, so the toaster keeps the one it has.
    _saveToasterView->SetPlayerName(OnboardingCharacter);
    _saveToasterView->SetAvatarView(_avatarFactory->GetAvatarViewUI(OnboardingAvatar, place));
}

Engine::Task<> GameThemeManager::PlayPosterAsync()
{
    SetupToaster();
    _audioService->PlayEvent(Audio::AudioEvents::OnboardingMusic);
    Engine::Object& poster = _onboardingMissingPoster->Owner();
    poster.SetActive(true);
    Engine::TimelinePlayer& story = *_onboardingMissingPoster;
    story.Play();
    // Slow readers have time. Who taps has read it, unless the tap was meant for what came before.
    const auto isRead = [&] { return story.Time() > 1 && Stage().Input.WentDown(); };
    // The last 0.3 seconds play in either case. In a story of 10 seconds a tap at second 4 jumps
    // to 9.7, and without a tap it simply runs on to there. A tap within the first second is
    // ignored.
    const float leaves = story.Duration() - 0.3f;
    if (co_await Engine::WaitAtMost(Clock(), Engine::FrameClock::Seconds(leaves), isRead))
        story.SetTime(leaves);
    // Both ways meet here. Going on earlier would stop the music and hide the poster before its
    // ending is over.
    co_await Clock().WaitUntilAsync([&] { return !story.IsPlaying(); });
    _audioService->StopEvent(Audio::AudioEvents::OnboardingMusic);
    _gameScreenView->ShowTopBar();
    _gameScreenView->ShowBottomBar();
    poster.SetActive(false);
}

} // namespace Vorsk::Game
