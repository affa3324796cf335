#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Vector.h"
#include "engine/stage/Ref.h"

#include <boost/describe/enum.hpp>

#include <functional>
#include <memory>
#include <vector>

// Values that move by themselves, in game time.
//
//     ScaleTo(icon, 1.5f, 0.18f).Ease(Ease::OutBack).OnComplete([this] { Swap(); });
//     co_await MoveWorldTo(icon, target, 0.35f);
//
// Where a tween ends is fixed when it is made; where it starts is read when it starts, in the next step of
// the tweens. Tweens go on while their object is inactive. Two may move the same value: the later one wins.
namespace Engine
{

class Object;

enum class Ease
{
    Linear,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InSine,
    OutSine,
    InOutSine,
    InBack,
    OutBack
};
BOOST_DESCRIBE_ENUM(Ease, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InSine, OutSine,
                    InOutSine, InBack, OutBack)
inline constexpr Ease DefaultEase = Ease::OutQuad;

// From 0 at 0 to 1 at 1.
float EaseAt(Ease ease, float progress);

// A handle of something that moves; it may be dropped.
class Tween
{
public:
    // What moves a value: called with the eased progress, the first time before any change.
    using Step = std::function<void(float progress)>;

    Tween& Ease(Engine::Ease ease);
    Tween& After(float seconds);
    // After each step.
    Tween& OnStep(std::function<void()> callback);
    // When it has reached its end.
    Tween& OnComplete(std::function<void()> callback);
    // When it stops for any reason but the death of its target: also after OnComplete.
    Tween& OnKill(std::function<void()> callback);

    // Stops where it is.
    void Kill();
    // Jumps to its end and completes.
    void Finish();
    bool IsPlaying() const;

    // Waits for its end, however it comes: a killed tween, and one whose target dies, releases its waiters
    // too.
    auto operator co_await() const { return _state->Ended.operator co_await(); }

private:
    friend class Tweens;
    friend class Sequence;

    struct State
    {
        Ref<Referable> Target;
        float Delay = 0;
        float Seconds = 0;
        float Elapsed = 0;
        Engine::Ease Ease = DefaultEase;
        bool IsPlaying = true;
        bool IsInSequence = false;                 // which moves it
        std::vector<std::shared_ptr<State>> Parts; // of a sequence; they end with it
        Step Move;
        std::function<void()> Stepped;
        std::function<void()> Completed;
        std::function<void()> Killed;
        Completion<> Ended;

        void Advance(float seconds);
        void Complete();
        void End();
    };

    explicit Tween(std::shared_ptr<State> state)
        : _state(std::move(state))
    {
    }

    std::shared_ptr<State> _state;
};

// All tweens of a stage.
class Tweens
{
public:
    // A target that dies ends its tweens without a call.
    Tween Add(Referable& target, float seconds, Tween::Step move);

    // All that move this object or component itself; those of its children go on.
    void Kill(Referable& target);
    void Finish(Referable& target);

    // Those of the stage on which an object or component is.
    static Tweens& Of(Referable& target);

    // The stage calls it once a frame. A tween that is made meanwhile waits for the next step.
    void Advance(float seconds);

private:
    template <class Use>
    void ForEachOf(Referable& target, Use use);

    std::vector<std::shared_ptr<Tween::State>> _playing;
};

// Objects. On a canvas the local position is the anchored one.
Tween MoveTo(Object& object, Vec3f localPosition, float seconds);
Tween MoveXTo(Object& object, float localX, float seconds);
Tween MoveYTo(Object& object, float localY, float seconds);
Tween MoveWorldTo(Object& object, Vec3f position, float seconds);
Tween MoveWorldXTo(Object& object, float x, float seconds);
Tween MoveWorldYTo(Object& object, float y, float seconds);
Tween ScaleTo(Object& object, Vec3f scale, float seconds);
Tween ScaleTo(Object& object, float scale, float seconds);
Tween ScaleXTo(Object& object, float scale, float seconds);
Tween ScaleYTo(Object& object, float scale, float seconds);
// The shorter way round.
Tween RotateTo(Object& object, Vec3f localRotation, float seconds);
// Added to the turn that it has in the world, about an axis of the world; may be more than a full turn.
Tween RotateBy(Object& object, Vec3f axis, float degrees, float seconds);

// Straight travel, with jumps on the way. A negative height bends them the other way.
Tween JumpTo(Object& object, Vec3f localPosition, float height, int jumps, float seconds);
Tween JumpWorldTo(Object& object, Vec3f position, float height, int jumps, float seconds);

// These swing about the value that they find and end exactly on it. Vibrato counts swings in a second, of
// which there is at least one. Elasticity 0 never swings beyond the start, 1 as far as to the other side.
Tween PunchScale(Object& object, Vec3f amount, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchRotation(Object& object, Vec3f amount, float seconds, int vibrato = 10, float elasticity = 1);
// Randomness 0 goes evenly to and fro, 90 anywhere.
Tween ShakePosition(Object& object, Vec3f strength, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
Tween ShakeRotation(Object& object, Vec3f strength, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);

// Any number of a component or object.
Tween TweenValue(Referable& owner, float& value, float end, float seconds);

// Tweens one after the other or side by side. Each reads its start when its turn comes.
//
//     Sequence(icon).Then(ScaleTo(icon, 1.5f, 0.18f)).With(MoveYTo(icon, 40, 0.18f)).Wait(0.1f).Play();
class Sequence
{
public:
    // Ends with its owner.
    explicit Sequence(Referable& owner);

    Sequence& Then(Tween tween);
    // Beside the one that was added last.
    Sequence& With(Tween tween);
    Sequence& Wait(float seconds);
    Sequence& Call(std::function<void()> callback);
    Tween Play();

private:
    struct Part
    {
        float Start;
        std::shared_ptr<Tween::State> Moved;
    };

    void Add(float start, std::shared_ptr<Tween::State> part);

    Ref<Referable> _owner;
    std::vector<Part> _parts;
    float _lastStart = 0;
    float _end = 0;
};

void KillTweens(Object& object);
void FinishTweens(Object& object);

} // namespace Engine
