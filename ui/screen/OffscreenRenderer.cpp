/*
 * Shows objects to cameras that draw into textures, one camera for each channel. CameraOf builds
 * the whole setup on first use; EnableChannel scales an object into the view, replaces what the
 * channel showed and returns a handle. Disposing or destroying the handle switches the channel
 * off, unless a newer version is on show. Handles refer to the renderer, which has to outlive
 * them.
 */
#include "ui/screen/OffscreenRenderer.h"

#include "engine/base/Errors.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Object.h"
#include "engine/stage/Texture.h"

#include <algorithm>
#include <bit>

namespace Vorsk::Shared
{

// A channel's number is the index into this array, so the order here decides which camera it gets.
std::array<Engine::Camera*, 5> OffscreenRenderSetup::Cameras() const
{
    return {avatar1.Get(), avatarAtlas.Get(), pet1.Get(), pet2.Get(), effect1.Get()};
}

class OffscreenRenderer::ChannelHandle final : public IChannelHandle
{
public:
    ChannelHandle(RenderChannel channel, int version, OffscreenRenderer& renderer)
        : _channel(channel)
        , _version(version)
        , _offscreenRenderer(renderer)
    {
    }
    ~ChannelHandle() override
    {
        if (!_isDisposed)
            ChannelHandle::Dispose();
    }

    void Dispose() override
    {
        // Keeps the destructor from releasing the channel a second time.
        _isDisposed = true;
        _offscreenRenderer.DisableIfLatest(_channel, _version);
    }

private:
    RenderChannel _channel;
    int _version;
    bool _isDisposed = false;
    OffscreenRenderer& _offscreenRenderer;
};

Engine::Camera& OffscreenRenderer::CameraOf(RenderChannel channel)
{
    const auto index = std::size_t(channel);
    // The 5 has to match the length of Cameras().
    if (index >= 5)
        throw Engine::ArgumentOutOfRangeError("channel", "There is no render channel " +
                                                             std::to_string(int(channel)) + ".");
    if (!_renderSetup)
    {
        // Whichever method asks first, even for a texture or to disable a channel, makes all five
        // cameras; they stay off until EnableChannel turns one on.
        _renderSetup = _renderSetupFactory();
        const Engine::Vec2f size = _renderSetup->TextureSize;
        for (Engine::Camera* camera : _renderSetup->Cameras())
        {
            camera->Target = std::make_shared<Engine::Texture>(int(size.x), int(size.y));
            camera->SetEnabled(false);
        }
    }
    return *_renderSetup->Cameras()[index];
}

std::unique_ptr<IChannelHandle>
OffscreenRenderer::EnableChannel(RenderChannel channel, Engine::Object& shownObject, bool disposeOnDisable)
{
    // Needs a Drawable on the object; for others the caller hands in the bounds.
    return EnableChannel(channel, shownObject, shownObject.Get<Engine::Drawable>().Bounds(),
                         disposeOnDisable);
}

std::unique_ptr<IChannelHandle> OffscreenRenderer::EnableChannel(RenderChannel channel,
                                                                 Engine::Object& shownObject,
                                                                 Engine::Box bounds, bool disposeOnDisable)
{
    Engine::Camera& camera = CameraOf(channel);
    camera.SetEnabled(true);

    const Engine::Vec2f extent = (bounds.Max - bounds.Min) * 0.5f;
    const Engine::Vec2f centre = (bounds.Max + bounds.Min) * 0.5f;
    // The tighter side decides, with the view taken as square: half extents of 0.5 by 1 before a
    // camera of Size 2 give min(4, 2) = 2.
    const float fit = std::min(camera.Size / extent.x, camera.Size / extent.y);
    const Engine::Vec3f position = shownObject.WorldPosition();
    // An object's origin needn't lie in the middle of its bounds; this is the way from one to the
    // other, taken back by the move below.
    const Engine::Vec3f offset{centre.x - position.x, centre.y - position.y, 0};
    const float size = fit * ViewportPadding;
    shownObject.LocalScale = {size, size, size};
    shownObject.SetWorldPosition(camera.Owner().WorldPosition() - fit * offset);
    // Layers is a mask and Layer an index: a mask of 8 gives 3, the lowest layer that this camera
    // sees.
    shownObject.Layer = std::countr_zero(camera.Layers);

    // Drops the previous object, destroying it if that was agreed, and counts on from its version:
    // an empty channel starts at 1, and 3 follows 2.
    const int version = ClearState(channel) + 1;
    _channelStates[channel] = {shownObject, version, disposeOnDisable};
    return std::make_unique<ChannelHandle>(channel, version, *this);
}

// Asks for no version, so it ends whatever is on show.
void OffscreenRenderer::DisableChannel(RenderChannel channel)
{
    CameraOf(channel).SetEnabled(false);
    ClearState(channel);
}

std::shared_ptr<Engine::Texture> OffscreenRenderer::ChannelToTexture(RenderChannel channel)
{
    return CameraOf(channel).Target;
}

// Answers the version that was there, or 0.
int OffscreenRenderer::ClearState(RenderChannel channel)
{
    const auto found = _channelStates.find(channel);
    if (found == _channelStates.end())
        return 0;
    // A copy, as the entry is erased before its object is destroyed.
    const ShownObjectState state = found->second;
    _channelStates.erase(found);
    if (state.Dispose && state.ShownObject)
        state.ShownObject->Destroy();
    return state.Version;
}

void OffscreenRenderer::DisableIfLatest(RenderChannel channel, int version)
{
    // With version 2 on show, the handle of version 1 does nothing, while that of version 2
    // switches the channel off. For an empty channel the camera is just switched off again.
    const auto state = _channelStates.find(channel);
    if (state == _channelStates.end() || version >= state->second.Version)
        DisableChannel(channel);
}

} // namespace Vorsk::Shared
