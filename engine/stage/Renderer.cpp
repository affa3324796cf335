#include "engine/stage/Renderer.h"

#include "engine/stage/ShaderProgram.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Texture.h"
#include "engine/stage/VideoMemory.h"
#include "engine/stage/VideoTexture.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <limits>
#include <ranges>

// Colours are multiplied by their opacity when they reach the screen, and so are the textures in video
// memory: edges stay clean when a picture is scaled, and pictures that add their light need no other
// blending.
namespace Engine
{

namespace
{

// Light may brighten beyond white, which is cut before the opacity counts. A negative opacity adds the light
// to what is behind.
constexpr char plainShader[] = R"(
in vec4 PictureLight;
out vec4 Color;

void main()
{
    vec4 texel = Texel();
    Color = vec4(min(texel.rgb * PictureLight.rgb, texel.a) * abs(PictureLight.a),
                 texel.a * max(PictureLight.a, 0.0));
}
)";

// The same with a gradient, which colours by brightness, and with masks.
constexpr char richShader[] = R"(
uniform highp sampler2D Gradient;
uniform bool HasGradient;
in vec4 PictureLight;
in highp float Row;
out vec4 Color;

void main()
{
    vec4 texel = Texel();
    if (HasGradient && Row > -0.5) // a negative row keeps the colours
    {
        highp vec2 size = vec2(textureSize(Gradient, 0));
        highp float brightness = dot(texel.rgb, vec3(0.299, 0.587, 0.114)) / max(texel.a, 0.001);
        highp vec2 place = vec2(brightness * (size.x - 1.0) + 0.5, Row + 0.5) / size;
        texel = texture(Gradient, place) * texel.a;
    }
    Color = vec4(min(texel.rgb * PictureLight.rgb, texel.a) * abs(PictureLight.a),
                 texel.a * max(PictureLight.a, 0.0));
    Color *= Opening();
}
)";

constexpr char maskShader[] = R"(
in vec4 PictureLight;
out vec4 Color;

void main()
{
    Color = vec4(Texel().a * PictureLight.a * Opening());
}
)";

constexpr int bytesAFrame = 16 << 20;

Projection ProjectionOf(const View& view, Vec2f pixels)
{
    const Affine seen = view.Eye.Inverse();
    const float width = view.Size * pixels.x / pixels.y;
    const auto scaled = [&](Vec3f axis) { return Vec2f{axis.x / width, axis.y / view.Size}; };
    return {scaled(seen.X), scaled(seen.Y), scaled(seen.Origin)};
}

// A canvas that is so many units wide.
Projection ProjectionOfCanvas(float width, Vec2f pixels)
{
    return {{2 / width, 0}, {0, 2 / width * pixels.x / pixels.y}, {-1, -1}};
}

} // namespace

struct Renderer::Device
{
    // Where a view is drawn.
    struct Target
    {
        GLuint Framebuffer;
        Vec2f Pixels;
        const Texture* CanvasTarget = nullptr;
    };

    VideoContext Context = std::make_shared<int>();
    ShaderProgram Plain{plainShader};
    ShaderProgram Rich{richShader};
    ShaderProgram Mask{maskShader};
    GLint HasGradient = Rich.Uniform("HasGradient");
    GLuint VertexArray = 0;
    GLuint Buffers[2] = {};
    GLsync LastFrame = nullptr;
    bool HasDrawnAll = false; // nobody waits for the next frame before the first one is whole
    VideoMemory Textures{Context};
    std::vector<std::unique_ptr<VideoTexture>> MaskTextures;
    Vec2f MaskSize;
    // Those that the present view needs. Each is a colour of a mask texture.
    std::vector<int> MaskChannels;

