#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Component.h"
#include "engine/stage/Tween.h"
#include "world/screens/MetaScreenId.h"

#include <boost/describe/class.hpp>

namespace Vorsk::World
{

// Carries the world's camera from page to page, which are as far apart as the screen is wide. Home is where
// the world's middle is.
class SnappingWorldCameraController : public Engine::Component
{
public:
    // How many pages away from home it is: -2 at the shop.
    Engine::Event<float> OnPositionUpdate;

    Engine::Tween MoveToSnap(MetaScreenId id);

    void Construct(Engine::Camera& camera) { _camera = &camera; }
    void OnLateUpdate() override;

private:
    Engine::Camera* _camera = nullptr;
    float _position = 0;
};
BOOST_DESCRIBE_STRUCT(SnappingWorldCameraController, (), ())

} // namespace Vorsk::World
