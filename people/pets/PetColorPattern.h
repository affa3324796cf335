#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Skeleton.h"
#include "online/PlayerRecords.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>

namespace Vorsk::Shared
{

// The coat of a pet: its colours, its pattern and the nose that goes with them.
class PetColorPattern : public Engine::Component
{
public:
    Engine::Ref<Engine::Skeleton> Figure;
    Online::PetType PetType = Online::PetType::NotChosen;
    bool UsePreset = false; // wears the two below from the start on
    std::int64_t ColorId = 0;
    std::int64_t PatternId = 0;
    std::string Cut; // a skin that leaves out parts: "Portrait" is the head alone

    void SetColorAndPattern(std::int64_t colorId, std::int64_t patternId);
    void SetColorAndPattern(std::int64_t colorId, std::int64_t patternId, Engine::Skeleton* skeleton) const;
    void SetPetType(Online::PetType type) { PetType = type; }

    void OnStart() override;
};
BOOST_DESCRIBE_STRUCT(PetColorPattern, (), (Figure, PetType, UsePreset, ColorId, PatternId, Cut))

} // namespace Vorsk::Shared
