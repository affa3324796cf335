#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

// Shakes its object, and with it the whole board. The shake fades, and the object comes back to exactly where
// it was.
class ScreenShake : public Engine::Component
{
public:
    float ShakeDuration = 0.5f; // seconds
    float ShakeMagnitude = 0.7f;
    float Speed = 1; // how often it changes its direction

    // A new shake takes the place of the present one.
    void Shake() { Begin(ShakeMagnitude, ShakeDuration); }
    void SmallShake() { Begin(0.055f, 0.38f); }
    void BigShake() { Begin(0.5f, 0.35f); }
    void HammerShake() { Begin(0.15f, 0.35f); }

    void OnUpdate() override;

private:
    void Begin(float magnitude, float duration);

    Engine::Vec3f _rest;
    float _timeLeft = 0;
    float _duration = 0;
    float _magnitude = 0;
};
BOOST_DESCRIBE_STRUCT(ScreenShake, (), (ShakeDuration, ShakeMagnitude, Speed))

} // namespace Vorsk::Game
