/*
 * Makes a component registry know the skeleton, particle system and trail, which are kept apart
 * from the clip and timeline players.
 */
#include "engine/stage/ComponentType.h"
#include "engine/stage/motion/Motion.h"
#include "engine/stage/motion/Particles.h"
#include "engine/stage/motion/Skeleton.h"
#include "engine/stage/motion/Trail.h"

namespace Engine
{

void AddFigures(ComponentRegistry& components)
{
    components.Add<Skeleton>();
    components.Add<ParticleSystem>();
    components.Add<Trail>();
}

} // namespace Engine
