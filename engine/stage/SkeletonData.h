#pragma once

#include "engine/base/Curve.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Vector.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Clip.h"
#include "engine/stage/Color.h"
#include "engine/stage/Sprite.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

// A figure as it lies in content/skeletons/NAME.json. Bones name their parents, which come first; slots hold
// the pictures, from back to front; skins say which picture a slot shows.
namespace Engine
{

struct Bone
{
    std::string Name;
    std::string Parent;
    Vec2f Position;
    float Rotation = 0;
    Vec2f Scale{1, 1};
};
BOOST_DESCRIBE_STRUCT(Bone, (), (Name, Parent, Position, Rotation, Scale))

struct Slot
{
    std::string Name;
    std::string Bone;
    std::string Picture; // shown in the setup pose, by its name in the skin; none is empty
    std::string Material;
    Color Tint;
};
BOOST_DESCRIBE_STRUCT(Slot, (), (Name, Bone, Picture, Material, Tint))

struct SkeletonPicture
{
    Asset<Sprite> Picture;
    Vec2f Position; // on the bone
    float Rotation = 0;
    Vec2f Scale{1, 1};
    int GradientRow = 0;
};
BOOST_DESCRIBE_STRUCT(SkeletonPicture, (), (Picture, Position, Rotation, Scale, GradientRow))

struct Skin
{
    std::string Name;
    // "slot/picture" and what it looks like.
    OrderedMap<std::string, SkeletonPicture> Pictures;
};
BOOST_DESCRIBE_STRUCT(Skin, (), (Name, Pictures))

// Field is "Position.x", "Position.y", "Rotation", "Scale.x" or "Scale.y" of a bone, added to or multiplied
// with its setup, or "Tint.a" and the like of a slot.
struct BoneCurve
{
    std::string Target;
    std::string Field;
    Engine::Curve Curve;
};
BOOST_DESCRIBE_STRUCT(BoneCurve, (), (Target, Field, Curve))

struct SlotChange
{
    float Time = 0;
    std::string Slot;
    std::string Picture;
};
BOOST_DESCRIBE_STRUCT(SlotChange, (), (Time, Slot, Picture))

struct SkeletonAnimation
{
    std::string Name;
    float Seconds = 1;
    std::vector<BoneCurve> Curves;
    std::vector<SlotChange> Changes;
    std::vector<ClipEvent> Events;
};
BOOST_DESCRIBE_STRUCT(SkeletonAnimation, (), (Name, Seconds, Curves, Changes, Events))

struct SkeletonData
{
    std::string Name;
    std::vector<Bone> Bones;
    std::vector<Slot> Slots;
    std::vector<Skin> Skins; // the first one dresses what others leave bare
    std::vector<SkeletonAnimation> Animations;
};
BOOST_DESCRIBE_STRUCT(SkeletonData, (), (Name, Bones, Slots, Skins, Animations))

} // namespace Engine
