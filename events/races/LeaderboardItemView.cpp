/*
 * Fills one row of a ranking with a player's place, name, points, avatar and flag. Setup
 * overwrites what the row showed before, so the same row can serve another player. Colours and
 * pictures depend on three things: the place, whether it is the local user, and whether the team
 * is the same.
 */
#include "events/races/LeaderboardItemView.h"

#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "ui/lookups/UIFontMaterialLookup.h"
#include "ui/screen/ExtensionMethods.h"

#include <algorithm>
#include <string>

namespace Vorsk::Shared
{

namespace
{

// Counts from 0; every index outside the first three gets blue.
UIColorTypes ColorOf(int index)
{
    switch (index)
    {
    case 0:
        return UIColorTypes::Gold;
    case 1:
        return UIColorTypes::Silver;
    case 2:
        return UIColorTypes::Bronze;
    default:
        return UIColorTypes::Blue;
    }
}

} // namespace

void LeaderboardItemView::Setup(int index, const Online::UserProfile& profile, std::int64_t value)
{
    const bool isSelf = profile.id == _profiles->LocalUserId();
    if (avatarBg)
        _gradients->SetupImage(*avatarBg, TeamOf(profile) == TeamOf(_profiles->PlayerUserProfile())
                                              ? UIStyleSetup::AvatarSameTeam
                                              : UIStyleSetup::AvatarOppositeTeam);
    placement->Content = std::to_string(index + 1);
    placement->Style.OutlineColor = _fontMaterials->uiFontMaterials.at(ColorOf(index)).OutlineColor;
    amount->Content = WithThousandsApart(value);
    profileName->Content = profile.name.value_or("");
    // With 4 pictures, index 7 takes entry 3. The list must not be empty, as size() - 1 would wrap
    // around.
    badgeIcon->Picture = badgeBackgrounds[std::min<std::size_t>(index, badgeBackgrounds.size() - 1)];

    // Without this the avatar of the previous player would stay beneath the new one.
    avatarTransform->DestroyChildren();
    AvatarView& avatar = _avatars->GetAvatarViewUI(profile.avatar, *avatarTransform);
    avatar.Owner().LocalPosition = {0, -10, 0};
    avatar.DisableRaycast();

    background->Picture = isSelf ? selfBackground : normalBackground;
    trophyBg->Picture = isSelf ? selfTrophyAmount : normalTrophyAmount;
    // Leaves the method, so whatever does not concern the flag has to be set above.
    if (!flagImage)
        return;
    flagBoarder->Picture = isSelf ? selfFlagBorder : noramlFlagBorder;
    flagImage->Picture = GetFlagSprite(*_assets, profile.country);
}

} // namespace Vorsk::Shared
