#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Coloring.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/motion/SkeletonData.h"

#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace Engine
{

// One animation that a skeleton plays, or will play.
class TrackEntry
{
public:
    std::string Name;
    bool Loops = false;
    float Time = 0;      // goes on growing while it loops
    float TimeScale = 1; // 0 freezes the pose
    float Duration = 0;

    // At the end of an animation that doesn't loop. One that is replaced before never completes.
    Event<> Completed;
    // Once, when it has completed or is replaced.
    Event<> Ended;

private:
    friend class Skeleton;

    // How long a round takes, 0 when it doesn't loop, and how many have passed.
    float Round() const;
    float RoundsAt(float time) const;

    const SkeletonAnimation* _animation = nullptr;
    float _start = 0; // by the time of the one before
    bool _hasCompleted = false;
    bool _hasEnded = false;
};

// A figure of bones and pictures. It plays one animation at a time, by itself, in game time. At the end it
// stays in the last pose.
class Skeleton : public Drawable
{
public:
    Asset<SkeletonData> Data;
    std::string Skin;      // the first look
    std::string Animation; // played from the start on, looping
    float TimeScale = 1;
    // Off the ground, and turned about its place there. What stays down doesn't move, such as the shadow.
    float Lift = 0;
    float Lean = 0; // degrees

    // Replaces what plays at once. A missing animation is an InvalidOperationError.
    std::shared_ptr<TrackEntry> Play(const std::string& animation, bool loops);
    // After what plays now and what waits already. A positive delay counts from the start of the one before,
    // a negative one from its end, and 0 is its end. One that loops ends with its round.
    std::shared_ptr<TrackEntry> Queue(const std::string& animation, bool loops, float delay = 0);
    // What was played last, completed or not. None before the first one and after Stop.
    std::shared_ptr<TrackEntry> Current() const { return _current; }
    // Stays in its pose.
    void Stop();
    // By how much this frame will still move it, for those who keep it in step with something else.
    float RemainingSeconds() const;

    // Ends when the animation completes; never, when it is replaced before.
    Task<> PlayAndWaitAsync(std::string animation);

    // Looks put together: where two dress the same place, the later wins. Unknown names are left out.
    void SetSkins(std::span<const std::string> skins);

    // Recolours the parts of a material: above 1 brightens.
    void SetMaterialColor(const std::string& material, Color color);
    void ClearMaterialColors();
    // Recolours the pictures that name a row of it, by brightness. Skins with colours replace it.
    void SetGradient(std::shared_ptr<const Texture> gradient);

    // Calls the handler whenever an animation reaches an event of this name.
    Connection On(const std::string& event, std::function<void()> handler);

    // Where a bone is in the world.
    Affine BoneWorld(const std::string& bone) const;

    Box Bounds() const override;
    void OnCreate() override;
    void OnAnimate() override;
    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;

private:
    struct BonePose
    {
        Vec2f Position;
        float Rotation;
        Vec2f Scale;

        BonePose TowardsBy(const BonePose& other, float share) const;
    };

    struct SlotPose
    {
        int Look;
        Color Tint;
    };

    void Prepare();
    std::shared_ptr<TrackEntry> MakeEntry(const std::string& animation, bool loops) const;
    static void End(std::shared_ptr<TrackEntry> entry);
    float Advance(std::shared_ptr<TrackEntry> entry, float seconds);
    void RaiseEvents(const TrackEntry& entry, float from, float to);
    // Shows another entry, from the present pose on.
    void BlendInto(std::shared_ptr<TrackEntry> entry);
    void Pose() const;
    void Apply(const TrackEntry& entry) const;
    Quad QuadOf(std::size_t slot, const SkeletonPicture& picture, const Affine& figure, Color light) const;
    const SkeletonPicture* PictureIn(std::size_t slot) const;
    // How large a pixel of the figure is.
    float PixelSize() const;
    Affine FigureIn(const Affine& world) const;

    Asset<SkeletonData> _built; // for which all below was made
    std::shared_ptr<TrackEntry> _current;
    std::shared_ptr<TrackEntry> _shown; // the current one, also after Stop
    std::vector<std::shared_ptr<TrackEntry>> _waiting;
    std::vector<BonePose> _left; // the pose from which it comes
    float _blendTime = 0;        // for which that still counts
    FrameClock::Duration _movedAt{-1};
    std::vector<const SkeletonPicture*> _looks; // by number, as the skins dress them
    std::map<std::string, Color> _materialColors;
    Coloring _coloring;
    std::map<std::string, Event<>> _events;
    // Posed whenever they are needed; kept for their memory.
    mutable std::vector<BonePose> _bones;
    mutable std::vector<Affine> _places; // of the bones in the figure
    mutable std::vector<SlotPose> _slots;
};
BOOST_DESCRIBE_STRUCT(Skeleton, (Drawable), (Data, Skin, Animation, TimeScale, Lift, Lean))

} // namespace Engine
