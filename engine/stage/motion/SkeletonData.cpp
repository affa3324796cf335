/*
 * Turns the JSON of a skeleton into a SkeletonData whose names have become indices, and hands that
 * to Assets as a loader. A load reads the fields first and links them after, and each of the two
 * steps collects its mistakes and throws them together. Large files are read on threads of their
 * own from the construction of Skeletons on, and their linked result is shared by later loads;
 * smaller ones are read anew at each call. The placeholder is built in code but passes through the
 * same Link.
 */
#include "engine/stage/motion/SkeletonData.h"

#include "engine/stage/DataReader.h"
#include "engine/stage/Mistakes.h"
#include "engine/stage/motion/Motion.h"

#include <algorithm>
#include <cstdint>
#include <future>
#include <map>
#include <system_error>
#include <utility>

namespace Engine
{

namespace
{

// In the order of BoneField: LinkAnimation casts the index found here to that enum. A name added
// or moved in only one of the two would make curves drive the wrong field.
constexpr std::string_view boneFields[] = {"Position.x", "Position.y", "Rotation", "Scale.x", "Scale.y",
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
        // Of several things with the same name, the first one is found.
        const auto found = std::ranges::find(things, name, &T::Name);
        if (found != things.end())
            return static_cast<int>(found - things.begin());
        Complain(user + " names \"" + name + "\", which is missing");
        return -1;
    }

    int Look(const std::string& slot, const std::string& picture, const std::string& user)
    {
        // An empty name is a valid way to show nothing, so it yields -1 without a complaint. An
        // unknown one yields -1 too, but its complaint makes Link throw.
        if (picture.empty())
            return -1;
        const auto found = Looks.find(slot + "/" + picture);
        if (found != Looks.end())
            return found->second;
        Complain(user + " shows \"" + slot + "/" + picture + "\", which no skin has");
        return -1;
    }

    void Complain(const std::string& reason) { AddMistake(Mistakes, _fileName + ": " + reason); }

    // Keyed by "slot/picture". Link fills it from the skins before it asks for the look of a slot
    // or a change.
    std::map<std::string, int> Looks;
    std::string Mistakes;

private:
    // Not a copy, so the string must outlive the linker.
    const std::string& _fileName;
};

void LinkAnimation(SkeletonAnimation& animation, const SkeletonData& data, Linker& linker)
{
    const std::string user = "animation \"" + animation.Name + "\"";
    for (BoneCurve& curve : animation.Curves)
    {
        const auto field = std::ranges::find(boneFields, curve.Field);
        if (field == std::end(boneFields))
        {
            linker.Complain(user + " moves \"" + curve.Field + "\", which is no field");
            // The target isn't looked up, since without a field it is unclear whether it is a bone
            // or a slot.
            continue;
        }
        curve.Part = static_cast<BoneField>(field - std::begin(boneFields));
        // "Scale.y" has index 4, below Red at 5, so its target is a bone; "Tint.a" has index 8 and
        // belongs to a slot.
        curve.TargetIndex = curve.Part < BoneField::Red ? linker.Find(data.Bones, curve.Target, user)
                                                        : linker.Find(data.Slots, curve.Target, user);
    }
    for (SlotChange& change : animation.Changes)
    {
        change.SlotIndex = linker.Find(data.Slots, change.Slot, user);
        change.Look = linker.Look(change.Slot, change.Picture, user);
    }
}

// The great figures come again in every scene, and parsing one takes longer than a frame. So they are parsed
// beside the game's start, and stay once they have been needed.
class Skeletons
{
public:
    // The map is filled only here, and the threads never touch it. An exception in one of them
    // stays in its future until Load asks for it.
    Skeletons(std::filesystem::path content, Assets& assets)
        : _content(std::move(content))
        , _assets(assets)
    {
        std::error_code ignored; // without skeletons there is nothing to parse
        for (const auto& file : std::filesystem::directory_iterator(_content / "skeletons", ignored))
            if (file.file_size(ignored) > GreatSize)
                _great[file.path().stem()].Coming = std::async(std::launch::async, ReadDataFile, file.path());
    }

    Asset<SkeletonData> Load(const std::string& name)
    {
        const auto great = _great.find(name);
        if (great == _great.end())
            return Read(name, ReadDataFile(_content / FileName(name)));
        auto& [coming, skeleton] = great->second;
        // Waits if the thread is still reading. The future gives its value only once, so after a
        // failed attempt it is no longer valid, and the next call reads the file itself.
        if (!skeleton)
            skeleton = Read(name, coming.valid() ? coming.get() : ReadDataFile(_content / FileName(name)));
        return skeleton;
    }

private:
    // In bytes; a file of exactly this size isn't great.
    static constexpr std::uintmax_t GreatSize = 300'000;

    struct Great
    {
        std::future<DataValue> Coming; // for the first attempt
        Asset<SkeletonData> Skeleton;
    };

    static std::string FileName(const std::string& name) { return "skeletons/" + name + ".json"; }

    Asset<SkeletonData> Read(const std::string& name, const DataValue& file) const
    {
        const DataReader reader(FileName(name), _assets);
        auto data = std::make_shared<SkeletonData>();
        reader.ReadFields(file, *data);
        reader.ComplainAboutUnread(file);
        if (const std::string mistakes = reader.Mistakes(); !mistakes.empty())
            throw ContentError(mistakes);
        // Only after the fields were read without mistakes, so names that lead nowhere are
        // reported once the file itself is in order.
        Link(*data, FileName(name));
        return data;
    }

    std::filesystem::path _content;
    Assets& _assets;
    std::map<std::string, Great> _great;
};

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
    // The key has to be the slot's name, a slash and the slot's picture, or Link would throw. It
    // becomes look 0.
    data.Skins.emplace_back().Pictures["Body/Placeholder"].Picture = assets.Placeholder<Sprite>();
    Link(data, data.Name);
    return std::make_shared<SkeletonData>(std::move(data));
}

} // namespace

// Works in place and in a fixed order: the skins number the looks that slots and animations then
// refer to. After a throw the data is left partly linked.
void Link(SkeletonData& data, const std::string& fileName)
{
    Linker linker(fileName);
    for (Skin& skin : data.Skins)
    {
        // Linking the same data again must not append to the old numbers.
        skin.Looks.clear();
        for (const auto& [look, picture] : skin.Pictures)
            skin.Looks.push_back(
                linker.Looks.try_emplace(look, static_cast<int>(linker.Looks.size())).first->second);
    }
    // With "Body/A" and "Body/B" in one skin and "Body/B" and "Hat/C" in the next, their Looks are
    // 0, 1 and 1, 2, and the count is 3.
    data.LookCount = static_cast<int>(linker.Looks.size());

    for (std::size_t index = 0; index < data.Bones.size(); ++index)
    {
        Bone& bone = data.Bones[index];
        if (bone.Parent.empty())
            continue;
        bone.ParentIndex = linker.Find(data.Bones, bone.Parent, "bone \"" + bone.Name + "\"");
        // Also catches a bone that is its own parent. One pass from front to back can thus rely on
        // parents being done; a missing parent is -1 and isn't reported twice.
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
    // The loader shares ownership, so the kept skeletons and pending reads last as long as it
    // does. They hold a reference to the assets.
    const auto skeletons = std::make_shared<Skeletons>(content, assets);
    assets.SetLoader<SkeletonData>([skeletons](const std::string& name) { return skeletons->Load(name); },
                                   MakePlaceholder(assets));
}

} // namespace Engine
