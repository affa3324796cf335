#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

#include <string>

namespace Engine
{
class Skeleton;
}

namespace Vorsk::Game
{

// Keeps its object at a bone of a figure, with all that hangs on it.
class BoneAnchor : public Engine::Component
{
public:
    Engine::Ref<Engine::Skeleton> Figure;
    std::string Bone;

    void OnLateUpdate() override;
};
BOOST_DESCRIBE_STRUCT(BoneAnchor, (), (Figure, Bone))

} // namespace Vorsk::Game
