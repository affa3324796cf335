#pragma once

#include "engine/base/Curve.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Vector.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Color.h"
#include "engine/stage/Coloring.h"
#include "engine/stage/Sprite.h"
#include "engine/stage/motion/Clip.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

// A figure as it lies in content/skeletons/NAME.json. Bones name their parents, which come first; slots hold
// the pictures, from back to front; skins say which picture a slot shows. Lengths are pixels, like those of
// the pictures: 100 make a unit of the world, and each is one on a canvas.
//
// Names are for people. Link finds once what they mean: the numbers below each record's fields.
namespace Engine
{

struct Bone
{
    std::string Name;
    std::string Parent;
    Vec2f Position;
    float Rotation = 0;
    Vec2f Scale{1, 1};
    bool StaysDown = false; // such as a shadow, when the figure is lifted

    int ParentIndex = -1;
};
BOOST_DESCRIBE_STRUCT(Bone, (), (Name, Parent, Position, Rotation, Scale, StaysDown))

struct Slot
{
    std::string Name;
    std::string Bone;
    std::string Picture; // shown in the setup pose, by its name in the skin; none is empty
    std::string Material;
    Color Tint;

    int BoneIndex = 0;
    int Look = -1; // the number of "slot/picture", the same in all skins; -1 shows nothing
};
BOOST_DESCRIBE_STRUCT(Slot, (), (Name, Bone, Picture, Material, Tint))

struct SkeletonPicture
{
    Asset<Sprite> Picture;
    Vec2f Position; // on the bone
    float Rotation = 0;
    Vec2f Scale{1, 1};
    int GradientRow = -1; // without one it keeps its colours
};
BOOST_DESCRIBE_STRUCT(SkeletonPicture, (), (Picture, Position, Rotation, Scale, GradientRow))

struct Skin
{
    std::string Name;
    // "slot/picture" and what it looks like.
    OrderedMap<std::string, SkeletonPicture> Pictures;
    Asset<Engine::Coloring> Coloring; // for the pictures that name a row, instead of those of other skins

    std::vector<int> Looks; // one for each of the pictures
};
BOOST_DESCRIBE_STRUCT(Skin, (), (Name, Pictures, Coloring))

enum class BoneField
{
    PositionX,
    PositionY,
    Rotation,
    ScaleX,
    ScaleY,
    Red,
    Green,
    Blue,
    Opacity
};

// Field is "Position.x", "Position.y" or "Rotation" of a bone, added to its setup, or "Scale.x" or "Scale.y"
// of a bone or "Tint.r", "Tint.g", "Tint.b" or "Tint.a" of a slot, multiplied with it.
struct BoneCurve
{
    std::string Target;
    std::string Field;
    Engine::Curve Curve;

    int TargetIndex = 0;
    BoneField Part = BoneField::PositionX;
};
BOOST_DESCRIBE_STRUCT(BoneCurve, (), (Target, Field, Curve))

// From its time on, the slot shows another picture, or none.
struct SlotChange
{
    float Time = 0;
    std::string Slot;
    std::string Picture;

    int SlotIndex = 0;
    int Look = -1;
};
BOOST_DESCRIBE_STRUCT(SlotChange, (), (Time, Slot, Picture))

struct SkeletonAnimation
{
    std::string Name;
    float Seconds = 1;
    float RepeatFrom = 0; // what comes before is played only once when it loops
    std::vector<BoneCurve> Curves;
    std::vector<SlotChange> Changes; // in the order of their times
    std::vector<ClipEvent> Events;
};
BOOST_DESCRIBE_STRUCT(SkeletonAnimation, (), (Name, Seconds, RepeatFrom, Curves, Changes, Events))

struct SkeletonData
{
    std::string Name;
    std::vector<Bone> Bones;
    std::vector<Slot> Slots;
    std::vector<Skin> Skins; // the first one dresses what others leave bare
    std::vector<SkeletonAnimation> Animations;
    float BlendSeconds = 0; // from the pose in which an animation is left into the next one

    int LookCount = 0;
};
BOOST_DESCRIBE_STRUCT(SkeletonData, (), (Name, Bones, Slots, Skins, Animations, BlendSeconds))

// Raises a ContentError that lists the names that lead nowhere, one a line, each after the file's name.
void Link(SkeletonData& data, const std::string& fileName);

} // namespace Engine
