#include "people/avatars/AvatarFactory.h"

#include "engine/base/Errors.h"

#include <algorithm>

namespace Vorsk::Shared
{

const AvatarDefinition* AvatarRegistry::GetAvatarDefinition(std::int64_t type) const
{
    const auto found = std::ranges::find(Definitions, type, &AvatarDefinition::Type);
    return found == Definitions.end() ? nullptr : &*found;
}

AvatarView& AvatarFactory::Make(std::int64_t type,
                                Engine::AssetPath<Engine::Template> AvatarDefinition::*place,
                                Engine::Object& parent)
{
    const AvatarDefinition* definition = _registry.GetAvatarDefinition(type);
    if (!definition)
        throw Engine::ArgumentError("There is no avatar of type " + std::to_string(type) + ".");
    const std::string& path = (definition->*place).Path;
    Engine::Asset<Engine::Template>& loaded = _templates[path];
    if (!loaded)
        loaded = _assets.Load<Engine::Template>(path);
    return _stage.Instantiate(loaded, parent).Get<AvatarView>();
}

AvatarView& AvatarFactory::GetAvatarView(const Online::PlayerAvatar& avatar, Engine::Object& parent)
{
    AvatarView& view = GetAvatarView(parent);
    UpdateAvatarView(avatar, view);
    return view;
}

AvatarView& AvatarFactory::GetAvatarView(Engine::Object& parent)
{
    return Make(AvatarRegistry::Avatar, &AvatarDefinition::World, parent);
}

AvatarView& AvatarFactory::GetAvatarViewUI(const std::optional<Online::PlayerAvatar>& avatar,
                                           Engine::Object& parent)
{
    if (!avatar)
        return GetAvatarViewUI(AvatarRegistry::Nobody, parent);
    AvatarView& view = CreateAvatarViewUI(parent);
    UpdateAvatarView(*avatar, view);
    return view;
}

AvatarView& AvatarFactory::GetAvatarViewUI(std::int64_t type, Engine::Object& parent)
{
    return Make(type, &AvatarDefinition::UI, parent);
}

AvatarView& AvatarFactory::CreateAvatarViewUI(Engine::Object& parent)
{
    return GetAvatarViewUI(AvatarRegistry::Avatar, parent);
}

void AvatarFactory::UpdateAvatarView(const Online::PlayerAvatar& avatar, AvatarView& view) const
{
    // Records of other players may hold anything.
    const auto number = [](std::int64_t id)
    { return static_cast<int>(std::clamp<std::int64_t>(id, -1, 99)); };
    const auto atLeastOne = [&](std::int64_t id) { return std::max(1, number(id)); };
    view.SetHead(avatar.headId == 0 ? 1 : number(avatar.headId));
    view.SetSkinColor(atLeastOne(avatar.skinToneId));
    view.SetHair(number(avatar.hairId));
    view.SetEyebrow(number(avatar.eyeBrowId));
    view.SetHairColor(atLeastOne(avatar.hairColorId));
    view.SetIris(atLeastOne(avatar.eyeColorId));
    view.SetGlasses(number(avatar.accessoryId));
    view.SetFacialHair(number(avatar.facialHairId));
    view.SetFacialHairColor(number(avatar.facialHairColorId));
    view.ApplySkins();
}

} // namespace Vorsk::Shared
