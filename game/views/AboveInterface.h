#pragma once

#include "engine/stage/Camera.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

// On a canvas: shows what lies below it where it would be on the board, but above the interface. So things
// fly from the board to the bars.
class AboveInterface : public Engine::Component
{
public:
    Engine::Ref<Engine::Camera> Camera;

    void OnCreate() override { OnLateUpdate(); }
    void OnLateUpdate() override;
};
BOOST_DESCRIBE_STRUCT(AboveInterface, (), (Camera))

} // namespace Vorsk::Game
