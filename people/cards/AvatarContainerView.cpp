/*
 * Fills a framed avatar from one profile and styles it by team. SetUserProfile does the whole pass
 * and calls SetStyle itself; SetTeamIconEnemy has to come after it, since a new profile puts the
 * plain team icon back. The avatar view is made once, for the first profile with a face, and
 * dressed anew for later ones.
 */
#include "people/cards/AvatarContainerView.h"

#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "ui/screen/ExtensionMethods.h"

#include <string>

namespace Vorsk::Shared
{

using Online::PetType;
using Online::UserProfile;

void AvatarContainerView::SetUserProfile(const UserProfile& profile)
{
    const bool hasFace = HasSetupProfile(&profile);
    if (avatarImage)
        avatarImage->Owner().SetActive(!hasFace);
    avatarViewTransform->Owner().SetActive(hasFace);
    // Made and frozen only once; later faces go onto the same view through UpdateAvatarView.
    if (hasFace && !_avatar)
    {
        _avatar = _avatars->CreateAvatarViewUI(avatarViewTransform->Owner());
        _avatar->FreezeAtFirstFrameOfIdleAnimation();
    }
    if (hasFace)
        _avatars->UpdateAvatarView(*profile.avatar, *_avatar);

    const PetType type = PetTypeOf(profile);
    const UserProfile& own = _profiles->PlayerUserProfile();
    // While the player has no valid pet of his own, everybody gets the style of his team.
    // Otherwise a Cat player sees a Dog profile in AvatarOppositeTeam.
    SetStyle(!HasValidPet(&own) || type == PetTypeOf(own) ? UIStyleSetup::AvatarSameTeam
                                                          : UIStyleSetup::AvatarOppositeTeam);
    if (flag)
        flag->Picture = GetFlagSprite(*_assets, profile.country);
    if (teamIcon)
        teamIcon->SetSprite(type == PetType::Cat ? 0 : 1);
    if (levelText)
        levelText->Content = std::to_string(profile.level);
}

void AvatarContainerView::SetTeamIconEnemy(PetType type)
{
    teamIcon->SetSprite(type == PetType::Cat ? 2 : 3);
}

void AvatarContainerView::SetStyle(UIStyleSetup style)
{
    for (const auto& image : {frameBg, flagBg})
        if (image)
            _gradients->SetupImage(*image, style);
}

void AvatarContainerView::ToggleBurn(bool state)
{
    burnEffect->SetActive(state);
}

} // namespace Vorsk::Shared
