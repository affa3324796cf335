#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Clip.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Engine
{

enum class TrackKind
{
    Group,      // holds others
    Activation, // its object is active during the parts
    Clip,       // each part plays a clip on its object
    Skeleton,   // each part plays an animation of its skeleton
    Signal,     // each part calls out its name when it begins
    Sound       // each part is a sound to be played, by its name
};
BOOST_DESCRIBE_ENUM(TrackKind, Group, Activation, Clip, Skeleton, Signal, Sound)

// Parts stand in the order of their times.
struct TimelinePart
{
    float Start = 0;
    float Seconds = 0;
    std::string Name{}; // of the animation, signal or sound
    Asset<Engine::Clip> Clip{};
    bool Loops = false;
};
BOOST_DESCRIBE_STRUCT(TimelinePart, (), (Start, Seconds, Name, Clip, Loops))

struct TimelineTrack
{
    std::string Name{};
    TrackKind Kind = TrackKind::Group;
    std::string Target{}; // the path of an object below the player's, unless the track is bound
    bool IsMuted = false;
    std::vector<TimelinePart> Parts{};
    std::vector<TimelineTrack> Tracks{};
};
BOOST_DESCRIBE_STRUCT(TimelineTrack, (), (Name, Kind, Target, IsMuted, Parts, Tracks))

// A scene that is played as written: content/timelines/NAME.json.
struct Timeline
{
    std::string Name{};
    float Seconds = 0;
    std::vector<TimelineTrack> Tracks{};
};
BOOST_DESCRIBE_STRUCT(Timeline, (), (Name, Seconds, Tracks))

// Plays one timeline at a time, and stops by itself at its end, or when its object is switched off.
class TimelinePlayer : public Component
{
public:
    Asset<Engine::Timeline> Timeline;
    bool PlaysAutomatically = false;

    // From the present time on, or from the start after the end.
    void Play();
    void Play(Asset<Engine::Timeline> timeline);
    // Goes back to the start.
    void Stop();
    bool IsPlaying() const { return _isPlaying; }
    // Whether it came to its end, and wasn't stopped before.
    Task<bool> PlayAndWaitAsync(Asset<Engine::Timeline> timeline);

    float Time() const { return _time; }
    // Every track takes the pose of this time. At the duration or beyond, playing ends. Signals up to this
    // time are silent, but for one at 0.
    void SetTime(float seconds);
    float Duration() const { return Timeline ? Timeline->Seconds : 0; }

    // Tracks by their paths of names: "Nurture 1/Nurture Fill". Muting counts from the next Play; a group
    // mutes all that it holds. An unknown path is an error.
    void SetMuted(const std::string& track, bool isMuted);
    bool IsMuted(const std::string& track) const;
    void Bind(const std::string& track, Object& target);

    // What its tracks move but its object doesn't have, one a line.
    std::string Mistakes() const;

    // Whoever has sounds plays them.
    Event<const std::string&> SoundStarted;

    // Handlers may stop the timeline, mute tracks and play again.
    Connection On(const std::string& signal, std::function<void()> handler);

    void OnActivate() override;
    void OnDeactivate() override;
    void OnAnimate() override;

private:
    struct Run;

    std::shared_ptr<Run> Prepare() const;
    void End(bool isWhole);
    const TimelineTrack& TrackAt(const std::string& path) const;

    bool _isPlaying = false;
    float _time = 0;
    std::shared_ptr<Run> _run;
    Completion<bool> _ended;
    std::map<std::string, bool> _muted;
    std::map<std::string, Ref<Object>> _bound;
    std::map<std::string, Event<>> _signals;
};
BOOST_DESCRIBE_STRUCT(TimelinePlayer, (), (Timeline, PlaysAutomatically))

} // namespace Engine
