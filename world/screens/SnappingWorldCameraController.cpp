#include "world/screens/SnappingWorldCameraController.h"

#include "engine/stage/Object.h"

namespace Vorsk::Shared
{

Engine::Tween SnappingWorldCameraController::MoveToSnap(MetaScreenId id)
{
    const auto place = static_cast<float>(static_cast<int>(id) - static_cast<int>(MetaScreenId::Home));
    return Engine::TweenValue(*this, _position, place, 0.5f)
        .Ease(Engine::Ease::OutCubic)
        .OnStep([this] { OnPositionUpdate.Raise(_position); });
}

// The screen may have been turned meanwhile.
void SnappingWorldCameraController::OnLateUpdate()
{
    Owner().LocalPosition.x = _position * 2 * _camera->Size * _camera->Aspect();
}

} // namespace Vorsk::Shared
