/*
 * Runs one tutorial from start to end: it fills in the pet, darkens the screen, waits for a click
 * and clears up again. ShowAsync sets the order, and Fill prepares texts and pictures while the
 * view is not yet switched on. The dimmer and the play button belong to others, so both are given
 * back before the task ends.
 */
#include "events/ladder/EventTutorialView.h"

#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "levels/start/PlayButtonView.h"
#include "people/IUserProfileManager.h"
#include "people/KnownPets.h"
#include "people/UserProfileExtensions.h"
#include "people/pets/PetAnimator.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/AboveDimmer.h"

#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

Engine::Task<> EventTutorialView::ShowAsync(bool forcePressPlay, StateLock stateLock)
{
    co_await Clock().DelayAsync(500ms);
    Fill();
    Owner().SetActive(true);
    _dimmer->AttachAsChild(Owner());
    Start(_dimmer->EnableDimmer(false));
    co_await Stage().RealClock.DelayAsync(1s); // also for who has hurried what came before

    if (forcePressPlay)
        _dimmer->AttachAsChild(_playButton->Owner());
    {
        // Input is enabled for this scope alone. The braces end it right after the click, before
        // the dimmer fades.
        const DeferredAction open = _toggler->EnableInput(stateLock);
        co_await AwaitClick(forcePressPlay ? *_playButton : *tapToContinueButton);
    }
    if (forcePressPlay)
        _dimmer->Detach(_playButton->Owner()); // it stays on the screen
    Start(_dimmer->DisableDimmer(true));
    Owner().SetActive(false); // the dimmer may put it back before the time is over
    co_await Clock().DelayAsync(300ms);
}

void EventTutorialView::Fill()
{
    const Online::UserProfile& player = _profiles->PlayerUserProfile();
    // Without a valid pet the texts and pictures stay as they were, and the tutorial is shown all
    // the same.
    if (!HasValidPet(&player))
        return;
    const Online::PetType own = PetTypeOf(player);
    // The first pet to lure is another player's.
    const Online::PlayerPet pet =
        id == FeatureId::FirstLure ? *_profiles->GetPlayerNemesisProfile(own).pet : *player.pet;
    const std::string name =
        _texts->GetSharedString(std::string("Name_").append(Engine::EnumName(KnownPetType(pet.type))));
    topTextLocalizeEvent->String.Arguments = bottomTextLocalizeEvent->String.Arguments = {name};
    // Follows the pet in the pictures: the opposite team for FirstLure, otherwise the player's
    // own.
    if (petTeamIcon)
        petTeamIcon->Picture = _sprites->RequestEventPetIcon(id == FeatureId::FirstLure ? Opposite(own) : own,
                                                             own, Online::EventId::Nurture);

    // Removes the pets of an earlier showing, which would otherwise remain under the new ones. The
    // exchange also empties _petViews, so no reference to a destroyed view is left in it.
    for (const auto& old : std::exchange(_petViews, {}))
        if (old)
            old->Destroy();
    // Two separate views of the same pet, one for each picture. Either may be null, hence the
    // checks below.
    _petViews = {_pets->GetUIPet(pet, *petPlaceHolder1), _pets->GetUIPet(pet, *petPlaceHolder2)};
    for (const auto& view : _petViews)
        if (view)
            view->Get<Engine::Rect>().Stretch();
    // Just the first picture gets this animation.
    if (id == FeatureId::FirstFeeding && _petViews[0])
        if (auto* animator = _petViews[0]->FindInTree<PetAnimator>())
            animator->SetTrigger(PetAnimationTrigger::MetaIdle2);
}

} // namespace Vorsk::Shared
