/*
 * Shows a tag with a pet's name and its owner's avatar, and takes it away again. A show request
 * marks the current tap as the pet's, while a pointer lift starts a check some frames later, which
 * closes the tag unless the pet or the avatar has claimed the tap. Both routes share the click
 * flags and _isShowing. Inject has to come before OnCreate, which connects to the injected input.
 */
#include "world/yard/InspectPetView.h"

#include "core/audio/AudioService.h"
#include "engine/base/Record.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "ui/screen/GlobalInputHandler.h"

#include <algorithm>

namespace Vorsk::World
{

void InspectPetView::OnCreate()
{
    _connections.push_back(
        _input->OnPointerUp.Connect([this](Engine::Vec3f) { Start(CloseAfterTapAsync()); }));
    _connections.push_back(avatarButton->Pressed.Connect([this] { _avatarClicked = true; }));
    _connections.push_back(avatarButton->Clicked.Connect([this] { AskForOwner(); }));
    _connections.push_back(tagButton->Clicked.Connect([this] { AskForOwner(); }));
    _connections.push_back(Stage().Screen.Resized.Connect([this] { Hide(); })); // its pet stands elsewhere
}

Engine::Task<> InspectPetView::PlayShowAsync(std::optional<Engine::Vec3f> position,
                                             Engine::Ref<Shared::PetView> pet,
                                             std::optional<Shared::PedestalColor> color,
                                             Shared::Online::UserProfile profile, bool isYourTeam)
{
    _petClicked = true; // this tap doesn't close what it opens
    if (_isShowing && _profile && Engine::RecordsEqual(profile, *_profile))
    {
        // Hide keeps the profile, so it is dropped here: CurrentUserId then gives -1, whereas
        // after a tap elsewhere it still names the last owner.
        _profile.reset();
        Hide();
        co_return;
    }
    _profile = std::move(profile);
    if (position)
        PointAt(*position);
    // The former pet steps down while _pet still refers to it. Once _pet is replaced, SetPedestal
    // would reach the new one.
    SetPedestal(Shared::PedestalColor::None);
    _pet = std::move(pet);
    if (color)
    {
        SetPedestal(*color);
        _audio->PlayEvent(_profile->pet && _profile->pet->type == Shared::Online::PetType::Cat
                              ? Audio::AudioEvents::PetSelectedHomeCat
                              : Audio::AudioEvents::PetSelectedHomeDog);
    }
    ShowProfile(isYourTeam);
    Owner().SetActive(true);
    co_await Clock().NextFrame();
    // Set a frame late, so until then a close check that runs out leaves the new tag alone.
    _isShowing = true;
}

void InspectPetView::PointAt(Engine::Vec3f position)
{
    constexpr float margin = 24;
    Owner().SetWorldPosition(position);
    const float screen = Engine::Canvas::FromScreen(Stage().Screen, Stage().Screen.Size).x;
    const float edge = tag->Width() / 2 + margin;
    // With a screen 1000 wide and a tag of 300, edge is 174. A pet at x = 100 moves the tag by 74
    // and the pointers by -74, back over the pet. The clamp needs a screen at least as wide as the
    // tag and both margins.
    const float inwards = std::clamp(position.x, edge, screen - edge) - position.x;
    tag->Owner().LocalPosition.x = inwards;
    for (const auto& pointer : pointers)
        pointer->Owner().LocalPosition.x = -inwards;
}

void InspectPetView::SetPedestal(Shared::PedestalColor color)
{
    if (_pet)
        _pet->Start(_pet->ActivePedestal(color));
}

void InspectPetView::ShowProfile(bool isYourTeam)
{
    _yourTeamToaster->SetActive(isYourTeam);
    _enemyTeamToaster->SetActive(!isYourTeam);
    _petNameText->Style.Top = _petNameText->Style.Bottom =
        isYourTeam ? _yourTeamTextColor : _enemyTeamTextColor;
    _petNameText->Content = Shared::HasValidPet(&*_profile) ? _profile->pet->name.value_or("") : "???";
    if (!Shared::HasSetupProfile(&*_profile))
        return;
    if (_avatar)
        _avatar->Owner().Destroy();
    _avatar = _avatars->GetAvatarViewUI(_profile->avatar, _avatarHolder->Owner());
}

void InspectPetView::Hide()
{
    _avatarClicked = false;
    SetPedestal(Shared::PedestalColor::None);
    _isShowing = false;
    Owner().SetActive(false);
}

void InspectPetView::AskForOwner()
{
    if (Clicked)
        Clicked(CurrentUserId());
    Hide();
}

// The pet hears of the tap in the same frames.
Engine::Task<> InspectPetView::CloseAfterTapAsync()
{
    // The lift and the pet's handler may come in either order, as the flags are read after the
    // wait.
    co_await Clock().FramesAsync(5);
    if (_isShowing && !_petClicked && !_avatarClicked)
        Hide();
    _petClicked = _avatarClicked = false; // the finger may have left the face before it was lifted
}

} // namespace Vorsk::World
