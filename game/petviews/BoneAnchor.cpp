#include "game/petviews/BoneAnchor.h"

#include "engine/stage/Object.h"
#include "engine/stage/motion/Skeleton.h"

namespace Vorsk::Game
{

void BoneAnchor::OnLateUpdate()
{
    Owner().SetWorldPosition(Figure->BoneWorld(Bone).Origin);
}

} // namespace Vorsk::Game
