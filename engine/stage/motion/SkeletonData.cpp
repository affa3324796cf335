#include "engine/stage/motion/SkeletonData.h"

#include "engine/stage/DataReader.h"
#include "engine/stage/Mistakes.h"
#include "engine/stage/motion/Motion.h"

#include <algorithm>
#include <map>

namespace Engine
{

namespace
{

constexpr std::string_view BoneFields[] = {"Position.x", "Position.y", "Rotation", "Scale.x", "Scale.y",
                                           "Tint.r",     "Tint.g",     "Tint.b",   "Tint.a"};

// Looks names up and notes those that are missing.
class Linker
{
public:
    explicit Linker(const std::string& fileName)
        : _fileName(fileName)
    {
    }

    template <class T>
    int Find(const std::vector<T>& things, const std::string& name, const std::string& user)
    {
        const auto found = std::ranges::find(things, name, &T::Name);
        if (found != things.end())
            return static_cast<int>(found - things.begin());
        Complain(user + " names \"" + name + "\", which is missing");
        return -1;
    }

    int Look(const std::string& slot, const std::string& picture, const std::string& user)
    {
        if (picture.empty())
            return -1;
        const auto found = Looks.find(slot + "/" + picture);
        if (found != Looks.end())
            return found->second;
        Complain(user + " shows \"" + slot + "/" + picture + "\", which no skin has");
        return -1;
    }

    void Complain(const std::string& reason) { AddMistake(Mistakes, _fileName + ": " + reason); }

    std::map<std::string, int> Looks;
    std::string Mistakes;

private:
    const std::string& _fileName;
};

void LinkAnimation(SkeletonAnimation& animation, const SkeletonData& data, Linker& linker)
{
    const std::string user = "animation \"" + animation.Name + "\"";
    for (BoneCurve& curve : animation.Curves)
    {
        const auto field = std::ranges::find(BoneFields, curve.Field);
        if (field == std::end(BoneFields))
        {
            linker.Complain(user + " moves \"" + curve.Field + "\", which is no field");
            continue;
        }
        curve.Part = static_cast<BoneField>(field - std::begin(BoneFields));
        curve.TargetIndex = curve.Part < BoneField::Red ? linker.Find(data.Bones, curve.Target, user)
                                                        : linker.Find(data.Slots, curve.Target, user);
    }
    for (SlotChange& change : animation.Changes)
    {
        change.SlotIndex = linker.Find(data.Slots, change.Slot, user);
        change.Look = linker.Look(change.Slot, change.Picture, user);
    }
}

Asset<SkeletonData> LoadSkeleton(const std::filesystem::path& content, const std::string& name,
                                 Assets& assets)
{
    const std::string fileName = "skeletons/" + name + ".json";
    auto data = std::make_shared<SkeletonData>(ReadRecordFile<SkeletonData>(content, fileName, assets));
    Link(*data, fileName);
    return data;
}

// A picture that cannot be overlooked, on a single bone.
Asset<SkeletonData> MakePlaceholder(const Assets& assets)
{
    SkeletonData data;
    data.Name = "placeholder";
    data.Bones.emplace_back().Name = "Root";
    Slot& body = data.Slots.emplace_back();
    body.Name = "Body";
    body.Bone = "Root";
    body.Picture = "Placeholder";
    data.Skins.emplace_back().Pictures["Body/Placeholder"].Picture = assets.Placeholder<Sprite>();
    Link(data, data.Name);
    return std::make_shared<SkeletonData>(std::move(data));
}

} // namespace

void Link(SkeletonData& data, const std::string& fileName)
{
    Linker linker(fileName);
    for (Skin& skin : data.Skins)
    {
        skin.Looks.clear();
        for (const auto& [look, picture] : skin.Pictures)
            skin.Looks.push_back(
                linker.Looks.try_emplace(look, static_cast<int>(linker.Looks.size())).first->second);
    }
    data.LookCount = static_cast<int>(linker.Looks.size());

    for (std::size_t index = 0; index < data.Bones.size(); ++index)
    {
        Bone& bone = data.Bones[index];
        if (bone.Parent.empty())
            continue;
        bone.ParentIndex = linker.Find(data.Bones, bone.Parent, "bone \"" + bone.Name + "\"");
        if (bone.ParentIndex >= static_cast<int>(index))
            linker.Complain("bone \"" + bone.Name + "\" comes before its parent");
    }
    for (Slot& slot : data.Slots)
    {
        const std::string user = "slot \"" + slot.Name + "\"";
        slot.BoneIndex = linker.Find(data.Bones, slot.Bone, user);
        slot.Look = linker.Look(slot.Name, slot.Picture, user);
    }
    for (SkeletonAnimation& animation : data.Animations)
        LinkAnimation(animation, data, linker);
    if (!linker.Mistakes.empty())
        throw ContentError(linker.Mistakes);
}

void AddSkeletons(Assets& assets, const std::filesystem::path& content)
{
    assets.SetLoader<SkeletonData>([&assets, content](const std::string& name)
                                   { return LoadSkeleton(content, name, assets); },
                                   MakePlaceholder(assets));
}

} // namespace Engine
