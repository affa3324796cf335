/*
 * Prepares the info popup right before it opens, then returns the popup's own task, so a caller
 * that awaits Show waits until hideButton or something else hides the popup.
 */
#include "events/ladder/LadderEventInfoView.h"

#include "people/UserProfileExtensions.h"

#include <string>

namespace Vorsk::Shared
{

void LadderEventInfoView::OnCreate()
{
    _hidden = hideButton->AddListener([this] { popup->Hide(); });
}

Engine::Task<> LadderEventInfoView::Show()
{
    _haptics->LightHaptic();
    if (amountText)
    {
        // One number feeds both texts.
        const std::string levels = std::to_string(LevelsToWin(id, *_agilityRace, *_enduranceRace));
        amountText->Content = "x" + levels;
        firstSectionText->String.Arguments = {levels};
    }
    const Online::UserProfile& player = _profiles->PlayerUserProfile();
    if (HasValidPet(&player))
        for (const auto& token : tokenImages)
            token->Picture = _sprites->RequestPetGem(player.pet->type, false);
    return popup->ShowUntilHiddenAsync();
}

} // namespace Vorsk::Shared
