/*
 * Puts the player's own profile on one side of the panel and just the opposite team's icon on the
 * other.
 */
#include "events/duel/DuelJoinPanelView.h"

#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"

namespace Vorsk::Shared
{

void DuelJoinPanelView::OnShow()
{
    GenericEventPanelView::OnShow();
    const Online::UserProfile& player = _profiles->PlayerUserProfile();
    ownAvatar->SetUserProfile(player);
    rival->SetTeamIconEnemy(Opposite(TeamOf(player)));
}

} // namespace Vorsk::Shared
