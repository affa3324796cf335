#include "engine/stage/Tween.h"

#include "core/Easing.h"
#include "engine/stage/Guard.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <optional>

namespace Engine
{

namespace
{

void CallGuarded(const std::function<void()>& callback)
{
    if (callback)
        Guard(callback);
}

template <class T>
T Between(T start, T end, float progress)
{
    return start + (end - start) * progress;
}

// Moves what `get` answers to its end with `set`.
template <class T, class Get, class Set>
Tween Move(Object& object, T end, float seconds, Get get, Set set)
{
    return object.Stage().Tweens.Add(
        object, seconds,
        [&object, start = std::optional<T>(), end, get, set](float progress) mutable
        {
            if (!start)
                start = get(object);
            set(object, Between(*start, end, progress));
        });
}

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
            Vec3f position = moved.WorldPosition();
            position.*axis = value;
            moved.SetWorldPosition(position);
        });
}

} // namespace

float EaseAt(Ease ease, float progress)
{
    using namespace Vorsk::Core::Easing;
    constexpr float overshoot = 0.45f; // by a tenth of the way
    switch (ease)
    {
    case Ease::Linear:
        return progress;
    case Ease::InQuad:
        return EaseQuadratic(progress, EasingMode::EaseIn);
    case Ease::OutQuad:
        return EaseQuadratic(progress, EasingMode::EaseOut);
    case Ease::InOutQuad:
        return EaseQuadratic(progress, EasingMode::EaseInOut);
    case Ease::InCubic:
        return EaseCubic(progress, EasingMode::EaseIn);
    case Ease::OutCubic:
        return EaseCubic(progress, EasingMode::EaseOut);
    case Ease::InOutCubic:
        return EaseCubic(progress, EasingMode::EaseInOut);
    case Ease::InSine:
        return EaseSine(progress, EasingMode::EaseIn);
    case Ease::OutSine:
        return EaseSine(progress, EasingMode::EaseOut);
    case Ease::InOutSine:
        return EaseSine(progress, EasingMode::EaseInOut);
    case Ease::InBack:
        return EaseBack(progress, overshoot, EasingMode::EaseIn);
    case Ease::OutBack:
        return EaseBack(progress, overshoot, EasingMode::EaseOut);
    }
    return progress;
}

Tween& Tween::Ease(Engine::Ease ease)
{
    _state->Ease = ease;
    return *this;
}

Tween& Tween::After(float seconds)
{
    _state->Delay = seconds;
    return *this;
}

Tween& Tween::OnStep(std::function<void()> callback)
{
    _state->Stepped = std::move(callback);
    return *this;
}

Tween& Tween::OnComplete(std::function<void()> callback)
{
    _state->Completed = std::move(callback);
    return *this;
}

Tween& Tween::OnKill(std::function<void()> callback)
{
    _state->Killed = std::move(callback);
    return *this;
}

void Tween::Kill()
{
    if (const auto state = _state; state->IsPlaying)
        state->End();
}

void Tween::Finish()
{
    if (const auto state = _state; state->IsPlaying)
        state->Complete();
}

bool Tween::IsPlaying() const
{
    return _state->IsPlaying && _state->Target;
}

void Tween::State::Advance(float seconds)
{
    Elapsed += seconds;
    const float time = Elapsed - Delay;
    if (time < 0)
        return;
    if (time >= Seconds)
        return Complete();
    Move(EaseAt(Ease, time / Seconds));
    CallGuarded(Stepped);
}

void Tween::State::Complete()
{
    IsPlaying = false; // a callback that kills or finishes it again changes nothing
    if (Target)
    {
        Move(1);
        CallGuarded(Stepped);
        CallGuarded(Completed);
    }
    End();
}

void Tween::State::End()
{
    IsPlaying = false;
    if (Target)
        CallGuarded(Killed);
    Ended.Complete();
}

Tween Tweens::Add(Referable& target, float seconds, Tween::Step move)
{
    auto state = std::make_shared<Tween::State>();
    state->Target = target;
    state->Seconds = seconds;
    state->Move = std::move(move);
    _playing.push_back(state);
    return Tween(std::move(state));
}

void Tweens::Kill(Referable& target)
{
    for (std::size_t index = 0; index < _playing.size(); ++index)
        if (const auto tween = _playing[index]; tween->IsPlaying && tween->Target == &target)
            tween->End();
}

void Tweens::Finish(Referable& target)
{
    for (std::size_t index = 0; index < _playing.size(); ++index)
        if (const auto tween = _playing[index]; tween->IsPlaying && tween->Target == &target)
            tween->Complete();
}

void Tweens::Advance(float seconds)
{
    const std::size_t count = _playing.size();
    for (std::size_t index = 0; index < count; ++index)
    {
        const auto tween = _playing[index];
        if (!tween->IsPlaying)
            continue;
        if (tween->Target)
            Guard([&] { tween->Advance(seconds); });
        else
            tween->End();
    }
    std::erase_if(_playing, [](const auto& tween) { return !tween->IsPlaying; });
}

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
    return Move(object, &Object::LocalRotation, localRotation, seconds);
}

void KillTweens(Object& object)
{
    object.Stage().Tweens.Kill(object);
}

void FinishTweens(Object& object)
{
    object.Stage().Tweens.Finish(object);
}

} // namespace Engine
