/*
 * Takes the bot through the world screen and into the next level. PlayAsync completes the player's
 * profile, prepares the play popup and then presses its play button. The other methods tell about
 * the current level or move the progression. The two questions about a level's kind load its data
 * anew through LoadLevel each time.
 */
#include "developer/bots/MetaBotController.h"

#include "core/Debug.h"
#include "engine/stage/Stage.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/LevelRuntimeManager.h"
#include "levels/start/PlayPopupController.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"

#include <chrono>
#include <exception>

namespace Vorsk::Developer
{

using namespace std::chrono_literals;

// Fills in only what is absent, so a profile that already has a pet and an avatar stays as it is.
Engine::Task<> MetaBotController::SetupProfileAsync()
{
    const Shared::Online::UserProfile& player = _with.Profiles.PlayerUserProfile();
    if (!Shared::HasValidPet(&player))
        co_await _with.Profiles.SavePet({.name = "BotPet", .type = Shared::Online::PetType::Cat});
    if (!Shared::HasSetupProfile(&player))
        _with.Profiles.SaveAvatar("Robin", {});
}

// The order counts: the profile is complete before the popup is touched, and the listeners to the
// progression are dropped just before the click, so they hear nothing of what it sets off. The
// wait runs on the clock whose TimeScale the -speed option sets.
Engine::Task<> MetaBotController::PlayAsync()
{
    co_await SetupProfileAsync();
    _with.PlayPopup.Context().CousinsAvailable.clear();
    co_await _with.Stage.Clock.DelayAsync(500ms);
    _with.Progression.OnLevelProgressionUpdated.Clear();
    _with.PlayPopup.PlayClicked();
}

// An exception while loading is logged and becomes an empty result, so for a level that can't be
// read both IsPetLevel and IsTutorial answer false.
std::optional<Switcher::LevelData> MetaBotController::LoadLevel() const
{
    try
    {
        return _with.Levels.LoadFromProgression(_with.Progression.CurrentLevel());
    }
    catch (const std::exception&)
    {
        Debug::LogException(std::current_exception());
        return std::nullopt;
    }
}

bool MetaBotController::IsPetLevel() const
{
    const std::optional<Switcher::LevelData> level = LoadLevel();
    return level && level->Config->ZandorMode;
}

// A tutorial configuration without steps doesn't count as a tutorial.
bool MetaBotController::IsTutorial() const
{
    const std::optional<Switcher::LevelData> level = LoadLevel();
    return level && level->TutorialConfig && !level->TutorialConfig->TutorialSteps.empty();
}

std::int32_t MetaBotController::GetCurrentLevel() const
{
    return _with.Progression.CurrentLevel();
}

// Level numbers begin at 1 here, not at 0.
void MetaBotController::ResetLevel()
{
    _with.Progression.SetCurrentLevel(1);
}

// Doesn't compare with GetAmountOfLevels, so a caller that must stop at the last level checks that
// itself.
void MetaBotController::BumpCurrentLevel()
{
    _with.Progression.SetCurrentLevel(_with.Progression.CurrentLevel() + 1);
}

std::int32_t MetaBotController::GetAmountOfLevels() const
{
    return _with.LevelRuntime.GetNumberOfLevels();
}

} // namespace Vorsk::Developer
