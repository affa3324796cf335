/*
 * Plays a timeline over objects: it switches them on and off, poses them with clips, starts
 * skeleton animations and raises signals and sounds. Prepare resolves mutes, targets and signals
 * into a Run, MoveTo sets that to a time, and OnAnimate carries it on by the clock, first showing
 * the objects and then raising what was reached. Handlers may seek, stop or begin another play in
 * the middle of this, so methods hold the run themselves and check afterwards whether it is still
 * the current one. New mutes and bindings count from the next Prepare on.
 */
#include "engine/stage/motion/Timeline.h"

#include "engine/base/Guard.h"
#include "engine/stage/Mistakes.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Skeleton.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Engine
{

namespace
{

// Goes down one level for each part of the path: "Fight/Hero" finds "Fight" here and then looks
// for "Hero" among its tracks. Of siblings with the same name the first one counts.
const TimelineTrack* FindTrack(const std::vector<TimelineTrack>& tracks, std::string_view path)
{
    const std::string_view name = path.substr(0, path.find('/'));
    const auto found = std::ranges::find(tracks, name, &TimelineTrack::Name);
    if (found == tracks.end())
        return nullptr;
    return name.size() == path.size() ? &*found : FindTrack(found->Tracks, path.substr(name.size() + 1));
}

float EndOf(const TimelinePart& part)
{
    return part.Start + part.Seconds;
}

} // namespace

// What one play shows. A handler may begin the next one meanwhile.
struct TimelinePlayer::Run
{
    struct Track
    {
        const TimelineTrack* Source;
        Ref<Object> Target;
        std::vector<ClipPose> Clips; // one for each part of a clip track
        std::size_t Next = 0;        // the first part that is not over, or has not begun for a figure
    };

    struct Signal
    {
        float Start;
        const std::string* Name;
        bool IsSound;
    };

    // Keeps the timeline alive for the pointers in Tracks and Signals, also when the player gets
    // another one.
    Asset<Engine::Timeline> Source;
    std::vector<Track> Tracks;
    std::vector<Signal> Signals; // in the order of their times
    std::size_t NextSignal = 0;
    // When it was last shown or moved; OnAnimate takes the passed time from it.
    FrameClock::Duration ShownAt{};
    std::string Mistakes;

    void AddTracks(const TimelinePlayer& player, const std::vector<TimelineTrack>& tracks,
                   const std::string& group);
    void AddMovement(const TimelinePlayer& player, const TimelineTrack& track, const std::string& path);
    void MoveTo(float time, FrameClock::Duration now);
    void Show(float time);
    void ShowClip(Track& track, float time) const;
    void ShowFigure(Track& track, float time) const;
};

void TimelinePlayer::Run::MoveTo(float time, FrameClock::Duration now)
{
    ShownAt = now;
    // Who repeats a loop from a signal on must not hear that signal again.
    const auto next = std::ranges::upper_bound(Signals, time, {}, &Signal::Start);
    // With signals at 1, 2, 2 and 3, a move to 2 leaves only the last to come. At 0 none is
    // skipped, so those at the very start are still heard.
    NextSignal = time > 0 ? std::size_t(next - Signals.begin()) : 0;
    // The move may go backwards, while ShowClip only goes forward, so each track begins again with
    // its first part.
    for (Track& track : Tracks)
        track.Next = 0;
    Show(time);
}

void TimelinePlayer::Run::Show(float time)
{
    for (Track& track : Tracks)
    {
        if (!track.Target)
            continue;
        if (track.Source->Kind == TrackKind::Clip)
            ShowClip(track, time);
        else if (track.Source->Kind == TrackKind::Skeleton)
            ShowFigure(track, time);
        else
        {
            // What lasts to the end of the timeline stays.
            const auto covers = [&](const TimelinePart& part)
            { return part.Start <= time && (time < EndOf(part) || EndOf(part) >= Source->Seconds); };
            // Parts are half open: one from 2 to 5 is over at 5 in a timeline of 8 seconds, but
            // still covers 5 in one of 5 seconds.
            const bool isActive = std::ranges::any_of(track.Source->Parts, covers);
            if (track.Target->IsActiveSelf() != isActive)
                track.Target->SetActive(isActive);
        }
    }
}

// Relies on parts in the order of their starts. With parts from 0 to 2 and from 3 to 5, a frame
// that jumps from 1 to 4 shows the first at its 2 and then the second at its 1. In the gap nothing
// is shown, so the last pose stays.
void TimelinePlayer::Run::ShowClip(Track& track, float time) const
{
    // Parts that a frame jumps over leave their last poses as well.
    for (const auto& parts = track.Source->Parts; track.Next < parts.size(); ++track.Next)
    {
        const TimelinePart& part = parts[track.Next];
        if (time < part.Start)
            return;
        const ClipPose& pose = track.Clips[track.Next];
        const float length = pose.Clip->Seconds;
        const float inClip = std::min(time - part.Start, part.Seconds);
        // In a looping part of 5 seconds, a clip of 2 seconds ends at 1. Without a loop, a part
        // longer than its clip holds the last pose. The check of the length avoids fmod by 0,
        // which is not a number.
        pose.Show(part.Loops && length > 0 ? std::fmod(inClip, length) : std::min(inClip, length));
        if (time < EndOf(part))
            return;
    }
}

void TimelinePlayer::Run::ShowFigure(Track& track, float time) const
{
    const auto& parts = track.Source->Parts;
    // The number of parts that have begun. It differs from Next only when another one began, so
    // the figure isn't started again on each frame.
    const auto next = std::ranges::upper_bound(parts, time, {}, &TimelinePart::Start) - parts.begin();
    if (track.Next == std::size_t(next))
        return;
    // From here on the figure moves by itself.
    track.Next = std::size_t(next);
    // Next was 0 or a smaller count, so at least one part has begun here. Of several begun since
    // the last frame, only the latest is played.
    const TimelinePart& part = parts[track.Next - 1];
    auto& figure = track.Target->Get<Skeleton>();
    // The figure will still move in this frame, so that much is taken off. For a part from 2 on,
    // at time 2.3 with 0.1 remaining, it is set to 0.2 and arrives at 0.3.
    figure.Play(part.Name, part.Loops)->Time = time - part.Start - figure.RemainingSeconds();
}

void TimelinePlayer::Run::AddTracks(const TimelinePlayer& player, const std::vector<TimelineTrack>& tracks,
                                    const std::string& group)
{
    for (const TimelineTrack& track : tracks)
    {
        const std::string path = group + track.Name;
        const auto muted = player._muted.find(path);
        // What SetMuted said wins over the timeline's own flag. A muted track takes all tracks
        // below it along, whatever they say themselves.
        if (muted == player._muted.end() ? track.IsMuted : muted->second)
            continue;
        AddTracks(player, track.Tracks, path + "/");
        const bool isSound = track.Kind == TrackKind::Sound;
        if (isSound || track.Kind == TrackKind::Signal)
            for (const TimelinePart& part : track.Parts)
                Signals.push_back({part.Start, &part.Name, isSound});
        else if (track.Kind != TrackKind::Group)
            AddMovement(player, track, path);
    }
}

void TimelinePlayer::Run::AddMovement(const TimelinePlayer& player, const TimelineTrack& track,
                                      const std::string& path)
{
    const auto bound = player._bound.find(path);
    // A binding replaces the track's own target even when it yields no object; there is no way
    // back to the path.
    Object* target =
        bound == player._bound.end() ? player.Owner().FindPath(track.Target) : bound->second.Get();
    if (!target || (track.Kind == TrackKind::Skeleton && !target->Find<Skeleton>()))
    {
        // A track that names nothing waits for Bind.
        if (!track.Target.empty())
            AddMistake(Mistakes,
                       "Timeline \"" + Source->Name + "\": track \"" + path + "\" has nothing to move");
        return;
    }
    Track& added = Tracks.emplace_back(Track{&track, *target, {}});
    if (track.Kind == TrackKind::Clip)
        for (const TimelinePart& part : track.Parts)
        {
            // A part without a clip gets an empty one, because ShowClip uses the same index for
            // parts and poses.
            const auto clip = part.Clip ? part.Clip : std::make_shared<Engine::Clip>();
            AddMistake(Mistakes, added.Clips.emplace_back(clip, *target).Mistakes);
        }
}

// Changes nothing in the player, and needs a timeline, which the callers check.
std::shared_ptr<TimelinePlayer::Run> TimelinePlayer::Prepare() const
{
    auto run = std::make_shared<Run>();
    run->Source = Timeline;
    run->AddTracks(*this, Timeline->Tracks, "");
    // Stable, so signals of the same time are raised in the order in which their tracks were
    // added.
    std::ranges::stable_sort(run->Signals, {}, &Run::Signal::Start);
    return run;
}

void TimelinePlayer::Play()
{
    if (!Timeline || !IsLive())
        return;
    // After a whole play the time stands at the end, so playing again begins anew. Any other time,
    // such as one from SetTime, is where it goes on.
    if (_time >= Duration())
        _time = 0;
    _isPlaying = true;
    // Held here as well, so the run survives if MoveTo leads to another play that replaces it.
    const auto run = Prepare();
    _run = run;
    if (!run->Mistakes.empty())
        Log(LogLevel::Warning, run->Mistakes);
    run->MoveTo(_time, Clock().Now());
}

void TimelinePlayer::Play(Asset<Engine::Timeline> timeline)
{
    // Those who wait for the former play get false before the timeline changes.
    Stop();
    Timeline = std::move(timeline);
    Play();
}

// Objects stay as they were last shown; only the time goes back to the start.
void TimelinePlayer::Stop()
{
    _time = 0;
    End(false);
}

// Whoever waited may begin the next play.
void TimelinePlayer::End(bool isWhole)
{
    _isPlaying = false;
    // A fresh completion is in place before the old one is completed. Otherwise a waiter that
    // begins the next play at once would wait on the one that is just ending.
    Completion<bool> ended = std::move(_ended);
    _ended = {};
    ended.Complete(isWhole);
}

Task<bool> TimelinePlayer::PlayAndWaitAsync(Asset<Engine::Timeline> timeline)
{
    Play(std::move(timeline));
    if (_isPlaying)
        co_return co_await _ended;
    // Nothing plays, so there is nothing to wait for: a live player without a timeline answers
    // true, one that isn't live false.
    co_return IsLive();
}

void TimelinePlayer::SetTime(float seconds)
{
    if (!Timeline)
        return;
    _time = std::clamp(seconds, 0.0f, Duration());
    // At rest each move makes a new run, so it shows the latest mutes and bindings. While playing,
    // the run is kept.
    if (!_isPlaying)
        _run = Prepare();
    const auto run = _run;
    run->MoveTo(_time, Clock().Now());
    // Signals that were jumped over aren't raised, but a play moved to its end counts as whole.
    if (_isPlaying && _time >= Duration())
        End(true);
}

const TimelineTrack& TimelinePlayer::TrackAt(const std::string& path) const
{
    if (const TimelineTrack* track = Timeline ? FindTrack(Timeline->Tracks, path) : nullptr)
        return *track;
    throw InvalidOperationError("\"" + Owner().Name + "\" has no timeline track \"" + path + "\".");
}

void TimelinePlayer::SetMuted(const std::string& track, bool isMuted)
{
    // Called for its error: an unknown path, or no timeline yet, throws before anything is noted.
    TrackAt(track);
    _muted[track] = isMuted;
}

bool TimelinePlayer::IsMuted(const std::string& track) const
{
    const TimelineTrack& asset = TrackAt(track);
    const auto muted = _muted.find(track);
    // Tells only of the track itself; under a muted group it can be false although the track
    // doesn't play.
    return muted == _muted.end() ? asset.IsMuted : muted->second;
}

void TimelinePlayer::Bind(const std::string& track, Object& target)
{
    TrackAt(track);
    // Stays when the timeline is replaced, and then applies to a track of the same path.
    _bound[track] = target;
}

std::string TimelinePlayer::Mistakes() const
{
    // A trial run that is thrown away; what is playing isn't touched.
    return Timeline ? Prepare()->Mistakes : "";
}

Connection TimelinePlayer::On(const std::string& signal, std::function<void()> handler)
{
    // Makes the event if there is none, so a name that the timeline lacks is accepted and simply
    // never raised by it.
    return _signals[signal].Connect(std::move(handler));
}

void TimelinePlayer::OnActivate()
{
    if (PlaysAutomatically && !_isPlaying)
        Play();
}

void TimelinePlayer::OnDeactivate()
{
    Stop();
}

void TimelinePlayer::OnAnimate()
{
    if (!_isPlaying)
        return;
    const auto run = _run;
    const auto now = Clock().Now();
    const std::chrono::duration<float> passed = now - std::exchange(run->ShownAt, now);
    _time += passed.count();
    // Set to the exact end, so that signals there are reached and the comparison below holds
    // despite rounding.
    if (_time >= Duration() - Stage::TimeTolerance)
        _time = Duration();
    run->Show(_time);

    // Comparing the time as well notices a handler that moved the same run elsewhere. What is left
    // then follows from the new place, and this frame neither raises more nor ends the play.
    const auto isCurrent = [&, reached = _time] { return _isPlaying && _run == run && _time == reached; };
    while (isCurrent() && run->NextSignal < run->Signals.size() &&
           run->Signals[run->NextSignal].Start <= _time)
    {
        // Counted on before the handlers run, so a place set by a handler that seeks isn't
        // overwritten.
        const Run::Signal& reached = run->Signals[run->NextSignal++];
        if (reached.IsSound)
            Guard([&] { SoundStarted.Raise(*reached.Name); });
        else if (const auto signal = _signals.find(*reached.Name); signal != _signals.end())
            Guard([&] { signal->second.Raise(); });
    }
    // Last, so signals at the very end are heard before the waiters go on.
    if (isCurrent() && _time >= Duration())
        End(true);
}

} // namespace Engine
