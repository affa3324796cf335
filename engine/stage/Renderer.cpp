#include "engine/stage/Renderer.h"

#include "engine/stage/ChangedPlaces.h"
#include "engine/stage/ShaderProgram.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Texture.h"
#include "engine/stage/VideoMemory.h"
#include "engine/stage/VideoTexture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <cstring>
#include <limits>
#include <ranges>
#include <type_traits>
#include <utility>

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

constexpr Color black{0, 0, 0, 1};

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

// Around a box of the world, or of a canvas.
Box OnScreen(const Box& box, const Projection& projection, Vec2f pixels)
{
    const auto range = [&](float x, float y, float offset, float size)
    {
        const float middle = x * (box.Min.x + box.Max.x) / 2 + y * (box.Min.y + box.Max.y) / 2 + offset;
        const float half =
            (std::abs(x) * (box.Max.x - box.Min.x) + std::abs(y) * (box.Max.y - box.Min.y)) / 2;
        return std::pair((middle - half + 1) / 2 * size, (middle + half + 1) / 2 * size);
    };
    const auto [left, right] = range(projection.X.x, projection.Y.x, projection.Offset.x, pixels.x);
    const auto [bottom, top] = range(projection.X.y, projection.Y.y, projection.Offset.y, pixels.y);
    return {{left, bottom}, {right, top}};
}

template <class T>
void AddTo(std::uint64_t& look, std::span<const T> values)
{
    static_assert(sizeof(T) % sizeof(std::uint64_t) == 0 && std::is_trivially_copyable_v<T>);
    const auto* bytes = reinterpret_cast<const char*>(values.data());
    for (std::size_t place = 0; place < values.size_bytes(); place += sizeof(std::uint64_t))
    {
        std::uint64_t part = 0;
        std::memcpy(&part, bytes + place, sizeof part);
        look = (look ^ part) * 0x9E3779B97F4A7C15u;
        look ^= look >> 32;
    }
}

void ClearWith(Color color, GLbitfield buffers = GL_COLOR_BUFFER_BIT)
{
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(buffers);
}

// What comes may be drawn before anybody can see it, to have its pictures ready.
bool IsSeen(const RenderQueue& queue, const RenderQueue::Piece& piece)
{
    return std::ranges::any_of(queue.Indices().subspan(piece.FirstIndex, piece.IndexCount),
                               [&](std::uint32_t index)
                               { return std::abs(queue.Vertices()[index].Light.a) > 1.0f / 255; });
}

} // namespace

struct Renderer::Device
{
    // Where a view is drawn.
    struct Target
    {
        GLuint Framebuffer;
        Vec2f Pixels;
        float CanvasWidth; // units
        const Texture* CanvasTarget = nullptr;
        const Places* Changed = nullptr; // nothing else needs drawing
    };

    VideoContext Context = std::make_shared<VideoUse>();
    ShaderProgram Plain{plainShader};
    ShaderProgram Rich{richShader};
    ShaderProgram Mask{maskShader};
    GLint HasGradient = Rich.Uniform("HasGradient");
    GLuint VertexArray = 0;
    GLuint Buffers[3] = {};
    GLsync LastFrame = nullptr;
    bool HasDrawnAll = false; // nobody waits for the next frame before the first one is whole
    VideoMemory Textures{Context};
    ChangedPlaces Changes;
    std::vector<ChangedPlaces::Mark> Marks;
    std::vector<std::uint64_t> MaskLooks;
    std::vector<std::unique_ptr<VideoTexture>> MaskTextures;
    Vec2f MaskSize;
    // Where nobody tells the age of the window's buffers, the screen is drawn here, and copied.
    std::unique_ptr<VideoTexture> OwnScreen;
    GLuint OwnDepths = 0;
    Vec2f OwnSize;
    // Those that the present view needs. Each is a colour of a mask texture.
    std::vector<int> MaskChannels;

