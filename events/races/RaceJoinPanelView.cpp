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
    const RaceOffer offer = _races->Of(eventId);
    descriptionText->String.Arguments = {std::to_string(offer.Levels)};
    if (stageText)
        stageText->String.Arguments = {std::to_string(offer.Stage), std::to_string(RaceOffer::LastStage)};
    SpawnPetsForJoin();
}

void RaceJoinPanelView::SpawnPetsForJoin()
{
    const Online::UserProfile& player = _profiles->PlayerUserProfile();
    const PetType team = TeamOf(player);
    for (const PetType type : {PetType::Cat, PetType::Dog})
    {
        const bool isOwn = type == team && HasValidPet(&player);
        Engine::Object& pet = *_pets->GetUIPet(isOwn ? *player.pet : _pets->CreateRandomPet(type),
                                               type == PetType::Cat ? *catPetHolder : *dogPetHolder);
        pet.Get<Engine::Rect>().Stretch();
        _spawnedPets.push_back(pet);
    }
}

void RaceJoinPanelView::OnHide()
{
    for (const auto& pet : std::exchange(_spawnedPets, {}))
        if (pet)
            pet->Destroy();
}

} // namespace Vorsk::Shared
