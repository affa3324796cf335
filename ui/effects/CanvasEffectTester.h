#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "ui/effects/CanvasEffectPlayer.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Sends an effect from its own place to another, again and again, for whoever works on how it looks.
class CanvasEffectTester : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> targetTransform;
    CanvasMovingParticleData testData;
    Engine::Ref<CanvasEffectPlayer> _effectPlayer;
    float spawnInterval = 1;

    void OnUpdate() override;

private:
    float _timeElapsed = 0;
};
BOOST_DESCRIBE_STRUCT(CanvasEffectTester, (), (targetTransform, testData, _effectPlayer, spawnInterval))

} // namespace Vorsk::Shared