    Device()
    {
        glGenVertexArrays(1, &VertexArray);
        glBindVertexArray(VertexArray);
        glGenBuffers(2, Buffers);
        glBindBuffer(GL_ARRAY_BUFFER, Buffers[0]);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, Buffers[1]);
        const auto attribute = [](GLuint location, int count, std::size_t offset)
        {
            glEnableVertexAttribArray(location);
            glVertexAttribPointer(location, count, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                                  reinterpret_cast<const void*>(offset));
        };
        attribute(0, 2, offsetof(Vertex, Position));
        attribute(1, 2, offsetof(Vertex, Uv));
        attribute(2, 4, offsetof(Vertex, Light));
        attribute(3, 1, offsetof(Vertex, GradientRow));
        attribute(4, 1, offsetof(Vertex, Swelling));
    }

    ~Device()
    {
        glDeleteSync(LastFrame);
        glDeleteBuffers(2, Buffers);
        glDeleteVertexArrays(1, &VertexArray);
    }

    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

    void Bind(int unit, const Texture* texture);

    void DrawView(const RenderQueue& queue, const View& view, const Target& target, Statistics& statistics);
    void DrawCanvases(const RenderQueue& queue, float width, const Target& target, Statistics& statistics);

private:
    template <class Selects>
    void DrawPieces(const RenderQueue& queue, const Projection& projection, const Target& target,
                    Selects selects, Statistics& statistics);
    void DrawMasks(const RenderQueue& queue, const Projection& projection, const Target& target,
                   bool isOnCanvas, Statistics& statistics);
    void UseMasks(const ShaderProgram& program, Masking masking, int channel);

    // What comes may be drawn before anybody can see it, to have its pictures ready.
    static bool IsSeen(const RenderQueue& queue, const RenderQueue::Piece& piece)
    {
        return std::ranges::any_of(queue.Indices().subspan(piece.FirstIndex, piece.IndexCount),
                                   [&](std::uint32_t index)
                                   { return std::abs(queue.Vertices()[index].Light.a) > 1.0f / 255; });
    }

    static void DrawPiece(const RenderQueue::Piece& piece, Statistics& statistics)
    {
        glDrawElements(GL_TRIANGLES, GLsizei(piece.IndexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(std::size_t(piece.FirstIndex) * sizeof(std::uint32_t)));
        ++statistics.DrawCalls;
    }
};

void Renderer::Device::Bind(int unit, const Texture* texture)
{
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    const VideoTexture& video = texture ? Textures.Find(*texture) : Textures.White;
    glBindTexture(GL_TEXTURE_2D, video.Name());
}

