#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/SkeletonData.h"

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
    float Time = 0;
    float TimeScale = 1; // 0 freezes the pose
    float Duration = 0;

    // At the end of an animation that doesn't loop. One that is replaced before never completes.
    Event<> Completed;
    // When it leaves the skeleton, completed or replaced.
    Event<> Ended;
};

// A figure of bones and pictures. It plays one animation at a time, by itself, in game time.
class Skeleton : public Drawable
{
public:
    Asset<SkeletonData> Data;
    std::string Skin;      // the first look
    std::string Animation; // played from the start on, looping
    float TimeScale = 1;

    // Replaces what plays at once. A missing animation is an InvalidOperationError.
    std::shared_ptr<TrackEntry> Play(const std::string& animation, bool loops);
    // After what plays now and what waits already. A positive delay counts from the start of the one before,
    // a negative one from its end, and 0 is its end.
    std::shared_ptr<TrackEntry> Queue(const std::string& animation, bool loops, float delay = 0);
    // None when nothing plays.
    std::shared_ptr<TrackEntry> Current() const;
    void Stop();

    // Ends when the animation completes; never, when it is replaced before.
    Task<> PlayAndWaitAsync(std::string animation);

    // Looks put together: where two dress the same place, the later wins. Unknown names are left out. Slots
    // return to their setup pose.
    void SetSkins(std::span<const std::string> skins);

    // Recolours the parts of a material: above 1 brightens.
    void SetMaterialColor(const std::string& material, Color color);
    void ClearMaterialColors();
    // Recolours by brightness, with one row for each colour group of the pictures.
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
    std::vector<std::shared_ptr<TrackEntry>> _entries; // what plays, then what waits
    std::vector<float> _delays;
    std::vector<Affine> _bones;
    std::vector<const SkeletonPicture*> _slots;
    std::map<std::string, Color> _materialColors;
    std::shared_ptr<const Texture> _gradient;
    std::map<std::string, Event<>> _events;
};
BOOST_DESCRIBE_STRUCT(Skeleton, (Drawable), (Data, Skin, Animation, TimeScale))

} // namespace Engine
