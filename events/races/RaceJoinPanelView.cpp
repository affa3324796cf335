/*
 * Completes the join panel of a race with the number of levels, the stage if there is a text for
 * it, and a cat and a dog. `OnShow` spawns the pets and `OnHide` destroys them.
 */
#include "events/races/RaceJoinPanelView.h"

#include "engine/stage/Rect.h"
#include "people/UserProfileExtensions.h"

#include <string>
#include <utility>

namespace Vorsk::Shared
{

using Online::PetType;

void RaceJoinPanelView::OnShow()
{
    GenericEventPanelView::OnShow();
    descriptionText->String.Arguments = {
        std::to_string(LevelsToWin(eventId, *_agilityRace, *_enduranceRace))};
    if (stageText)
        stageText->String.Arguments = {std::to_string(_agilityRace->AgilityStage),
                                       std::to_string(AgilityRaceManager::AgilityMaxStage)};
    SpawnPetsForJoin();
}

void RaceJoinPanelView::SpawnPetsForJoin()
{
    const Online::UserProfile& player = _profiles->PlayerUserProfile();
    const PetType team = TeamOf(player);
    for (const PetType type : {PetType::Cat, PetType::Dog})
    {
        // A player of the cats with a valid pet sees it in the cat's holder and a random dog in
        // the other; without a valid pet both are random.
        const bool isOwn = type == team && HasValidPet(&player);
        Engine::Object& pet = *_pets->GetUIPet(isOwn ? *player.pet : _pets->CreateRandomPet(type),
                                               type == PetType::Cat ? *catPetHolder : *dogPetHolder);
        pet.Get<Engine::Rect>().Stretch();
        _spawnedPets.push_back(pet);
    }
}

void RaceJoinPanelView::OnHide()
{
    // The exchange empties the list first, so a second `OnHide` finds nothing to destroy.
    for (const auto& pet : std::exchange(_spawnedPets, {}))
        if (pet)
            pet->Destroy();
}

} // namespace Vorsk::Shared
