#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Template.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

// A kind of figure, once for the world and once for canvases.
struct AvatarDefinition
{
    std::int64_t Type = 0;
    Engine::AssetPath<Engine::Template> World;
    Engine::AssetPath<Engine::Template> UI;
};
BOOST_DESCRIBE_STRUCT(AvatarDefinition, (), (Type, World, UI))

// content/lookups/Avatars.json
struct AvatarRegistry
{
    static constexpr std::int64_t Avatar = 1;
    static constexpr std::int64_t Nobody = 2; // of a profile without an avatar

    std::vector<AvatarDefinition> Definitions;

    // None for an unknown type.
    const AvatarDefinition* GetAvatarDefinition(std::int64_t type) const;
};
BOOST_DESCRIBE_STRUCT(AvatarRegistry, (), (Definitions))

} // namespace Vorsk::Shared
