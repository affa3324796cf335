#pragma once

#include "engine/stage/Object.h"
#include "events/RaceManagers.h"
#include "events/ladder/GenericEventPanelView.h"
#include "online/EventId.h"
#include "people/IUserProfileManager.h"
#include "people/pets/PetFactory.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

// A race in the popup in which players join it: how many levels it has, and a pet of each team. The player's
// own stands for his.
class RaceJoinPanelView : public GenericEventPanelView
{
public:
    Online::EventId eventId = Online::EventId::None;
    Engine::Ref<Engine::Object> dogPetHolder;
    Engine::Ref<Engine::Object> catPetHolder;
    Engine::Ref<Engine::LocalizedText> stageText; // of a race in stages

    void OnShow() override;
    void OnHide() override;

    void Construct(const IUserProfileManager& profiles, const PetFactory& pets,
                   const AgilityRaceManager& agilityRace, const EnduranceRaceManager& enduranceRace)
    {
        _profiles = &profiles;
        _pets = &pets;
        _agilityRace = &agilityRace;
        _enduranceRace = &enduranceRace;
    }

private:
    void SpawnPetsForJoin();

    const IUserProfileManager* _profiles = nullptr;
    const PetFactory* _pets = nullptr;
    const AgilityRaceManager* _agilityRace = nullptr;
    const EnduranceRaceManager* _enduranceRace = nullptr;
    std::vector<Engine::Ref<Engine::Object>> _spawnedPets;
};
BOOST_DESCRIBE_STRUCT(RaceJoinPanelView, (GenericEventPanelView),
                      (eventId, dogPetHolder, catPetHolder, stageText))

} // namespace Vorsk::Shared
