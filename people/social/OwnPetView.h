#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "people/IUserProfileManager.h"
#include "people/pets/PetFactory.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// The player's own pet keeps him company here.
class OwnPetView : public Engine::Component
{
public:
    void Construct(const PetFactory& pets, const IUserProfileManager& profiles)
    {
        _pets = &pets;
        _profiles = &profiles;
    }

    // It may have another coat since the last time.
    void OnActivate() override
    {
        if (_pet)
            _pet->Destroy();
        if (const auto& pet = _profiles->PlayerUserProfile().pet)
            _pet = _pets->GetUIPet(*pet, Owner());
        if (_pet)
            _pet->Get<Engine::Rect>().Stretch();
    }

private:
    const PetFactory* _pets = nullptr;
    const IUserProfileManager* _profiles = nullptr;
    Engine::Ref<Engine::Object> _pet;
};
BOOST_DESCRIBE_STRUCT(OwnPetView, (), ())

} // namespace Vorsk::Shared
