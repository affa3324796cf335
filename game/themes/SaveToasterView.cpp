/*
 * Shows an avatar and a team icon, and owns the avatar it is given: the figure is destroyed when
 * another takes its place or the view hides.
 */
#include "game/themes/SaveToasterView.h"

namespace Vorsk::Game
{

void SaveToasterView::SetAvatarView(Shared::AvatarView& avatarView)
{
    if (_avatarView)
        _avatarView->Owner().Destroy();
    _avatarView = avatarView;
    Engine::Object& figure = avatarView.Owner();
    figure.LocalScale = {1, 1, 1};
    figure.SetParent(_avatarPlaceHolder->Owner(), Engine::Keep::Local);
    figure.Get<Engine::Rect>().Stretch();
}

void SaveToasterView::SetTeamIcon(Shared::Online::PetType petType)
{
    // Whatever isn't a cat, NotChosen included, shows the dog.
    const bool isCat = petType == Shared::Online::PetType::Cat;
    _teamCatIcon->SetActive(isCat);
    _teamDogIcon->SetActive(!isCat);
}

void SaveToasterView::Hide()
{
    Owner().SetActive(false);
    if (_avatarView)
        _avatarView->Owner().Destroy();
}

} // namespace Vorsk::Game
