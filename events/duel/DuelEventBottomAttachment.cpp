/*
 * Fills a panel with the data of the current duel: both avatars, the opponent's name and the
 * moves.
 */
#include "events/duel/DuelEventBottomAttachment.h"

#include "events/DuelEventManager.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"

#include <string>

namespace Vorsk::Shared
{

void DuelEventBottomAttachment::Show()
{
    Owner().SetActive(true);
    const auto duel = _duels->GetDuelData();
    // Without an opponent the object is already active but keeps its former content.
    if (!duel || !duel->Opponent)
        return;
    const Online::UserProfile& opponent = *duel->Opponent;
    ownAvatar->SetUserProfile(_profiles->PlayerUserProfile());
    avatarContainer->SetUserProfile(opponent);
    avatarContainer->SetTeamIconEnemy(TeamOf(opponent));
    playerName->Content = opponent.name.value_or("");
    moves->String.Arguments = {std::to_string(duel->Moves)};
    // The avatar view may be missing, and then the taunt is left out.
    if (AvatarView* figure = avatarContainer->Avatar())
        figure->Start(figure->PlayAnimationAsync(AvatarViewAnimation::Taunt, true, false));
}

} // namespace Vorsk::Shared
