/*
 * Builds tweens that move, turn, scale, punch and shake objects or change a plain number. The
 * public functions choose what to read and write and pass it down to MoveFrom or MoveValue, which
 * add a step function to the tweens of the stage or the owner. That function reads the start when
 * it first runs and computes each later value afresh from start and progress, so rounding does not
 * pile up. Two tweens on the same value therefore overwrite one another, while tweens on different
 * local axes can run together.
 */
#include "engine/stage/LookSeed.h"
#include "engine/stage/Object.h"
#include "engine/stage/Products.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"

#include <algorithm>
#include <cstdint>
#include <numbers>
#include <optional>
#include <random>
#include <type_traits>
#include <vector>

// The tweens that come ready-made.
namespace Engine
{

namespace
{

template <class T>
T Between(T start, T end, float progress)
{
    return start * (1 - progress) + end * progress; // exact at both ends
}

// Lets `set` move an object from what `get` answers at the start.
template <class Get, class Set>
Tween MoveFrom(Object& object, float seconds, Get get, Set set)
{
    using T = std::invoke_result_t<Get, Object&>;
    // The start stays empty until the first step, so a tween that begins late sets out from where
    // the object is then, not from where it was when the tween was made. The lambda is mutable to
    // keep it. The object is held by reference and must be there at each step.
    return object.Stage().Tweens.Add(object, seconds,
                                     [&object, start = std::optional<T>(), get, set](float progress) mutable
                                     {
                                         if (!start)
                                             start = get(object);
                                         set(object, *start, progress);
                                     });
}

// Moves what `get` answers to its end with `set`.
template <class T, class Get, class Set>
Tween Move(Object& object, T end, float seconds, Get get, Set set)
{
    return MoveFrom(object, seconds, get,
                    [=](Object& moved, T start, float progress)
                    { set(moved, Between(start, end, progress)); });
}

// Works like MoveFrom, but on a bare variable. Only a reference to it is kept, so the variable
// must live as long as the tween runs.
template <class T>
Tween MoveValue(Referable& owner, T& value, T end, float seconds)
{
    return Tweens::Of(owner).Add(owner, seconds,
                                 [&value, start = std::optional<T>(), end](float progress) mutable
                                 {
                                     if (!start)
                                         start = value;
                                     value = Between(*start, end, progress);
                                 });
}

// Writes a single axis and leaves the other two as they are, so that x and y can follow tweens
// with different times.
template <class T>
Tween Move(Object& object, Vec3f Object::*vector, float Vec3f::*axis, T end, float seconds)
{
    return Move(
        object, end, seconds, [=](Object& moved) { return moved.*vector.*axis; },
        [=](Object& moved, float value) { moved.*vector.*axis = value; });
}

Tween Move(Object& object, Vec3f Object::*vector, Vec3f end, float seconds)
{
    return Move(
        object, end, seconds, [=](Object& moved) { return moved.*vector; },
        [=](Object& moved, Vec3f value) { moved.*vector = value; });
}

Tween MoveWorldAxis(Object& object, float Vec3f::*axis, float end, float seconds)
{
    return Move(
        object, end, seconds, [=](Object& moved) { return moved.WorldPosition().*axis; },
        [=](Object& moved, float value)
        {
            // Read again at each step, so the other two axes keep what anything else has given
            // them meanwhile.
            Vec3f position = moved.WorldPosition();
            position.*axis = value;
            moved.SetWorldPosition(position);
        });
}

// How high the arc of a jump is on the way.
float ArcAt(float progress, float height, int jumps)
{
    // The whole part of this counts finished jumps, the fraction is the way through the current
    // one. Zero or fewer jumps count as one.
    const float jump = progress * static_cast<float>(std::max(jumps, 1));
    const float part = jump - std::floor(jump);
    // A parabola that is 0 at both ends of a jump and reaches the height in its middle. With 2
    // jumps and progress 0.25 the part is 0.5, and 4 * 0.5 * 0.5 gives the full height.
    return 4 * height * part * (1 - part);
}

// A sine that dies away, one half wave to a swing. With 3 swings, progress 0.5 is the bottom of
// the second: -1 * 0.5, and elasticity 0.4 makes it -0.2. At elasticity 0 the value does not go
// past the start to the other side.
float SwingAt(float progress, float swings, float elasticity)
{
    // Also holds the value at rest when the progress goes beyond 1.
    if (progress >= 1)
        return 0;
    const float wave = std::sin(progress * swings * std::numbers::pi_v<float>) * (1 - progress);
    return wave < 0 ? wave * elasticity : wave;
}

// Vibrato counts swings a second: 10 over 0.5 seconds gives 5, less one is 4. The lower limit of 1
// keeps a short punch visible. The value ends exactly at its start, since SwingAt is 0 there.
Tween Punch(Object& object, Vec3f Object::*vector, Vec3f amount, float seconds, int vibrato, float elasticity)
{
    // The last swing leads home.
    const float swings = std::max(std::floor(static_cast<float>(vibrato) * seconds) - 1, 1.0f);
    return MoveFrom(
        object, seconds, [=](Object& moved) { return moved.*vector; },
        [=](Object& moved, Vec3f start, float progress)
        { moved.*vector = start + amount * SwingAt(progress, swings, elasticity); });
}

// Where a shake goes, one place after the other: from the middle to the middle.
std::vector<Vec3f> ShakePlaces(Vec3f strength, int count, float randomness, bool fadeOut, std::uint32_t seed)
{
    std::minstd_rand random(seed);
    const auto chance = [&] { return static_cast<float>(random()) / static_cast<float>(random.max()); };
    // Randomness 90 gives 0.5. At 0 the side changes at every place and the strength is not
    // reduced by chance, which makes a regular shake.
    const float freedom = std::clamp(randomness / 180, 0.0f, 1.0f);
    Vec3f side{1, 1, 1};
    // The first and the last place are not touched by the loop and stay in the middle, so the
    // shake starts and ends at the start value.
    std::vector<Vec3f> places(static_cast<std::size_t>(count) + 1);
    for (int index = 1; index < count; ++index)
    {
        // With a count of 4 the three outer places get 0.75, 0.5 and 0.25 of the strength.
        const float fade = fadeOut ? 1 - static_cast<float>(index) / static_cast<float>(count) : 1;
        Vec3f& place = places[static_cast<std::size_t>(index)];
        for (float Vec3f::*axis : {&Vec3f::x, &Vec3f::y, &Vec3f::z})
        {
            if (chance() >= freedom)
                side.*axis = -side.*axis;
            place.*axis = strength.*axis * side.*axis * (1 - chance() * freedom) * fade;
        }
    }
    return places;
}

Tween Shake(Object& object, Vec3f Object::*vector, Vec3f strength, float seconds, int vibrato,
            float randomness, bool fadeOut)
{
    // At least 2, for one way out and one way back; with fewer there would be no outer place.
    const int count = std::max(static_cast<int>(static_cast<float>(vibrato) * seconds), 2);
    return MoveFrom(
               object, seconds, [=](Object& moved) { return moved.*vector; },
               [=, places = ShakePlaces(strength, count, randomness, fadeOut, LookSeed(object))](
                   Object& moved, Vec3f start, float progress)
               {
                   // A count of 5 at progress 0.5 gives 2.5: halfway from place 2 to place 3. Each
                   // way is eased by itself, so the tween as a whole is set to linear.
                   const float time = progress * static_cast<float>(count);
                   // At progress 1 the time equals the count, which has no next place. The limit
                   // keeps the last way, at its end.
                   const auto index = std::min(static_cast<std::size_t>(time), places.size() - 2);
                   moved.*vector = start + Between(places[index], places[index + 1],
                                                   EaseAt(Ease::InOutSine, time - static_cast<float>(index)));
               })
        .Ease(Ease::Linear);
}

// The turn about an axis, as the angles of an object.
Affine TurnAbout(Vec3f axis, float degrees)
{
    const float length = axis.Length();
    if (length == 0)
        return {};
    // The formula below needs an axis of length 1; the check above keeps the division from a zero
    // length.
    axis *= 1 / length;
    const float radians = degrees * std::numbers::pi_v<float> / 180;
    const float sine = std::sin(radians);
    const float rest = 1 - std::cos(radians);
    // Rodrigues' formula, applied to each unit vector to get the three columns of the turn. About
    // z by 90 degrees, x becomes y.
    const auto turn = [&](Vec3f unit)
    { return unit * (1 - rest) + Cross(axis, unit) * sine + axis * (Dot(axis, unit) * rest); };
    return {turn({1, 0, 0}), turn({0, 1, 0}), turn({0, 0, 1}), {}};
}

} // namespace

Tween MoveTo(Object& object, Vec3f localPosition, float seconds)
{
    return Move(object, &Object::LocalPosition, localPosition, seconds);
}

Tween MoveXTo(Object& object, float localX, float seconds)
{
    return Move(object, &Object::LocalPosition, &Vec3f::x, localX, seconds);
}

Tween MoveYTo(Object& object, float localY, float seconds)
{
    return Move(object, &Object::LocalPosition, &Vec3f::y, localY, seconds);
}

// The place is set in the world at each step, so the path stays straight there even if the parent
// moves.
Tween MoveWorldTo(Object& object, Vec3f position, float seconds)
{
    return Move(
        object, position, seconds, [](Object& moved) { return moved.WorldPosition(); },
        [](Object& moved, Vec3f value) { moved.SetWorldPosition(value); });
}

Tween MoveWorldXTo(Object& object, float x, float seconds)
{
    return MoveWorldAxis(object, &Vec3f::x, x, seconds);
}

Tween MoveWorldYTo(Object& object, float y, float seconds)
{
    return MoveWorldAxis(object, &Vec3f::y, y, seconds);
}

Tween ScaleTo(Object& object, Vec3f scale, float seconds)
{
    return Move(object, &Object::LocalScale, scale, seconds);
}

Tween ScaleTo(Object& object, float scale, float seconds)
{
    return ScaleTo(object, Vec3f{scale, scale, scale}, seconds);
}

Tween ScaleXTo(Object& object, float scale, float seconds)
{
    return Move(object, &Object::LocalScale, &Vec3f::x, scale, seconds);
}

Tween ScaleYTo(Object& object, float scale, float seconds)
{
    return Move(object, &Object::LocalScale, &Vec3f::y, scale, seconds);
}

Tween RotateTo(Object& object, Vec3f localRotation, float seconds)
{
    return MoveFrom(
        object, seconds, [](Object& moved) { return moved.LocalRotation; },
        [=](Object& moved, Vec3f start, float progress)
        {
            // The remainder picks the shorter way round for each angle: from 350 to 10 it is 20,
            // not -340. The angle then runs up to 370, and the last step writes 10 itself.
            const auto turn = [&](float from, float to)
            { return progress < 1 ? from + std::remainder(to - from, 360.0f) * progress : to; };
            moved.LocalRotation = {turn(start.x, localRotation.x), turn(start.y, localRotation.y),
                                   turn(start.z, localRotation.z)};
        });
}

// Turns by the whole angle given, unlike RotateTo: 720 degrees make two full turns. Each step
// turns the pose of the start by the angle so far.
Tween RotateBy(Object& object, Vec3f axis, float degrees, float seconds)
{
    return MoveFrom(
        object, seconds,
        [](Object& moved) {
            // Place and scale are left out, so that the product holds nothing but turns.
            return Affine::Pose({}, moved.WorldRotation(), {1, 1, 1});
        },
        [=](Object& moved, const Affine& start, float progress)
        { moved.SetWorldRotation((TurnAbout(axis, degrees * progress) * start).Rotation()); });
}

Tween JumpTo(Object& object, Vec3f localPosition, float height, int jumps, float seconds)
{
    return MoveFrom(
        object, seconds, [](Object& moved) { return moved.LocalPosition; },
        [=](Object& moved, Vec3f start, float progress)
        {
            moved.LocalPosition = Between(start, localPosition, progress);
            // The arc comes on top of the straight line. From y 0 to 2 with height 3 and one jump,
            // the middle is at 1 + 3 = 4.
            moved.LocalPosition.y += ArcAt(progress, height, jumps);
        });
}

Tween JumpWorldTo(Object& object, Vec3f position, float height, int jumps, float seconds)
{
    return MoveFrom(
        object, seconds, [](Object& moved) { return moved.WorldPosition(); },
        [=](Object& moved, Vec3f start, float progress)
        {
            // Put together in a copy, so that the object is placed once a step, with the arc
            // included.
            Vec3f place = Between(start, position, progress);
            place.y += ArcAt(progress, height, jumps);
            moved.SetWorldPosition(place);
        });
}

Tween PunchScale(Object& object, Vec3f amount, float seconds, int vibrato, float elasticity)
{
    return Punch(object, &Object::LocalScale, amount, seconds, vibrato, elasticity);
}

Tween PunchRotation(Object& object, Vec3f amount, float seconds, int vibrato, float elasticity)
{
    return Punch(object, &Object::LocalRotation, amount, seconds, vibrato, elasticity);
}

Tween ShakePosition(Object& object, Vec3f strength, float seconds, int vibrato, float randomness,
                    bool fadeOut)
{
    return Shake(object, &Object::LocalPosition, strength, seconds, vibrato, randomness, fadeOut);
}

Tween ShakeRotation(Object& object, Vec3f strength, float seconds, int vibrato, float randomness,
                    bool fadeOut)
{
    return Shake(object, &Object::LocalRotation, strength, seconds, vibrato, randomness, fadeOut);
}

Tween TweenValue(Referable& owner, float& value, float end, float seconds)
{
    return MoveValue(owner, value, end, seconds);
}

} // namespace Engine
