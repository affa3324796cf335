/*
 * Adds the effect player, its tester, the particle kinds and the row of reward places to the
 * registry that the caller passes in.
 */
#include "ui/effects/Registration.h"

#include "engine/stage/ComponentType.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/effects/CanvasEffectTester.h"

namespace Vorsk::Shared
{

void AddCanvasEffects(Engine::ComponentRegistry& components)
{
    components.Add<CanvasEffectPlayer>();
    components.Add<CanvasEffectTester>();
    components.Add<CanvasParticle>();
    components.Add<MultiplierParticle>();
    components.Add<TextCanvasParticle>();
    components.Add<RewardSequenceFitter>();
}

} // namespace Vorsk::Shared
