/*
 * Sets the image on its own object to the bait for the team opposite the player's, anew at each
 * activation.
 */
#include "people/cards/RivalsBait.h"

#include "engine/stage/Object.h"
#include "engine/stage/interface/Image.h"
#include "people/UserProfileExtensions.h"

namespace Vorsk::Shared
{

void RivalsBait::OnActivate()
{
    Owner().Get<Engine::Image>().Picture =
        _sprites->RequestPetBaitIcon(Opposite(TeamOf(_profiles->PlayerUserProfile())));
}

} // namespace Vorsk::Shared
