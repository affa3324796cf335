#pragma once

#include "engine/stage/Stage.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarRegistry.h"
#include "people/avatars/AvatarView.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace Vorsk::Shared
{

// Makes the figures of players. They breathe and blink from the start; those for canvases fill the rectangle
// of their parent.
class AvatarFactory
{
public:
    AvatarFactory(const AvatarRegistry& registry, Engine::Assets& assets, Engine::Stage& stage)
        : _registry(registry)
        , _assets(assets)
        , _stage(stage)
    {
    }

    // In the world.
    AvatarView& GetAvatarView(const Online::PlayerAvatar& avatar, Engine::Object& parent);
    AvatarView& GetAvatarView(Engine::Object& parent);

    // On a canvas. A profile without an avatar has a look of its own.
    AvatarView& GetAvatarViewUI(const std::optional<Online::PlayerAvatar>& avatar, Engine::Object& parent);
    AvatarView& GetAvatarViewUI(std::int64_t type, Engine::Object& parent);
    AvatarView& CreateAvatarViewUI(Engine::Object& parent);

    void UpdateAvatarView(const Online::PlayerAvatar& avatar, AvatarView& view) const;

private:
    AvatarView& Make(std::int64_t type, Engine::AssetPath<Engine::Template> AvatarDefinition::*place,
                     Engine::Object& parent);

    const AvatarRegistry& _registry;
    Engine::Assets& _assets;
    Engine::Stage& _stage;
    std::map<std::string, Engine::Asset<Engine::Template>> _templates; // read when first needed
};

} // namespace Vorsk::Shared
