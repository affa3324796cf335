#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Clip.h"
#include "online/PlayerRecords.h"

#include <boost/describe/class.hpp>

namespace Vorsk::World
{

// The ground under a visiting pet: a cushion, and flowers while nobody is there.
class PetPlace : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> Cushion;
    Engine::Ref<Engine::Object> Flowers;
    Engine::Ref<Engine::ClipPlayer> Ceremony; // "Cat" and "Dog", in time with the pet that comes

    void SetTaken(bool isTaken);
    // The flowers make room while the pet comes running.
    void Welcome(Shared::Online::PetType type);
};
BOOST_DESCRIBE_STRUCT(PetPlace, (), (Cushion, Flowers, Ceremony))

} // namespace Vorsk::World
