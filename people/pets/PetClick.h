#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/interface/EventSystem.h"
#include "online/PlayerRecords.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Tells when a finger leaves the pet that it has touched.
class PetClick : public Engine::Component, public Engine::IPointerTarget
{
public:
    Online::PetType PetType = Online::PetType::NotChosen;

    Engine::Event<Online::PetType> PetClicked;

    void OnPointerUp(const Engine::PointerEvent&) override { PetClicked.Raise(PetType); }
};
BOOST_DESCRIBE_STRUCT(PetClick, (), (PetType))

} // namespace Vorsk::Shared