    Device()
    {
        glGenVertexArrays(1, &VertexArray);
        glBindVertexArray(VertexArray);
        glGenBuffers(3, Buffers);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, Buffers[1]);
        const auto attribute = [](GLuint location, int count, std::size_t size, std::size_t offset)
        {
            glEnableVertexAttribArray(location);
            glVertexAttribPointer(location, count, GL_FLOAT, GL_FALSE, GLsizei(size),
                                  reinterpret_cast<const void*>(offset));
        };
        glBindBuffer(GL_ARRAY_BUFFER, Buffers[0]);
        attribute(0, 2, sizeof(Vertex), offsetof(Vertex, Position));
        attribute(1, 2, sizeof(Vertex), offsetof(Vertex, Uv));
        attribute(2, 4, sizeof(Vertex), offsetof(Vertex, Light));
        attribute(3, 1, sizeof(Vertex), offsetof(Vertex, GradientRow));
        attribute(4, 1, sizeof(Vertex), offsetof(Vertex, Swelling));
        glBindBuffer(GL_ARRAY_BUFFER, Buffers[2]);
        attribute(5, 1, sizeof(float), 0);
    }

    ~Device()
    {
        glDeleteSync(LastFrame);
        glDeleteRenderbuffers(1, &OwnDepths);
        glDeleteBuffers(3, Buffers);
        glDeleteVertexArrays(1, &VertexArray);
    }

    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

    GLuint UseOwnScreen(Vec2f pixels);
    void ShowOwnScreen() const;
    void Send(const RenderQueue& queue) const;
    void Bind(int unit, const Texture* texture);

    using Pieces = std::span<const RenderQueue::Piece>;
    void DrawView(const RenderQueue& queue, Pieces pieces, const View& view, const Target& target,
                  Statistics& statistics);
    void DrawCanvases(const RenderQueue& queue, Pieces pieces, const Target& target, Statistics& statistics);
    void DrawAlone(const RenderQueue& queue, const View& view, const Target& target, Statistics& statistics)
    {
        glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
        if (view.Background)
            ClearWith(*view.Background);
        DrawView(queue, queue.Pieces(), view, target, statistics);
    }
    void MarkPictures(const RenderQueue& queue, std::span<const View> views, const Target& screen);
    // The same picture as all views and canvases one after the other, in less time: nothing is drawn below
    // what hides it, and nothing where the screen is right already.
    void DrawScreen(const RenderQueue& queue, std::span<const View> views, const Target& screen,
                    Statistics& statistics);

private:
    template <class Selects>
    void DrawPieces(const RenderQueue& queue, Pieces pieces, const Projection& projection,
                    const Target& target, Selects selects, Statistics& statistics);
    void DrawMasks(const RenderQueue& queue, const Projection& projection, const Target& target,
                   bool isOnCanvas, Statistics& statistics);
    void UseMasks(const ShaderProgram& program, Masking masking, int channel);

    static void DrawPiece(const RenderQueue::Piece& piece, Statistics& statistics)
    {
        glDrawElements(GL_TRIANGLES, GLsizei(piece.IndexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(std::size_t(piece.FirstIndex) * sizeof(std::uint32_t)));
        ++statistics.DrawCalls;
    }
};

void Renderer::Device::Send(const RenderQueue& queue) const
{
    const auto send = [](GLenum kind, GLuint buffer, auto data)
    {
        glBindBuffer(kind, buffer);
        glBufferData(kind, GLsizeiptr(data.size_bytes()), data.data(), GL_STREAM_DRAW);
    };
    glBindVertexArray(VertexArray);
    send(GL_ARRAY_BUFFER, Buffers[0], queue.Vertices());
    send(GL_ARRAY_BUFFER, Buffers[2], queue.Depths());
    send(GL_ELEMENT_ARRAY_BUFFER, Buffers[1], queue.Indices());
}

GLuint Renderer::Device::UseOwnScreen(Vec2f pixels)
{
    if (!OwnScreen || OwnSize != pixels)
    {
        glDeleteRenderbuffers(1, &OwnDepths);
        OwnSize = pixels;
        OwnScreen = std::make_unique<VideoTexture>(Context);
        OwnScreen->Allocate(int(pixels.x), int(pixels.y), GL_NEAREST);
        OwnScreen->ToDrawInto();
        glGenRenderbuffers(1, &OwnDepths);
        glBindRenderbuffer(GL_RENDERBUFFER, OwnDepths);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, int(pixels.x), int(pixels.y));
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, OwnDepths);
        Changes.Forget();
    }
    return OwnScreen->ToDrawInto();
}

