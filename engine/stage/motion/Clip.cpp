/*
 * Plays clips on an object and the tree below it. ClipPose looks up the targets of a clip once and
 * then writes the values for a given time into them; ClipPlayer keeps the pose, the time and the
 * next event of the current clip in a Run. OnAnimate moves the time on, shows the pose and then
 * calls the events that are due. Whoever waits for a Run gets true when the clip has passed and
 * false when it is stopped. Handlers and waiters may change the player, so methods hold on to
 * their Run by a pointer of their own.
 */
#include "engine/stage/motion/Clip.h"

#include "engine/base/Completion.h"
#include "engine/base/Guard.h"
#include "engine/stage/Mistakes.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <cmath>

namespace Engine
{

namespace
{

// A curve gives floats only: a whole number is rounded, 2.5 to 3, and a flag is on above 0.5.
// Other kinds of setting stay as they are.
void Set(const Changeable& setting, float value)
{
    if (float* const* number = std::get_if<float*>(&setting))
        **number = value;
    else if (int* const* whole = std::get_if<int*>(&setting))
        **whole = static_cast<int>(std::lround(value));
    else if (bool* const* flag = std::get_if<bool*>(&setting))
        **flag = value > 0.5f;
}

Asset<Sprite>* FindPicture(Object& object)
{
    for (const char* name : {"Image.Picture", "SpriteRenderer.Picture"})
    {
        const Changeable setting = object.FindSetting(name);
        if (Asset<Sprite>* const* picture = std::get_if<Asset<Sprite>*>(&setting))
            return *picture;
    }
    return nullptr;
}

} // namespace

// A curve or picture row that finds no target is noted in Mistakes and left out, while the others
// still play. What is kept points into the clip, so the pose holds on to Clip.
ClipPose::ClipPose(Asset<Engine::Clip> clip, Object& object)
    : Clip(std::move(clip))
{
    const auto complain = [&](const std::string& target, const std::string& lack)
    {
        AddMistake(Mistakes, "Clip \"" + Clip->Name + "\": \"" + object.Name +
                                 (target.empty() ? "" : "/" + target) + "\" " + lack);
    };
    for (const ClipCurve& curve : Clip->Curves)
    {
        Object* target = object.FindPath(curve.Target);
        if (!target)
            complain(curve.Target, "is missing");
        else if (curve.Field == "Active")
            _activities.push_back({*target, {}, &curve.Curve});
        else if (const Changeable setting = target->FindSetting(curve.Field);
                 std::holds_alternative<std::monostate>(setting) ||
                 std::holds_alternative<Asset<Sprite>*>(setting))
            complain(curve.Target, "has no number " + curve.Field);
        else
            _settings.push_back({*target, setting, &curve.Curve});
    }
    for (const ClipPictures& pictures : Clip->Pictures)
    {
        Object* target = object.FindPath(pictures.Target);
        Asset<Sprite>* shown = target ? FindPicture(*target) : nullptr;
        if (shown)
            _pictures.push_back({*target, shown, &pictures});
        else
            complain(pictures.Target, target ? "shows no picture" : "is missing");
    }
}

void ClipPose::Show(float time) const
{
    for (const Setting& setting : _settings)
        if (setting.Target)
            Set(setting.Value, setting.Values->At(time));
    for (const Pictures& pictures : _pictures)
    {
        const auto& times = pictures.Changes->Times;
        // Counts the changes up to and including this time: with times 0, 0.5 and 1, a time of 0.5
        // gives 2, and the picture at index 1 is shown. Before the first change it is 0, and the
        // picture stays as it was.
        const auto next = std::ranges::upper_bound(times, time) - times.begin();
        if (pictures.Target && next > 0 && next <= std::ssize(pictures.Changes->Pictures))
            *pictures.Shown = pictures.Changes->Pictures[std::size_t(next - 1)];
    }
    // Comes last, so that an object is switched on with its values already in place. SetActive is
    // called only for a real change.
    for (const Setting& activity : _activities)
        if (const bool isActive = activity.Values->At(time) > 0.5f;
            activity.Target && activity.Target->IsActiveSelf() != isActive)
            activity.Target->SetActive(isActive);
}

struct ClipPlayer::Run
{
    ClipPose Pose;
    FrameClock::Duration ShownAt;
    float Time = 0;
    // Index of the first event that has not been called; the events must be in the order of their
    // times.
    std::size_t NextEvent = 0;
    bool IsPlaying = true;
    Completion<bool> Passed{};

