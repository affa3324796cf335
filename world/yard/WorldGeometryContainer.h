#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "world/yard/PetPlace.h"
#include "world/yard/ScreenPlaces.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::World
{

class EndOfContentLureEffectController;

// What belongs to the player's team.
struct HomeViewMapper
{
    Engine::Ref<Engine::Object> Root;
    Engine::Ref<Engine::Object> Pet;
    Engine::Ref<Engine::Object> House;
    Engine::Ref<Engine::Object> Fence;
};
BOOST_DESCRIBE_STRUCT(HomeViewMapper, (), (Root, Pet, House, Fence))

// Where things are in the yard: home/Yard.
class WorldGeometryContainer : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> PlayerContainer;
    Engine::Ref<Engine::Object> WorldTypeContainer;
    Engine::Ref<ShortScreenFit> fit;              // of all of it
    Engine::Ref<Engine::Object> HousePlaceholder; // until there is a pet
    Engine::Ref<Engine::Object> nurtureStartRunTarget;
    HomeViewMapper Cat;
    HomeViewMapper Dog;
    std::vector<Engine::Ref<Engine::Object>> PetAttachmentPoints; // from the back to the front
    std::vector<Engine::Ref<PetPlace>> Places;                    // what lies at each of them
    Engine::Ref<Engine::Object> defaultEnvironment;
    Engine::Ref<Engine::Object> endOfContentEnvironment;
    Engine::Asset<Engine::Template> endOfContentLureEffectController;
    std::vector<Engine::Ref<Engine::Rect>> uiViewRects; // rise with the yard

    void TogglePetHouses(bool toggle);
    // A new one, which ends by itself.
    EndOfContentLureEffectController& GetEoCLureEffect();
    // Where pets come from and go to, at the side of the yard; outside of the picture in wide windows too.
    float RunStartX() const;
};
BOOST_DESCRIBE_STRUCT(WorldGeometryContainer, (),
                      (PlayerContainer, WorldTypeContainer, fit, HousePlaceholder, nurtureStartRunTarget, Cat,
                       Dog, PetAttachmentPoints, Places, defaultEnvironment, endOfContentEnvironment,
                       endOfContentLureEffectController, uiViewRects))

} // namespace Vorsk::World