void Renderer::Device::ShowOwnScreen() const
{
    const auto width = GLint(OwnSize.x);
    const auto height = GLint(OwnSize.y);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, OwnScreen->ToDrawInto());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void Renderer::Device::Bind(int unit, const Texture* texture)
{
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    const VideoTexture& video = texture ? Textures.Find(*texture) : Textures.White;
    glBindTexture(GL_TEXTURE_2D, video.Name());
}

// For each view, so that none goes unseen that differs in anything which decides its look.
void Renderer::Device::MarkPictures(const RenderQueue& queue, std::span<const View> views,
                                    const Target& screen)
{
    const auto lookOf = [&](const RenderQueue::Piece& piece, std::uint64_t mask)
    {
        std::uint64_t look = mask;
        AddTo(look, std::span<const std::uint64_t>(std::array{
                        Textures.LookOf(piece.Brush.Texture), Textures.LookOf(piece.Brush.Gradient),
                        std::uint64_t(piece.Brush.Masking), std::uint64_t(piece.IndexCount)}));
        AddTo(look, queue.Vertices().subspan(piece.FirstVertex, piece.VertexCount));
        return look;
    };
    MaskLooks.clear();
    for (const RenderQueue::MaskSet& set : queue.MaskSets())
    {
        std::uint64_t look = set.Outer ? MaskLooks[*set.Outer] : 1;
        for (const std::uint32_t number : queue.MasksOf(set))
            look = lookOf(queue.Masks()[number].Shape, look);
        MaskLooks.push_back(look);
    }

    Marks.clear();
    const auto mark = [&](const Projection& projection, const Color& background, auto selects)
    {
        std::uint64_t view = 0;
        AddTo(view, std::span(&projection, 1));
        AddTo(view, std::span(&background, 1));
        Marks.push_back({view, {{0, 0}, screen.Pixels}});
        for (std::size_t rank = 0; rank < queue.Count(); ++rank)
        {
            const RenderQueue::Piece& piece = queue.Drawn(rank);
            if (!selects(piece))
                continue;
            const auto masks = queue.MaskSetOver(rank);
            Marks.push_back({lookOf(piece, masks ? MaskLooks[*masks] : 0),
                             OnScreen(piece.Bounds, projection, screen.Pixels)});
        }
    };
    for (const View& view : views)
        mark(ProjectionOf(view, screen.Pixels), view.Background.value_or(black),
             [&](const RenderQueue::Piece& piece)
             { return !piece.Order.IsOnCanvas && (view.Layers >> piece.ObjectLayer & 1) != 0; });
    mark(ProjectionOfCanvas(screen.CanvasWidth, screen.Pixels), black,
         [](const RenderQueue::Piece& piece) { return piece.Order.IsOnCanvas && !piece.CanvasTarget; });
}

