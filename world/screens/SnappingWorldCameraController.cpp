#include "world/screens/SnappingWorldCameraController.h"

#include "engine/stage/Object.h"

#include <cmath>

namespace Vorsk::World
{

Engine::Tween SnappingWorldCameraController::MoveToSnap(MetaScreenId id)
{
    const auto place = static_cast<float>(static_cast<int>(id) - static_cast<int>(MetaScreenId::Home));
    return Engine::TweenValue(*this, _position, place, 0.5f)
        .Ease(Engine::Ease::OutCubic)
        .OnStep([this] { OnPositionUpdate.Raise(_position); });
}

void SnappingWorldCameraController::OnLateUpdate()
{
    // The screen may have been turned meanwhile.
    Owner().LocalPosition.x = _position * 2 * _camera->Size * _camera->Aspect();
    // From there on other pages hide the world.
    if (const bool sees = std::abs(_position) < 1; sees != _camera->IsEnabled())
        _camera->SetEnabled(sees);
}

} // namespace Vorsk::World
