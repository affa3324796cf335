/*
 * Adds up frame time and, once the sum passes spawnInterval, sends one effect from its owner's
 * place to the target's.
 */
#include "ui/effects/CanvasEffectTester.h"

namespace Vorsk::Shared
{

void CanvasEffectTester::OnUpdate()
{
    _timeElapsed += Clock().DeltaSeconds();
    if (_timeElapsed <= spawnInterval)
        return;
    _timeElapsed = 0;
    Start(_effectPlayer->SpawnAndMoveParticle(testData, Owner().WorldPosition(),
                                              targetTransform->WorldPosition(), "", {}, false));
}

} // namespace Vorsk::Shared
