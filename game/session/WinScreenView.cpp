/*
 * Fills and plays the screen that closes a won level. Creation hooks up the play button; Show then
 * sets the title, coins and pet panel from one WonLevel before it starts the animation. Title and
 * panel both rely on FindMode to tell a saved pet from a lured one, so they agree. A click goes
 * out through OnContinueClicked, and hiding the screen is left to whoever listens.
 */
#include "game/session/WinScreenView.h"

#include "analytics/events/Meta.h"
#include "events/PetWhereabouts.h"
#include "people/IUserProfileManager.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/ExtensionMethods.h"

#include <vector>

namespace Vorsk::Game
{

using Switcher::ZandorModeType;

void WinScreenView::OnCreate()
{
    _clicked = playButton->AddListenerOnce(
        [this]
        {
            _meta->UiInteraction("WinScreenView", "Closed");
            OnContinueClicked.Raise();
        });
}

void WinScreenView::Show(const WonLevel& level)
{
    _meta->UiInteraction("WinScreenView", "Opened");
    Owner().SetActive(true);
    Title->Content = ChooseTitle(level);
    winIcon->SetActive(level.EndOfContent);
    Coins->Content = "+" + Shared::WithThousandsApart(level.CoinAmount);
    ShowPet(level);
    Start(PlayAsync(level.PetEnable, level.WillGainExtraHeart));
}

std::string WinScreenView::ChooseTitle(const WonLevel& level) const
{
    if (!level.PetEnable)
        return _texts->GetCoreString("WinScreen_Title");
    return _texts->GetCoreString(FindMode(level) == ZandorModeType::Lure ? "WinScreen_LuredTitle"
                                                                         : "WinScreen_SavedTitle");
}

// In endless play the player's own pet may have come home.
ZandorModeType WinScreenView::FindMode(const WonLevel& level) const
{
    // With both endless play and a target, the ids decide and PetModeType is ignored: the player's
    // own id gives Save, anyone else's gives Lure.
    if (!level.EndOfContent || !level.SaveLureTarget)
        return level.PetModeType;
    return level.SaveLureTarget->id == _profiles->PlayerUserProfile().id ? ZandorModeType::Save
                                                                         : ZandorModeType::Lure;
}

// The one that the level was about, with its owner, or else the player's own, if nobody has lured it away.
void WinScreenView::ShowPet(const WonLevel& level)
{
    const bool isAboutPet = level.PetEnable && level.SaveLureTarget && level.SaveLureTarget->pet;
    const Shared::Online::UserProfile& owner =
        isAboutPet ? *level.SaveLureTarget : _profiles->PlayerUserProfile();
    // A profile without a pet is shown with a dog, so the panel has something to set up.
    const Shared::Online::PlayerPet pet =
        owner.pet.value_or(Shared::Online::PlayerPet{.type = Shared::Online::PetType::Dog});
    const std::vector<Shared::Online::UserProfile> wanted(level.IsRevenge ? 1 : 0, owner);
    petPanel->SetupPet(pet, owner, FindMode(level), wanted, true, !isAboutPet || level.DisabledDialog,
                       level.EndOfContent);
    // The panel is hidden in one case: the level had no pet to show and the player's own is away.
    petPanel->Owner().SetActive(isAboutPet || !_whereabouts->IsAway());
    if (level.WillGainExtraHeart)
        petPanel->SetupFriendPetSavedDialogue(pet.name.value_or(""));
}

Engine::Task<> WinScreenView::PlayAsync(bool withPet, bool withHeart)
{
    // Without a pet the confetti flies from the start. With one it waits until the entry clip has
    // ended.
    Confetti->SetActive(!withPet);
    co_await screenAnimation->PlayAndWaitAsync(withPet ? petIn : normalIn);
    if (withHeart)
        petPanel->AnimateExtraLife();
    Confetti->SetActive(true);
}

} // namespace Vorsk::Game
