#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/RenderQueue.h"

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>

namespace Engine
{
class Camera;
class Texture;
} // namespace Engine

// Single objects of the world as textures, which the interface can show.
// Nothing in the game uses this.
namespace Vorsk::Shared
{

enum class RenderChannel : std::int32_t
{
    Avatar1 = 0,
    AvatarAtlas = 1,
    Pet1 = 2,
    Pet2 = 3,
    Effect1 = 4
};

// The cameras of the channels, each with the texture that it draws into.
class OffscreenRenderSetup : public Engine::Component
{
public:
    Engine::Ref<Engine::Camera> avatar1;
    Engine::Ref<Engine::Camera> avatarAtlas;
    Engine::Ref<Engine::Camera> pet1;
    Engine::Ref<Engine::Camera> pet2;
    Engine::Ref<Engine::Camera> effect1;
    Engine::Vec2f TextureSize{512, 512};

    // In the order of the channels.
    std::array<Engine::Camera*, 5> Cameras() const;
};
BOOST_DESCRIBE_STRUCT(OffscreenRenderSetup, (), (avatar1, avatarAtlas, pet1, pet2, effect1, TextureSize))

// Switches its channel off when it dies, unless somebody shows another object there by then.
class IChannelHandle
{
public:
    virtual ~IChannelHandle() = default;
    virtual void Dispose() = 0;
};

class IOffscreenRenderer
{
public:
    virtual ~IOffscreenRenderer() = default;

    // Fits what the object itself draws into the channel's view.
    virtual std::unique_ptr<IChannelHandle> EnableChannel(RenderChannel channel, Engine::Object& shownObject,
                                                          bool disposeOnDisable) = 0;
    // Fits these bounds, in the world.
    virtual std::unique_ptr<IChannelHandle> EnableChannel(RenderChannel channel, Engine::Object& shownObject,
                                                          Engine::Box bounds, bool disposeOnDisable) = 0;
    virtual void DisableChannel(RenderChannel channel) = 0;
    virtual std::shared_ptr<Engine::Texture> ChannelToTexture(RenderChannel channel) = 0;
};

class OffscreenRenderer final : public IOffscreenRenderer
{
public:
    using RenderSetupFactory = std::function<OffscreenRenderSetup&()>;

    // The setup is made when it is first needed, and again after its scene has taken it away.
    explicit OffscreenRenderer(RenderSetupFactory renderSetupFactory)
        : _renderSetupFactory(std::move(renderSetupFactory))
    {
    }

    std::unique_ptr<IChannelHandle> EnableChannel(RenderChannel channel, Engine::Object& shownObject,
                                                  bool disposeOnDisable) override;
    std::unique_ptr<IChannelHandle> EnableChannel(RenderChannel channel, Engine::Object& shownObject,
                                                  Engine::Box bounds, bool disposeOnDisable) override;
    void DisableChannel(RenderChannel channel) override;
    std::shared_ptr<Engine::Texture> ChannelToTexture(RenderChannel channel) override;

private:
    class ChannelHandle;

    struct ShownObjectState
    {
        Engine::Ref<Engine::Object> ShownObject;
        int Version = 0;
        bool Dispose = false;
    };

    static constexpr float ViewportPadding = 0.95f; // the part of the view that an object fills

    Engine::Camera& CameraOf(RenderChannel channel);
    int ClearState(RenderChannel channel);
    void DisableIfLatest(RenderChannel channel, int version);

    RenderSetupFactory _renderSetupFactory;
    Engine::Ref<OffscreenRenderSetup> _renderSetup;
    std::map<RenderChannel, ShownObjectState> _channelStates;
};

} // namespace Vorsk::Shared
