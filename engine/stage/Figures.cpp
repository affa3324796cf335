/*
 * Adds the component types for skeletons, particles and trails to the registry that the caller
 * passes in.
 */
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/Particles.h"
#include "engine/stage/Skeleton.h"
#include "engine/stage/Trail.h"

namespace Engine
{

void AddFigures(ComponentRegistry& components)
{
    components.Add<Skeleton>();
    components.Add<ParticleSystem>();
    components.Add<Trail>();
}

} // namespace Engine
