#include "levels/start/PetPanelView.h"

#include "engine/stage/Object.h"
#include "engine/stage/motion/Skeleton.h"
#include "people/IUserProfileManager.h"
#include "people/pets/PetFactory.h"

namespace Vorsk::Shared
{

using Online::PetType;

void PetPanelView::SetupPet(const Online::PlayerPet& playerPet, const Online::UserProfile& saveLureTarget,
                            Switcher::ZandorModeType mode, const std::vector<Online::UserProfile>& burnList,
                            bool winScreen, bool disabledDialog, bool endOfContent)
{
    dialoguePanelView->Owner().SetActive(!disabledDialog);
    if (!disabledDialog)
        dialoguePanelView->SetupDialogue(playerPet, saveLureTarget, _profiles->PlayerUserProfile(), mode,
                                         burnList, winScreen, endOfContent);

    const bool isCat = playerPet.type == PetType::Cat;
    const PetColorPattern& figure = _pets->SetupUIPet(playerPet, *catPetColorPattern, *dogPetColorPattern);
    figure.Figure->Play(isCat ? catStartingAnimation : dogStartingAnimation, true);
    // Cats look to the left.
    if (isCat)
        figure.Owner().LocalScale.x = -1;
}

} // namespace Vorsk::Shared
