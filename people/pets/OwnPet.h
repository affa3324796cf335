#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "events/PetWhereabouts.h"
#include "people/IUserProfileManager.h"
#include "people/pets/PetFactory.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// The player's own pet, as it looks now; a cat until there is one, and nothing while it is away:
// people/pets/OwnPet.
class OwnPet : public Engine::Component
{
public:
    Engine::Ref<PetColorPattern> Cat;
    Engine::Ref<PetColorPattern> Dog;

    void Construct(const IUserProfileManager& profiles, const PetFactory& pets,
                   const PetWhereabouts& whereabouts)
    {
        _profiles = &profiles;
        _pets = &pets;
        _whereabouts = &whereabouts;
    }
    void OnActivate() override;

private:
    void Dress();

    const IUserProfileManager* _profiles = nullptr;
    const PetFactory* _pets = nullptr;
    const PetWhereabouts* _whereabouts = nullptr;
    Engine::Connection _changed;
};
BOOST_DESCRIBE_STRUCT(OwnPet, (), (Cat, Dog))

} // namespace Vorsk::Shared
