/*
 * Steps the tweens of a stage. Handles and the list in Tweens share one state for each tween, so
 * settings made through a handle reach the tween that is stepped. Advance moves the value and
 * leads to Complete when the time is over; Complete, Kill and the death of a target all come to
 * End, which releases the waiters. Callbacks may add, kill or finish tweens meanwhile, so the
 * playing flag is cleared before the closing callbacks run.
 */
#include "engine/stage/Tween.h"

#include "engine/base/Easing.h"
#include "engine/base/Guard.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

#include <vector>

namespace Engine
{

namespace
{

void CallGuarded(const std::function<void()>& callback)
{
    // Calling an empty std::function would throw, and most callbacks may be left unset.
    if (callback)
        Guard(callback);
}

} // namespace

float EaseAt(Ease ease, float progress)
{
    using namespace Easing;
    using enum EasingMode;
    struct Curve
    {
        float (*At)(float, EasingMode);
        EasingMode Mode;
    };
    constexpr auto straight = [](float t, EasingMode) { return t; };
    // Goes too far by a tenth of the way.
    constexpr auto back = [](float t, EasingMode mode) { return EaseBack(t, 0.45f, mode); };
    // In the order of Ease.
    static constexpr Curve curves[] = {
        {straight, EaseIn},  {EaseQuadratic, EaseIn}, {EaseQuadratic, EaseOut}, {EaseQuadratic, EaseInOut},
        {EaseCubic, EaseIn}, {EaseCubic, EaseOut},    {EaseCubic, EaseInOut},   {EaseSine, EaseIn},
        {EaseSine, EaseOut}, {EaseSine, EaseInOut},   {back, EaseIn},           {back, EaseOut},
    };
    // The value of the enumerator is the index, so a new one needs its curve at the same place:
    // OutBack is 11, the last of 12 entries.
    const Curve& curve = curves[static_cast<std::size_t>(ease)];
    return curve.At(progress, curve.Mode);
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
    // The copy keeps the state alive should a callback drop the handle that this was called on.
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
    // After the death of the target the flag stays set until the next step, so both are asked.
    return _state->IsPlaying && _state->Target;
}

void Tween::State::Advance(float seconds)
{
    if (!Target)
        return End();
    Elapsed += seconds;
    // With a delay of 0.2 and a length of 0.5 seconds, 0.3 elapsed seconds give a time of 0.1 and
    // a progress of 0.2.
    const float time = Elapsed - Delay;
    if (time < 0)
        return;
    // A length of 0 seconds also ends here, ahead of the division.
    if (time >= Seconds - Stage::TimeTolerance)
        return Complete();
    Guard([&] { Move(EaseAt(Ease, time / Seconds)); });
    if (IsPlaying) // a sequence may be stopped by what it calls
        CallGuarded(Stepped);
}

void Tween::State::Complete()
{
    IsPlaying = false; // a callback that kills or finishes it again changes nothing
    if (Target)
    {
        Guard([&] { Move(1); }); // whoever waits for the end gets it all the same
        CallGuarded(Stepped);
        CallGuarded(Completed);
    }
    End();
}

// Complete comes here with the flag already cleared, so this must not return early on it. Parts
// end first, then Killed is called, and the waiters go on last. With a dead target the callback is
// left out, but parts and waiters are still released.
void Tween::State::End()
{
    IsPlaying = false;
    for (const auto& part : Parts)
        if (part->IsPlaying)
            part->End();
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
    // The list keeps the state alive, so the tween goes on when its handle is dropped.
    _playing.push_back(state);
    return Tween(std::move(state));
}

Tweens& Tweens::Of(Referable& target)
{
    if (auto* component = dynamic_cast<Component*>(&target))
        return component->Stage().Tweens;
    // The cast of a reference throws std::bad_cast for what is neither a component nor an object.
    return dynamic_cast<Object&>(target).Stage().Tweens;
}

// Goes by index and asks for the size anew, since a callback may add tweens and move the vector's
// storage. Parts are visited before their sequence: ending the sequence ends its parts, and Finish
// would then find them stopped instead of completing them.
template <class Use>
void Tweens::ForEachOf(Referable& target, Use use)
{
    const auto visit = [&](const auto& tween)
    {
        if (tween->IsPlaying && tween->Target == &target)
            use(*tween);
    };
    for (std::size_t index = 0; index < _playing.size(); ++index)
    {
        const auto tween = _playing[index]; // what it calls may add others
        if (tween->IsPlaying)
            for (const auto& part : tween->Parts)
                visit(part);
        visit(tween);
    }
}

void Tweens::Kill(Referable& target)
{
    ForEachOf(target, [](Tween::State& tween) { tween.End(); });
}

void Tweens::Finish(Referable& target)
{
    ForEachOf(target, [](Tween::State& tween) { tween.Complete(); });
}

void Tweens::Advance(float seconds)
{
    // The count is taken beforehand, so tweens added by callbacks wait for the next step.
    const std::size_t count = _playing.size();
    for (std::size_t index = 0; index < count; ++index)
        if (const auto tween = _playing[index]; tween->IsPlaying && !tween->IsInSequence)
            tween->Advance(seconds);
    // Erased only after the loop, so that its indices stay right. Parts of a sequence leave the
    // list as well; the sequence holds and moves them.
    std::erase_if(_playing, [](const auto& tween) { return !tween->IsPlaying || tween->IsInSequence; });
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