void Renderer::Device::DrawScreen(const RenderQueue& queue, std::span<const View> views, const Target& screen,
                                  Statistics& statistics)
{
    const Color background = views.empty() ? black : views.front().Background.value_or(black);
    const auto begin = [&]
    {
        glClearDepthf(1);
        ClearWith(background, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    };
    glBindFramebuffer(GL_FRAMEBUFFER, screen.Framebuffer);
    glDepthMask(true);
    if (screen.Changed)
    {
        glClearDepthf(0); // in front of everything
        glClear(GL_DEPTH_BUFFER_BIT);
        glEnable(GL_SCISSOR_TEST);
        for (const Box& box : screen.Changed->Boxes())
        {
            glScissor(GLint(box.Min.x), GLint(box.Min.y), GLsizei(box.Max.x - box.Min.x),
                      GLsizei(box.Max.y - box.Min.y));
            begin();
        }
        glDisable(GL_SCISSOR_TEST);
    }
    else
        begin();

    // Each view has depths of its own, nearer than those of the view before.
    const auto useDepths = [&](std::size_t number)
    {
        const float part = 1 / float(views.size() + 1);
        glDepthRangef(1 - float(number + 1) * part, 1 - float(number) * part);
    };
    glEnable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    useDepths(views.size());
    DrawCanvases(queue, queue.OpaqueParts(), screen, statistics);
    for (std::size_t number = views.size(); number > 0; --number)
    {
        useDepths(number - 1);
        DrawView(queue, queue.OpaqueParts(), views[number - 1], screen, statistics);
    }

    glEnable(GL_BLEND);
    glDepthMask(false);
    for (std::size_t number = 0; number < views.size(); ++number)
    {
        useDepths(number);
        DrawView(queue, queue.Pieces(), views[number], screen, statistics);
    }
    useDepths(views.size());
    DrawCanvases(queue, queue.Pieces(), screen, statistics);
    glDisable(GL_DEPTH_TEST);
}

void Renderer::Device::DrawView(const RenderQueue& queue, Pieces pieces, const View& view,
                                const Target& target, Statistics& statistics)
{
    const auto isSeen = [&](const RenderQueue::Piece& piece)
    { return !piece.Order.IsOnCanvas && (view.Layers >> piece.ObjectLayer & 1) != 0; };
    DrawPieces(queue, pieces, ProjectionOf(view, target.Pixels), target, isSeen, statistics);
}

void Renderer::Device::DrawCanvases(const RenderQueue& queue, Pieces pieces, const Target& target,
                                    Statistics& statistics)
{
    const auto isOnCanvas = [&](const RenderQueue::Piece& piece)
    { return piece.Order.IsOnCanvas && piece.CanvasTarget == target.CanvasTarget; };
    DrawPieces(queue, pieces, ProjectionOfCanvas(target.CanvasWidth, target.Pixels), target, isOnCanvas,
               statistics);
}

template <class Selects>
void Renderer::Device::DrawPieces(const RenderQueue& queue, Pieces pieces, const Projection& projection,
                                  const Target& target, Selects selects, Statistics& statistics)
{
    const auto isDrawn = [&](const RenderQueue::Piece& piece)
    {
        // A picture that is on its way must not hide what is behind it.
        return selects(piece) && (!piece.Brush.Texture || Textures.Has(*piece.Brush.Texture)) &&
               (!target.Changed || target.Changed->Touch(OnScreen(piece.Bounds, projection, target.Pixels)));
    };
    MaskChannels.clear();
    const auto isNeeded = [this](int channel)
    { return std::ranges::find(MaskChannels, channel) != MaskChannels.end(); };
    const auto need = [&](int channel)
    {
        if (!isNeeded(channel))
            MaskChannels.push_back(channel);
    };
    bool isOnCanvas = false;
    for (const RenderQueue::Piece& piece : pieces)
        if (piece.Brush.Masking != Masking::None && isDrawn(piece))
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
    for (const RenderQueue::Piece& piece : pieces)
    {
        if (!isDrawn(piece))
            continue;
        const bool isMasked = piece.Brush.Masking != Masking::None;
        const ShaderProgram& program = piece.Brush.Gradient || isMasked ? Rich : Plain;
        if (&program != used)
            program.Use(projection);
        used = &program;
        Bind(ShaderProgram::PictureUnit, piece.Brush.Texture);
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
                    Bind(ShaderProgram::PictureUnit, shape.Brush.Texture);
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

void Renderer::Forget()
{
    _device->Changes.Forget();
}

void Renderer::Draw(Stage& stage, bool mayStay, int age)
{
    // No more than one frame waits for the graphics processor, or touches would be answered late.
    if (_device->LastFrame)
    {
        glClientWaitSync(_device->LastFrame, GL_SYNC_FLUSH_COMMANDS_BIT, GL_TIMEOUT_IGNORED);
        glDeleteSync(std::exchange(_device->LastFrame, nullptr));
    }
    _device->Textures.BytesToSend = _device->HasDrawnAll ? bytesAFrame : std::numeric_limits<int>::max();
    Prepare(stage);
    _device->HasDrawnAll |= _statistics.Holes == 0;
    if (mayStay && _statistics.Holes > 0)
        return;

    // Nobody sees what lies below a view that fills the screen.
    const auto isOnScreen = [](const View& view) { return !view.Target; };
    _views.clear();
    for (const View& view : _queue.Views() | std::views::filter(isOnScreen))
    {
        if (view.Background)
            _views.clear();
        _views.push_back(view);
    }
    Device::Target screen{0, stage.Screen.Size, stage.Screen.Size.x * stage.Screen.UnitsPerPixel()};
    const bool usesOwn = age == 0;
    if (usesOwn)
        screen.Framebuffer = _device->UseOwnScreen(screen.Pixels);
    else
        _device->OwnScreen = nullptr;
    _device->MarkPictures(_queue, _views, screen);
    screen.Changed = _device->Changes.Next(_device->Marks, screen.Pixels, usesOwn ? 1 : age);
    _statistics.IsPart = screen.Changed;
    _device->DrawScreen(_queue, _views, screen, _statistics);
    if (usesOwn)
        _device->ShowOwnScreen();
    _statistics.TextureBytes = _device->Context->Bytes;
    _device->LastFrame = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}

// Everything but the screen itself.
void Renderer::Prepare(Stage& stage)
{
    VideoMemory& textures = _device->Textures;
    textures.Halvings = std::max(0, std::ilogb(stage.Screen.UnitsPerPixel()));
    _queue.Clear();
    stage.Draw(_queue);
    _queue.Sort();
    _statistics = {0, int(_queue.Vertices().size())};

    textures.MissingPictures = 0;
    const auto find = [&](const RenderQueue::Piece& piece)
    {
        const int missing = textures.MissingPictures;
        for (const Texture* texture : {piece.Brush.Texture, piece.Brush.Gradient})
            if (texture)
                textures.Find(*texture);
        if (textures.MissingPictures > missing && IsSeen(_queue, piece))
            ++_statistics.Holes;
    };
    for (const RenderQueue::Piece& piece : _queue.Pieces())
        find(piece);
    for (const RenderQueue::Mask& mask : _queue.Masks())
        find(mask.Shape);
    _statistics.MissingPictures = textures.MissingPictures;

    _device->Send(_queue);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    const auto targetIn = [&](const Texture& texture)
    {
        const GLuint framebuffer = textures.Find(texture).ToDrawInto();
        textures.NoteChange(texture);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        return Device::Target{
            framebuffer, {float(texture.Width()), float(texture.Height())}, float(texture.Width()), &texture};
    };
    for (const Texture* texture : _queue.CanvasTargets())
    {
        const Device::Target target = targetIn(*texture);
        ClearWith(Clear);
        _device->DrawCanvases(_queue, _queue.Pieces(), target, _statistics);
    }
    for (const View& view : _queue.Views())
        if (view.Target)
            _device->DrawAlone(_queue, view, targetIn(*view.Target), _statistics);
}

std::shared_ptr<Texture> Renderer::Screenshot(Stage& stage)
{
    auto picture = std::make_shared<Texture>(int(stage.Screen.Size.x), int(stage.Screen.Size.y));
    VideoTexture& video = _device->Textures.Find(*picture);
    _device->Textures.WaitsForFiles = true;
    Prepare(stage);
    _device->Textures.WaitsForFiles = false;

    const Device::Target target{video.ToDrawInto(), stage.Screen.Size,
                                stage.Screen.Size.x * stage.Screen.UnitsPerPixel()};
    glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
    ClearWith(black);
    for (const View& view : _queue.Views())
        if (!view.Target)
            _device->DrawAlone(_queue, view, target, _statistics);
    _device->DrawCanvases(_queue, _queue.Pieces(), target, _statistics);

    glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
    const std::span<Pixel> pixels = picture->Change();
    glReadPixels(0, 0, picture->Width(), picture->Height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (Pixel& pixel : pixels)
        pixel.a = 255;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return picture;
}

} // namespace Engine
