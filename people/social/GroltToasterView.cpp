/*
 * Shows another player's avatar beside a pet icon, and tells on a touch what has happened. Inject
 * comes first, then Setup, then Show, because the laugh needs the avatar that Setup makes. The
 * first touch starts TellAsync, which opens a span of four seconds in which a second touch raises
 * OnProfileClicked.
 */
#include "people/social/GroltToasterView.h"

#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"

#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;
using Online::PetType;

void GroltToasterView::OnCreate()
{
    _clicked = buttonView->AddListener([this] { OnButtonClicked(); });
}

void GroltToasterView::Setup(Online::UserProfile userProfile)
{
    _userProfile = std::move(userProfile);
    const auto& own = _profiles->PlayerUserProfile().pet;
    // If the other player has no pet, a cat stands in; if the player has none, NotChosen is
    // passed.
    petIcon->Picture = _sprites->RequestPetIcon(_userProfile.pet ? _userProfile.pet->type : PetType::Cat,
                                                own ? own->type : PetType::NotChosen);
    SetWords();
    if (!_userProfile.avatar)
        return;
    if (_avatar)
        _avatars->UpdateAvatarView(*_userProfile.avatar, *_avatar);
    else
        _avatar = _avatars->GetAvatarViewUI(_userProfile.avatar, avatarPlaceHolder->Owner());
    _avatar->FreezeAtFirstFrameOfIdleAnimation();
}

void GroltToasterView::SetWords()
{
    const auto& own = _profiles->PlayerUserProfile().pet;
    groltText->Content = swipeText->Content = _texts->GetMetaString(
        "HomeScreen_GroltNotification", {NameOf(_userProfile), own ? own->name.value_or("") : ""});
}

Engine::Task<> GroltToasterView::ShowAsync(bool animate)
{
    Owner().SetActive(true);
    if (!animate)
        co_return;
    // Runs beside the entrance and is not waited for: Show ends with the clip, while the laugh
    // goes on for 3.25 s in all.
    Start(TauntAsync());
    co_await anim->PlayAndWaitAsync("GroltToaster_Appears");
}

Engine::Task<> GroltToasterView::TauntAsync()
{
    if (!_avatar)
        co_return;
    co_await Clock().DelayAsync(250ms);
    _avatar->Start(_avatar->PlayAnimationAsync(AvatarViewAnimation::SmirkLaugh, false, true));
    co_await Clock().DelayAsync(3s);
    _avatar->FreezeAtFirstFrameOfIdleAnimation();
}

// Whenever it comes, also with its page, it is without words.
void GroltToasterView::OnActivate()
{
    // Set to its end at once, the clip leaves its last frame without being seen to play.
    anim->Play("GroltToaster_OUT");
    anim->SetTime(anim->Length("GroltToaster_OUT"));
}

void GroltToasterView::OnDeactivate()
{
    // The telling may end before it takes the flag back itself, so that is done here.
    _telling.End();
    _canClickForProfile = false;
}

void GroltToasterView::OnButtonClicked()
{
    if (DisableInput)
        return;
    // Read and cleared in one step, so one telling leads to the profile once. A third touch does
    // nothing while the telling still runs.
    if (std::exchange(_canClickForProfile, false))
        OnProfileClicked.Raise(_userProfile);
    else if (_telling.IsEmpty())
        _telling.Start(TellAsync());
}

Engine::Task<> GroltToasterView::TellAsync()
{
    SetWords(); // the pet may have got another name since
    co_await anim->PlayAndWaitAsync("GroltToaster_IN");
    _canClickForProfile = true;
    co_await Clock().DelayAsync(4s);
    _canClickForProfile = false;
    anim->Play("GroltToaster_OUT");
    // Keeps _telling busy a moment longer, so a touch just as the words go does not start it anew.
    co_await Clock().DelayAsync(100ms);
}

} // namespace Vorsk::Shared
