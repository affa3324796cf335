/*
 * Fills and hides the toaster. An avatar view that is handed in moves under the placeholder and
 * belongs to the toaster from then on: it is destroyed when another takes its place or when the
 * toaster hides.
 */
#include "ui/views/SaveToasterView.h"

namespace Vorsk::World
{

void SaveToasterView::SetAvatarView(Shared::AvatarView& avatarView)
{
    // Setting the same view again must not destroy it, as it is used right below.
    if (_avatarView.Get() != &avatarView)
        RemoveAvatar();
    _avatarView = avatarView;
    Engine::Object& avatar = avatarView.Owner();
    avatar.LocalScale = {1, 1, 1};
    avatar.SetParent(_avatarPlaceHolder->Owner(), Engine::Keep::Local);
    avatar.Get<Engine::Rect>().Stretch();
}

void SaveToasterView::RemoveAvatar()
{
    if (_avatarView)
        _avatarView->Owner().Destroy();
}

void SaveToasterView::SetTeamIcon(Shared::Online::PetType petType)
{
    const bool isCat = petType == Shared::Online::PetType::Cat;
    _teamCatIcon->SetActive(isCat);
    _teamDogIcon->SetActive(!isCat);
}

void SaveToasterView::Hide()
{
    Owner().SetActive(false);
    RemoveAvatar();
}

} // namespace Vorsk::World
