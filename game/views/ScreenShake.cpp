/*
 * Moves its object by a noise that fades out. Begin notes the place of rest, the strength and the
 * time, and OnUpdate sets the object back to rest each frame and adds a new offset while time is
 * left.
 */
#include "game/views/ScreenShake.h"

#include "core/Crc32.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

#include <array>
#include <chrono>
#include <cmath>

namespace Vorsk::Game
{

namespace
{

// Wanders between -1 and 1, on a way of its own for each channel.
float Noise(int channel, float time)
{
    const auto valueAt = [channel](float step)
    {
        // The checksum gives the same value for the same channel and step, so the noise needs no
        // memory. The remainder of 0 to 2000 becomes -1 to 1. The cast to char makes the way
        // repeat after 256 steps.
        const std::array<char, 2> key{static_cast<char>(channel), static_cast<char>(static_cast<int>(step))};
        return static_cast<float>(Core::Crc32::ComputeChecksum({key.data(), key.size()}) % 2001) / 1000 - 1;
    };
    const float step = std::floor(time);
    const float part = time - step;
    // The weight is flat at both ends, so the noise passes each whole step without a jerk.
    return std::lerp(valueAt(step), valueAt(step + 1), part * part * (3 - 2 * part));
}

} // namespace

void ScreenShake::Begin(float magnitude, float duration)
{
    // During a running shake the position holds an offset, which must not become the place of
    // rest.
    if (_timeLeft <= 0)
        _rest = Owner().LocalPosition;
    _magnitude = magnitude;
    _duration = _timeLeft = duration;
}

void ScreenShake::OnUpdate()
{
    if (Stage().Input.WentDown('q')) // to try it out
        Shake();
    if (_timeLeft <= 0)
        return;
    const float amplitude = _timeLeft / _duration * _magnitude;
    const float time = std::chrono::duration<float>(Clock().Now()).count() * Speed;
    _timeLeft -= Clock().DeltaSeconds();
    // Goes back before a new offset is added, so that offsets do not add up and the last frame
    // ends at rest.
    Owner().LocalPosition = _rest;
    if (_timeLeft > 0)
        Owner().LocalPosition += {Noise(0, time) * amplitude, Noise(1, time) * amplitude, 0};
}

} // namespace Vorsk::Game