void Renderer::Device::DrawView(const RenderQueue& queue, const View& view, const Target& target,
                                Statistics& statistics)
{
    if (view.Background)
    {
        const Color color = *view.Background;
        glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
        glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    const auto isSeen = [&](const RenderQueue::Piece& piece)
    { return !piece.Order.IsOnCanvas && (view.Layers >> piece.ObjectLayer & 1) != 0; };
    DrawPieces(queue, ProjectionOf(view, target.Pixels), target, isSeen, statistics);
}

void Renderer::Device::DrawCanvases(const RenderQueue& queue, float width, const Target& target,
                                    Statistics& statistics)
{
    const auto isOnCanvas = [&](const RenderQueue::Piece& piece)
    { return piece.Order.IsOnCanvas && piece.CanvasTarget == target.CanvasTarget; };
    DrawPieces(queue, ProjectionOfCanvas(width, target.Pixels), target, isOnCanvas, statistics);
}

template <class Selects>
void Renderer::Device::DrawPieces(const RenderQueue& queue, const Projection& projection,
                                  const Target& target, Selects selects, Statistics& statistics)
{
    MaskChannels.clear();
    const auto isNeeded = [this](int channel)
    { return std::ranges::find(MaskChannels, channel) != MaskChannels.end(); };
    const auto need = [&](int channel)
    {
        if (!isNeeded(channel))
            MaskChannels.push_back(channel);
    };
    bool isOnCanvas = false;
    for (const RenderQueue::Piece& piece : queue.Pieces())
        if (piece.Brush.Masking != Masking::None && selects(piece))
        {
            isOnCanvas = piece.Order.IsOnCanvas;
            need(piece.MaskChannel);
        }
    for (const RenderQueue::MaskSet& set : std::views::reverse(queue.MaskSets()))
        if (set.Outer && isNeeded(set.Channel))
            need(queue.MaskSets()[*set.Outer].Channel);
    if (!MaskChannels.empty())
        DrawMasks(queue, projection, target, isOnCanvas, statistics);

    glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
    glViewport(0, 0, GLsizei(target.Pixels.x), GLsizei(target.Pixels.y));
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    const ShaderProgram* used = nullptr;
    for (const RenderQueue::Piece& piece : queue.Pieces())
    {
        if (!selects(piece))
            continue;
        const bool isMasked = piece.Brush.Masking != Masking::None;
        const ShaderProgram& program = piece.Brush.Gradient || isMasked ? Rich : Plain;
        if (&program != used)
            program.Use(projection);
        used = &program;
        const int missing = Textures.MissingPictures;
        Bind(ShaderProgram::PictureUnit, piece.Brush.Texture);
        if (Textures.MissingPictures > missing && IsSeen(queue, piece))
            ++statistics.Holes;
        program.SetPicture(piece.Brush.Texture);
        if (&program == &Rich)
        {
            Bind(ShaderProgram::GradientUnit, piece.Brush.Gradient);
            glUniform1i(HasGradient, piece.Brush.Gradient != nullptr);
            UseMasks(Rich, piece.Brush.Masking, piece.MaskChannel);
        }
        DrawPiece(piece, statistics);
    }
}

void Renderer::Device::DrawMasks(const RenderQueue& queue, const Projection& projection, const Target& target,
                                 bool isOnCanvas, Statistics& statistics)
{
    if (MaskSize != target.Pixels)
        MaskTextures.clear();
    MaskSize = target.Pixels;
    Mask.Use(projection);
    glViewport(0, 0, GLsizei(target.Pixels.x), GLsizei(target.Pixels.y));
    glBlendEquation(GL_MAX);
    std::ranges::sort(MaskChannels);
    std::size_t cleared = 0; // textures
    for (const int channel : MaskChannels)
    {
        const auto texture = std::size_t(channel / RenderQueue::ChannelsInTexture);
        while (texture >= MaskTextures.size())
        {
            glActiveTexture(GL_TEXTURE0 + ShaderProgram::MaskUnit);
            MaskTextures.push_back(std::make_unique<VideoTexture>(Context));
            MaskTextures.back()->Allocate(int(MaskSize.x), int(MaskSize.y), GL_NEAREST);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, MaskTextures[texture]->ToDrawInto());
        if (cleared <= texture)
        {
            glClearColor(0, 0, 0, 0);
            glClear(GL_COLOR_BUFFER_BIT);
            cleared = texture + 1;
        }
        glColorMask(channel % 4 == 0, channel % 4 == 1, channel % 4 == 2, channel % 4 == 3);
        for (const RenderQueue::MaskSet& set : queue.MaskSets())
            if (set.Channel == channel && set.IsOnCanvas == isOnCanvas &&
                (!isOnCanvas || set.CanvasTarget == target.CanvasTarget))
            {
                set.Outer ? UseMasks(Mask, Masking::Inside, queue.MaskSets()[*set.Outer].Channel)
                          : UseMasks(Mask, Masking::None, 0);
                for (const std::uint32_t number : queue.MasksOf(set))
                {
                    const RenderQueue::Piece& shape = queue.Masks()[number].Shape;
                    const int missing = Textures.MissingPictures;
                    Bind(ShaderProgram::PictureUnit, shape.Brush.Texture);
                    statistics.Holes += Textures.MissingPictures - missing;
                    Mask.SetPicture(shape.Brush.Texture);
                    DrawPiece(shape, statistics);
                }
            }
        glColorMask(true, true, true, true);
    }
    glBlendEquation(GL_FUNC_ADD);
}

void Renderer::Device::UseMasks(const ShaderProgram& program, Masking masking, int channel)
{
    program.SetMasking(masking, channel);
    glActiveTexture(GL_TEXTURE0 + ShaderProgram::MaskUnit);
    const VideoTexture& masks = masking == Masking::None
                                    ? Textures.White
                                    : *MaskTextures[std::size_t(channel / RenderQueue::ChannelsInTexture)];
    glBindTexture(GL_TEXTURE_2D, masks.Name());
}

Renderer::Renderer()
    : _device(std::make_unique<Device>())
{
}

Renderer::~Renderer() = default;

void Renderer::StartAfresh()
{
    _device = nullptr;
    _device = std::make_unique<Device>();
}

void Renderer::Draw(Stage& stage, bool mayStay)
{
    // No more than one frame waits for the graphics processor, or touches would be answered late.
    if (_device->LastFrame)
    {
        glClientWaitSync(_device->LastFrame, GL_SYNC_FLUSH_COMMANDS_BIT, GL_TIMEOUT_IGNORED);
        glDeleteSync(_device->LastFrame);
    }
    _device->Textures.BytesToSend = _device->HasDrawnAll ? bytesAFrame : std::numeric_limits<int>::max();
    const bool onlyAsks = mayStay && _statistics.Holes > 0;
    if (onlyAsks)
    {
        glEnable(GL_SCISSOR_TEST);
        glScissor(0, 0, 0, 0);
        DrawTo(0, stage);
        glDisable(GL_SCISSOR_TEST);
    }
    if (!onlyAsks || _statistics.Holes == 0)
        DrawTo(0, stage);
    _device->HasDrawnAll |= _statistics.Holes == 0;
    _device->LastFrame = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}

void Renderer::DrawTo(unsigned framebuffer, Stage& stage)
{
    _device->Textures.Halvings = std::max(0, std::ilogb(stage.Screen.UnitsPerPixel()));
    _queue.Clear();
    stage.Draw(_queue);
    _queue.Sort();
    _statistics = {0, int(_queue.Vertices().size())};
    _device->Textures.MissingPictures = 0;

    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBindVertexArray(_device->VertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, _device->Buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_queue.Vertices().size_bytes()), _queue.Vertices().data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(_queue.Indices().size_bytes()), _queue.Indices().data(),
                 GL_STREAM_DRAW);

    const auto targetIn = [this](const Texture& texture)
    {
        return Device::Target{_device->Textures.Find(texture).ToDrawInto(),
                              {float(texture.Width()), float(texture.Height())},
                              &texture};
    };
    for (const Texture* texture : _queue.CanvasTargets())
    {
        const Device::Target target = targetIn(*texture);
        glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        _device->DrawCanvases(_queue, target.Pixels.x, target, _statistics);
    }

    const Device::Target screen{framebuffer, stage.Screen.Size};
    if (std::ranges::none_of(_queue.Views(), [](const View& view) { return !view.Target; }))
    {
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    for (const View& view : _queue.Views())
        _device->DrawView(_queue, view, view.Target ? targetIn(*view.Target) : screen, _statistics);
    _device->DrawCanvases(_queue, stage.Screen.Size.x * stage.Screen.UnitsPerPixel(), screen, _statistics);
    _statistics.MissingPictures = _device->Textures.MissingPictures;
}

std::shared_ptr<Texture> Renderer::Screenshot(Stage& stage)
{
    auto picture = std::make_shared<Texture>(int(stage.Screen.Size.x), int(stage.Screen.Size.y));
    VideoTexture& video = _device->Textures.Find(*picture);
    _device->Textures.WaitsForFiles = true;
    DrawTo(video.ToDrawInto(), stage);
    _device->Textures.WaitsForFiles = false;
    glBindFramebuffer(GL_FRAMEBUFFER, video.ToDrawInto());
    const std::span<Pixel> pixels = picture->Change();
    glReadPixels(0, 0, picture->Width(), picture->Height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (Pixel& pixel : pixels)
        pixel.a = 255;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return picture;
}

} // namespace Engine