    const Engine::Clip& Clip() const { return *Pose.Clip; }
};

// Lets the clip run on if it is already playing, so this may be called repeatedly. The overload
// that takes an asset starts afresh each time and makes the clip the Default.
void ClipPlayer::Play()
{
    if (!IsPlaying() || _run->Pose.Clip != Default)
        Start(Default);
}

void ClipPlayer::Play(const std::string& name)
{
    const auto named = Clips.find(name);
    if (named == Clips.end())
        Log(LogLevel::Error, "\"" + Owner().Name + "\" has no clip \"" + name + "\".");
    else if (!IsPlaying() || _run->Pose.Clip != named->second)
        Start(named->second);
}

void ClipPlayer::Play(Asset<Clip> clip)
{
    Default = std::move(clip);
    Start(Default);
}

void ClipPlayer::Start(Asset<Clip> clip)
{
    Stop();
    // The former Run stays in _run, stopped, so Time still answers where it ended.
    if (!clip || !IsLive())
        return;
    const auto run = std::make_shared<Run>(Run{ClipPose(std::move(clip), Owner()), Clock().Now()});
    _run = run;
    if (!run->Pose.Mistakes.empty())
        Log(LogLevel::Warning, run->Pose.Mistakes);
    // Shows the beginning at once instead of a frame later. Events at time 0 wait for the first
    // OnAnimate.
    run->Pose.Show(0);
}

void ClipPlayer::Stop()
{
    const auto run = _run; // who waited may play the next clip
    if (!IsPlaying())
        return;
    // Must precede Complete: whoever is resumed there finds the clip stopped, and a further Stop
    // returns at once.
    run->IsPlaying = false;
    run->Passed.Complete(false);
}

bool ClipPlayer::IsPlaying() const
{
    return _run && _run->IsPlaying;
}

Task<bool> ClipPlayer::PlayAndWaitAsync()
{
    return PlayAndWaitAsync(Default);
}

Task<bool> ClipPlayer::PlayAndWaitAsync(std::string name)
{
    // Without this, Play would let the same clip run on, and the wait would cover only the rest of
    // it.
    Stop();
    Play(name);
    return PassAsync(_run, IsLive());
}

Task<bool> ClipPlayer::PlayAndWaitAsync(Asset<Clip> clip)
{
    Play(std::move(clip));
    return PassAsync(_run, IsLive());
}

// The player may be gone by the end.
Task<bool> ClipPlayer::PassAsync(std::shared_ptr<Run> run, bool isLive)
{
    // From here on only the coroutine's own copy of the pointer is used, nothing of the player.
    if (run && run->IsPlaying)
        co_return co_await run->Passed;
    // Nothing is playing, for example for want of a clip: that counts as passed as long as the
    // player was live.
    co_return isLive;
}

float ClipPlayer::Length() const
{
    return Default ? Default->Seconds : 0;
}

float ClipPlayer::Length(const std::string& name) const
{
    const auto named = Clips.find(name);
    return named != Clips.end() && named->second ? named->second->Seconds : 0;
}

float ClipPlayer::Time() const
{
    // During a frame the time of a looping clip can lie beyond its end, until OnAnimate has taken
    // off the rounds; handlers that ask then get the end.
    return _run ? std::min(_run->Time, _run->Clip().Seconds) : 0;
}

void ClipPlayer::SetTime(float seconds)
{
    if (!IsPlaying())
        return;
    const auto run = _run;
    const auto& events = run->Clip().Events;
    run->Time = std::clamp(seconds, 0.0f, run->Clip().Seconds);
    // Events before the new time are skipped, and one exactly on it is still to come: with events
    // at 0.2, 0.5 and 0.8, a time of 0.5 gives index 1. Moving back lets later events be called
    // again.
    run->NextEvent =
        std::size_t(std::ranges::lower_bound(events, run->Time, {}, &ClipEvent::Time) - events.begin());
    run->Pose.Show(run->Time);
}

std::string ClipPlayer::Mistakes() const
{
    std::string mistakes;
    // Builds poses only to collect what they complain about; nothing is shown or played.
    if (Default)
        AddMistake(mistakes, ClipPose(Default, Owner()).Mistakes);
    for (const auto& [name, clip] : Clips)
        if (clip)
            AddMistake(mistakes, ClipPose(clip, Owner()).Mistakes);
    return mistakes;
}

Connection ClipPlayer::On(const std::string& event, std::function<void(bool flag)> handler)
{
    return _handlers[event].Connect(std::move(handler));
}

void ClipPlayer::OnActivate()
{
    if (PlaysAutomatically && !IsPlaying())
        Play();
}

void ClipPlayer::OnDeactivate()
{
    Stop();
}

// A handler may stop the clip, move it or play another.
void ClipPlayer::CallEvents(Run& run)
{
    const auto& events = run.Clip().Events;
    while (run.IsPlaying && run.NextEvent < events.size() && events[run.NextEvent].Time <= run.Time)
    {
        // Counts on before the handler runs, so that a SetTime in the handler has the last word on
        // NextEvent.
        const ClipEvent& event = events[run.NextEvent++];
        const auto handlers = _handlers.find(event.Name);
        if (handlers == _handlers.end() || handlers->second.IsEmpty())
            Log(LogLevel::Warning, "Nobody handles \"" + event.Name + "\" of \"" + Owner().Name + "\".");
        else
            Guard([&] { handlers->second.Raise(event.Flag); });
    }
}

void ClipPlayer::OnAnimate()
{
    if (!IsPlaying())
        return;
    const auto run = _run;
    const Clip& clip = run->Clip();
    const auto now = Clock().Now();
    const std::chrono::duration<float> passed = now - std::exchange(run->ShownAt, now);
    run->Time += passed.count() * Speed;
    // A looping clip of length 0 would never leave the loop below, so it is treated as one that
    // ends.
    const bool loops = clip.Loops && clip.Seconds > 0;
    // A frame that falls just short of the end counts as the end. Setting the exact length also
    // lets events at the very end be called.
    if (!loops && run->Time >= clip.Seconds - Stage::TimeTolerance)
        run->Time = clip.Seconds;
    run->Pose.Show(loops ? std::fmod(run->Time, clip.Seconds) : run->Time);

    CallEvents(*run);
    // A long frame may hold several rounds. With a length of 1 and a time of 2.3, the call above
    // finishes the first round, this loop calls all events of the second at 1.3 and those up to
    // 0.3 of the third. Each finished round completes Passed.
    while (loops && run->IsPlaying && run->Time >= clip.Seconds)
    {
        run->Time -= clip.Seconds;
        run->NextEvent = 0;
        run->Passed.Complete(true);
        CallEvents(*run);
    }
    // Asks again, because a handler may have stopped the clip or moved it back, and then it has
    // not passed.
    if (!loops && run->IsPlaying && run->Time >= clip.Seconds)
    {
        // Comes before Complete, so that a waiter who plays the next clip does not find this one
        // still running.
        run->IsPlaying = false;
        run->Passed.Complete(true);
    }
}

} // namespace Engine
