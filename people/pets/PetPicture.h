#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// A pet on a canvas: as large as its rectangle allows, with its feet on the lower edge.
class PetPicture : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> Figure;
    Engine::Vec2f Room{360, 350}; // that the figure takes at its own size

    void OnLayout() override;
};
BOOST_DESCRIBE_STRUCT(PetPicture, (), (Figure, Room))

} // namespace Vorsk::Shared
