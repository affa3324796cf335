/*
 * Turns the sorted pictures of a frame into graphics calls, first for the textures that canvases
 * and views draw into, then for the screen. Draw and Screenshot both go through Prepare, which
 * fills and sorts the queue, fetches the textures, sends the vertices and refreshes those targets.
 * Draw then works out which places of the screen have changed and fills them in two passes, the
 * opaque parts from the nearest back and after them everything from the farthest forward. Masks
 * are drawn beforehand into the colours of shared textures and kept while what they were made from
 * stays equal. All graphics objects belong to one Device, whose Marks and Straight are set anew by
 * Prepare and must not be used before it.
 */
#include "engine/stage/Renderer.h"

#include "engine/stage/ChangedPlaces.h"
#include "engine/stage/PictureMarks.h"
#include "engine/stage/PictureSize.h"
#include "engine/stage/ShaderProgram.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Texture.h"
#include "engine/stage/VideoMemory.h"
#include "engine/stage/VideoTexture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <limits>
#include <ranges>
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

// Writes the same opacity into all four colours; the colour mask set in DrawMasks lets just one of
// them through, so four masks fit in one texture.
constexpr char maskShader[] = R"(
in vec4 PictureLight;
out vec4 Color;

void main()
{
    Color = vec4(Texel().a * PictureLight.a * Opening());
}
)";

// The share of texture bytes for one frame, 16777216, once a frame without holes has been
// prepared. Until then Draw sets no practical limit.
constexpr int bytesAFrame = 16 << 20;

constexpr Color black{0, 0, 0, 1};

// The colour is multiplied by its opacity to match what the shaders write: (1, 0.5, 0, 0.5) clears
// to (0.5, 0.25, 0, 0.5), and opacity 0 always clears to nothing.
void ClearWith(Color color, GLbitfield buffers = GL_COLOR_BUFFER_BIT)
{
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(buffers);
}

// What comes may be drawn before anybody can see it, to have its pictures ready.
bool IsSeen(const RenderQueue& queue, const RenderQueue::Piece& piece)
{
    // One step of 255 or less counts as unseen. The sign is dropped because pictures that add
    // their light have a negative opacity: -0.5 is seen.
    return std::ranges::any_of(queue.Indices().subspan(piece.FirstIndex, piece.IndexCount),
                               [&](std::uint32_t index)
                               { return std::abs(queue.Vertices()[index].Light.a) > 1.0f / 255; });
}

} // namespace

// The order of the fields matters: Textures is built from Context, and Marks from Textures, so
// each must be declared after what it uses.
struct Renderer::Device
{
    // Where a view is drawn.
    struct Target
    {
        // 0 is the window itself.
        GLuint Framebuffer;
        Vec2f Pixels;
        // Equals the width in pixels for a texture, where one unit is one pixel; on the screen it
        // depends on UnitsPerPixel.
        float CanvasWidth; // units
        const Texture* CanvasTarget = nullptr;
        // When null, the whole target is drawn. Otherwise pieces that touch none of these places
        // are skipped.
        const Places* Changed = nullptr; // nothing else needs drawing
    };

    VideoContext Context = std::make_shared<VideoUse>();
    ShaderProgram Plain{plainShader};
    ShaderProgram Rich{richShader};
    ShaderProgram Mask{maskShader};
    // Belongs to Rich and may be set only while that program is in use.
    GLint HasGradient = Rich.Uniform("HasGradient");
    GLuint VertexArray = 0;
    // Vertices, indices and depths, in this order.
    GLuint Buffers[3] = {};
    // Marks the end of the last frame that was drawn to the screen. Null when there is nothing to
    // wait for.
    GLsync LastFrame = nullptr;
    bool HasDrawnAll = false; // nobody waits for the next frame before the first one is whole
    VideoMemory Textures{Context};
    ChangedPlaces Changes;
    PictureMarks Marks{Textures};
    // Masks stay where they are drawn until they change. Targets of one size share them.
    struct MaskTexture
    {
        std::unique_ptr<VideoTexture> Video;
        // One for each colour: what its masks were last drawn from. DrawMasks compares it to
        // decide whether the colour can stay.
        std::array<std::uint64_t, RenderQueue::ChannelsInTexture> Looks{};
    };
    // The mask textures for one size of target. FindMaskTexture adds more as higher channels are
    // asked for.
    struct MaskSheets
    {
        Vec2f Pixels;
        std::vector<MaskTexture> Textures;
    };
    std::vector<MaskSheets> Masks;
    // Set by ChooseMasks. It is a place in the list and not a pointer, because adding a size may
    // move the others.
    std::size_t PresentMasks = 0;
    // Kept from the frame before, so that Prepare notices a change and drops the masks of old
    // sizes.
    Vec2f ScreenSize;
    // Where nobody tells the age of the window's buffers, the screen is drawn here, and copied.
    std::unique_ptr<VideoTexture> OwnScreen;
    // The depths that go with OwnScreen, which DrawScreen needs for its test. 0 when there are
    // none.
    GLuint OwnDepths = 0;
    Vec2f OwnSize;
    // Those that the present view needs. Each is a colour of a mask texture.
    std::vector<int> MaskChannels;

    // The layout is recorded once in the vertex array, so later frames need to replace only the
    // contents of the buffers.
    Device()
    {
        glGenVertexArrays(1, &VertexArray);
        glBindVertexArray(VertexArray);
        glGenBuffers(3, Buffers);
        // The vertex array remembers this binding, so it must be bound first.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, Buffers[1]);
        // Each attribute takes its data from the array buffer bound at the moment of the call, and
        // the pointer is then an offset in bytes into that buffer.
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
        // Depths come from a buffer of their own, one float for each vertex. It has to be bound
        // before its attribute is set, or the depths would be read from the vertices.
        glBindBuffer(GL_ARRAY_BUFFER, Buffers[2]);
        attribute(5, 1, sizeof(float), 0);
    }

    ~Device()
    {
        DropOwnScreen();
        // A null fence is ignored, as are names that are 0 in the other calls.
        glDeleteSync(LastFrame);
        glDeleteBuffers(3, Buffers);
        glDeleteVertexArrays(1, &VertexArray);
    }

    // A copy would delete the same graphics objects a second time.
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

    // The canvas width is in units: 1920 pixels at 0.5 units a pixel make 960.
    static Target ScreenOf(const Stage& stage)
    {
        return {0, stage.Screen.Size, stage.Screen.Size.x * stage.Screen.UnitsPerPixel()};
    }
    GLuint UseOwnScreen(Vec2f pixels);
    void DropOwnScreen();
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
    // A view whose texture one picture shows all over the screen, as it is. It is drawn there at once.
    struct StraightView
    {
        Engine::View View;
        // An index into the sorted pieces. DrawScreen splits the canvases here, to put the view
        // between what lies below and above.
        std::size_t Piece; // that shows it
    };
    // Chosen anew by each Prepare. While it is set, the view's texture is not refreshed, and
    // DrawScreen draws the view itself in the place of the piece.
    std::optional<StraightView> Straight;
    static std::optional<StraightView> FindStraight(const RenderQueue& queue, const Target& screen);

    // Draws into a texture, unless what the marks say is there already.
    template <class Draws>
    void Refresh(const Texture& texture, Draws draw);
    // The same picture as all views and canvases one after the other, in less time: nothing is drawn below
    // what hides it, and nothing where the screen is right already.
    void DrawScreen(const RenderQueue& queue, std::span<const View> views, const Target& screen,
                    Statistics& statistics);

private:
    template <class Selects>
    void DrawPieces(const RenderQueue& queue, Pieces pieces, const Projection& projection,
                    const Target& target, Selects selects, Statistics& statistics);
    void ChooseMasks(Vec2f pixels);
    void DrawMasks(const RenderQueue& queue, const Projection& projection, const Target& target,
                   bool isOnCanvas, Statistics& statistics);
    MaskTexture& FindMaskTexture(int channel);
    void UseMasks(const ShaderProgram& program, Masking masking, int channel);

    // The queue counts indices, but the call wants bytes: a piece that starts at index 6 starts at
    // byte 24.
    static void DrawPiece(const RenderQueue::Piece& piece, Statistics& statistics)
    {
        glDrawElements(GL_TRIANGLES, GLsizei(piece.IndexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(std::size_t(piece.FirstIndex) * sizeof(std::uint32_t)));
        ++statistics.DrawCalls;
    }
};

// Must run after the queue is sorted and before anything is drawn from it. One set of indices
// addresses both vertices and depths, so the two have to stay parallel.
void Renderer::Device::Send(const RenderQueue& queue) const
{
    const auto send = [](GLenum kind, GLuint buffer, auto data)
    {
        glBindBuffer(kind, buffer);
        // Replaces the whole store each frame, so that calls of the last frame can go on reading
        // the old one.
        glBufferData(kind, GLsizeiptr(data.size_bytes()), data.data(), GL_STREAM_DRAW);
    };
    glBindVertexArray(VertexArray);
    send(GL_ARRAY_BUFFER, Buffers[0], queue.Vertices());
    send(GL_ARRAY_BUFFER, Buffers[2], queue.Depths());
    send(GL_ELEMENT_ARRAY_BUFFER, Buffers[1], queue.Indices());
}

GLuint Renderer::Device::UseOwnScreen(Vec2f pixels)
{
    // Both tests are needed: OwnSize survives DropOwnScreen, so an equal size alone does not mean
    // that there is a screen.
    if (!OwnScreen || OwnSize != pixels)
    {
        DropOwnScreen();
        OwnSize = pixels;
        OwnScreen = std::make_unique<VideoTexture>(Context);
        OwnScreen->Allocate(int(pixels.x), int(pixels.y), GL_NEAREST);
        OwnScreen->ToDrawInto();
        glGenRenderbuffers(1, &OwnDepths);
        glBindRenderbuffer(GL_RENDERBUFFER, OwnDepths);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, int(pixels.x), int(pixels.y));
        // The attachment goes to the framebuffer bound at this moment, so no other may be bound
        // after ToDrawInto above.
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, OwnDepths);
        // A new texture holds nothing of earlier frames, so nothing of it may count as right
        // already.
        Changes.Forget();
    }
    return OwnScreen->ToDrawInto();
}

// May be called when there is nothing to drop, as Draw does in each frame that uses the window's
// own buffers.
void Renderer::Device::DropOwnScreen()
{
    OwnScreen = nullptr;
    glDeleteRenderbuffers(1, &OwnDepths);
    OwnDepths = 0;
}

// Copies pixel for pixel and leaves the window bound. The scissor test would cut the copy too, so
// it must be off, as DrawScreen leaves it.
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
    // White leaves the light of the vertices as it is, so a brush without a texture needs no
    // shader of its own.
    const VideoTexture& video = texture ? Textures.Find(*texture) : Textures.White;
    glBindTexture(GL_TEXTURE_2D, video.Name());
}

// Saves drawing a view into a texture and that texture onto the screen. It holds only if the
// result is the same, so the view must have the screen's exact size and a wholly clear background,
// which leaves what lies below visible.
std::optional<Renderer::Device::StraightView> Renderer::Device::FindStraight(const RenderQueue& queue,
                                                                             const Target& screen)
{
    const auto shows = [&](const View& view)
    {
        return [texture = view.Target](const RenderQueue::Piece& piece)
        { return piece.Brush.Texture == texture; };
    };
    // One plain quad on a canvas of the screen, without mask, gradient or tint, whose edges are
    // less than 0.1 pixels from those of the screen. On a screen 1080 wide a right edge at 1079.95
    // fits, one at 1079.8 does not.
    const auto isAll = [&](const RenderQueue::Piece& piece)
    {
        const Box area =
            OnScreen(piece.Bounds, ProjectionOfCanvas(screen.CanvasWidth, screen.Pixels), screen.Pixels);
        const auto isNear = [](float a, float b) { return std::abs(a - b) < 0.1f; };
        return piece.Order.IsOnCanvas && !piece.CanvasTarget && piece.IndexCount == 6 &&
               piece.Brush.Masking == Masking::None && !piece.Brush.Gradient && isNear(area.Min.x, 0) &&
               isNear(area.Min.y, 0) && isNear(area.Max.x, screen.Pixels.x) &&
               isNear(area.Max.y, screen.Pixels.y) &&
               std::ranges::all_of(queue.Vertices().subspan(piece.FirstVertex, piece.VertexCount),
                                   [](const Vertex& corner) { return corner.Light == White; });
    };
    const auto pieces = queue.Pieces();
    for (const View& view : queue.Views())
    {
        const bool fits = view.Target && view.Background && view.Background->a == 0 &&
                          float(view.Target->Width()) == screen.Pixels.x &&
                          float(view.Target->Height()) == screen.Pixels.y;
        // With no picture there is no place to draw the view; with two, the other one would still
        // need the texture.
        if (!fits || std::ranges::count_if(pieces, shows(view)) != 1)
            continue;
        const auto piece = std::ranges::find_if(pieces, shows(view));
        if (isAll(*piece))
            return StraightView{view, std::size_t(piece - pieces.begin())};
    }
    return std::nullopt;
}

// The marks must already describe this texture: callers clear them and add its view or canvases
// first. The framebuffer is bound before draw is called.
template <class Draws>
void Renderer::Device::Refresh(const Texture& texture, Draws draw)
{
    VideoTexture& video = Textures.Find(texture);
    const std::uint64_t look = Marks.Look();
    // Stores the new look and compares the old one in a single step; when they are equal, the
    // texture keeps its picture.
    if (std::exchange(video.Look, look) == look)
        return;
    const GLuint framebuffer = video.ToDrawInto();
    Textures.NoteChange(texture);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    draw(framebuffer);
}

void Renderer::Device::DrawScreen(const RenderQueue& queue, std::span<const View> views, const Target& screen,
                                  Statistics& statistics)
{
    // Only the first view's background is used, since Draw has already thrown out the views below
    // the last one that has any.
    const Color background = views.empty() ? black : views.front().Background.value_or(black);
    const auto begin = [&]
    {
        glClearDepthf(1);
        ClearWith(background, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    };
    glBindFramebuffer(GL_FRAMEBUFFER, screen.Framebuffer);
    // Clearing depths has no effect while writing them is off, and the end of this method leaves
    // it off for the next frame.
    glDepthMask(true);
    if (screen.Changed)
    {
        // With 0 everywhere nothing can pass the depth test. Only the boxes are then opened again
        // with 1, so one pass can draw into many separate places, where the scissor allows just
        // one rectangle.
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

    // Each view has depths of its own, nearer than those of the view before. The canvases are the nearest.
    const float part = 1 / float(views.size() + 1);
    // With three views a part is 0.25: view 0 gets 0.75 to 1, view 1 gets 0.5 to 0.75, view 2 gets
    // 0.25 to 0.5, and 0 to 0.25 is left for the canvases.
    const auto useDepths = [&](std::size_t number)
    { glDepthRangef(1 - float(number + 1) * part, 1 - float(number) * part); };
    const auto useDepthsOfCanvases = [&] { glDepthRangef(0, part); };
    // A view between the canvases has those of the picture that shows it.
    const auto useDepthsBetween = [&](const StraightView& view)
    {
        // Maps the picture's depth from -1 to 1 into the part of the canvases, then takes a thin
        // slice around it. With a part of 0.5, depth 0 and 9 pictures, the middle is 0.25 and half
        // is 0.025, so the view lies between 0.225 and 0.275.
        const float depth = queue.Depths()[queue.Pieces()[view.Piece].FirstVertex];
        const float middle = part * (depth + 1) / 2;
        const float half = part / float(queue.Count() + 1) / 2;
        glDepthRangef(middle - half, middle + half);
    };

    glEnable(GL_DEPTH_TEST);
    // Opaque parts need no blending. They go from the nearest to the farthest, canvases first and
    // the lowest view last, so that what is hidden fails the test and costs little.
    glDisable(GL_BLEND);
    useDepthsOfCanvases();
    DrawCanvases(queue, queue.OpaqueParts(), screen, statistics);
    if (Straight)
    {
        useDepthsBetween(*Straight);
        DrawView(queue, queue.OpaqueParts(), Straight->View, screen, statistics);
    }
    // Counts one too high, because an unsigned number cannot go below 0 to end the loop.
    for (std::size_t number = views.size(); number > 0; --number)
    {
        useDepths(number - 1);
        DrawView(queue, queue.OpaqueParts(), views[number - 1], screen, statistics);
    }

    glEnable(GL_BLEND);
    // From here on depths are tested but not written: a picture that is partly clear must not hide
    // what is drawn later. The order is now from the lowest to the highest.
    glDepthMask(false);
    for (std::size_t number = 0; number < views.size(); ++number)
    {
        useDepths(number);
        DrawView(queue, queue.Pieces(), views[number], screen, statistics);
    }
    // The piece that shows the straight view is left out, since the view takes its place. If it is
    // piece 7, pieces 0 to 6 come first, then the view, then those from 8 on.
    Pieces rest = queue.Pieces();
    if (Straight)
    {
        useDepthsOfCanvases();
        DrawCanvases(queue, rest.first(Straight->Piece), screen, statistics);
        useDepthsBetween(*Straight);
        DrawView(queue, queue.Pieces(), Straight->View, screen, statistics);
        rest = rest.subspan(Straight->Piece + 1);
    }
    useDepthsOfCanvases();
    DrawCanvases(queue, rest, screen, statistics);
    glDisable(GL_DEPTH_TEST);
}

// Serves both passes: it is given either the opaque parts or the pieces. It does not clear, so the
// caller has to.
void Renderer::Device::DrawView(const RenderQueue& queue, Pieces pieces, const View& view,
                                const Target& target, Statistics& statistics)
{
    DrawPieces(
        queue, pieces, ProjectionOf(view, target.Pixels), target,
        [&](const RenderQueue::Piece& piece) { return IsSeenBy(view, piece); }, statistics);
}

void Renderer::Device::DrawCanvases(const RenderQueue& queue, Pieces pieces, const Target& target,
                                    Statistics& statistics)
{
    // On the screen both targets are null, so the same test picks the canvases that have no
    // texture of their own.
    const auto isOnCanvas = [&](const RenderQueue::Piece& piece)
    { return piece.Order.IsOnCanvas && piece.CanvasTarget == target.CanvasTarget; };
    DrawPieces(queue, pieces, ProjectionOfCanvas(target.CanvasWidth, target.Pixels), target, isOnCanvas,
               statistics);
}

// Works in two rounds, because masks are drawn into other framebuffers: first it finds and draws
// the masks that the chosen pieces need, then the pieces in the order given.
template <class Selects>
void Renderer::Device::DrawPieces(const RenderQueue& queue, Pieces pieces, const Projection& projection,
                                  const Target& target, Selects selects, Statistics& statistics)
{
    // Both rounds ask this same question, so no masks are drawn for pieces that are then skipped.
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
    // The last masked piece found decides for all, so a selection must not mix pictures of the
    // world with those of canvases.
    bool isOnCanvas = false;
    for (const RenderQueue::Piece& piece : pieces)
        if (piece.Brush.Masking != Masking::None && isDrawn(piece))
        {
            isOnCanvas = piece.Order.IsOnCanvas;
            need(piece.MaskChannel);
        }
    // Masks that are cut by others need those too. Going backwards gathers a whole chain in one
    // pass, as long as an outer set stands before the sets it cuts.
    for (const RenderQueue::MaskSet& set : std::views::reverse(queue.MaskSets()))
        if (set.Outer && isNeeded(set.Channel))
            need(queue.MaskSets()[*set.Outer].Channel);
    if (!MaskChannels.empty())
        DrawMasks(queue, projection, target, isOnCanvas, statistics);

    // Drawing the masks has changed the framebuffer, the viewport and the program, so all three
    // are set again.
    glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
    glViewport(0, 0, GLsizei(target.Pixels.x), GLsizei(target.Pixels.y));
    // Suits colours already multiplied by their opacity. For opaque red with an opacity of -0.5
    // the shader gives (0.5, 0, 0, 0): what is behind stays whole and half the red is added.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    const ShaderProgram* used = nullptr;
    for (const RenderQueue::Piece& piece : pieces)
    {
        if (!isDrawn(piece))
            continue;
        const bool isMasked = piece.Brush.Masking != Masking::None;
        const ShaderProgram& program = piece.Brush.Gradient || isMasked ? Rich : Plain;
        // The projection is handed over only when the program changes. That is enough within one
        // call, as it has one projection, but a new call has to start with none used.
        if (&program != used)
            program.Use(projection);
        used = &program;
        Bind(ShaderProgram::PictureUnit, piece.Brush.Texture);
        program.SetPicture(piece.Brush.Texture);
        if (&program == &Rich)
        {
            Bind(ShaderProgram::GradientUnit, piece.Brush.Gradient);
            // Set for each piece, since the program keeps the value from the piece before.
            glUniform1i(HasGradient, piece.Brush.Gradient != nullptr);
            UseMasks(Rich, piece.Brush.Masking, piece.MaskChannel);
        }
        DrawPiece(piece, statistics);
    }
}

// When the size is new, the place found is the end of the list, which is just where the new entry
// goes. It must run before FindMaskTexture.
void Renderer::Device::ChooseMasks(Vec2f pixels)
{
    const auto known = std::ranges::find(Masks, pixels, &MaskSheets::Pixels);
    PresentMasks = std::size_t(known - Masks.begin());
    if (known == Masks.end())
        Masks.push_back({pixels, {}});
}

void Renderer::Device::DrawMasks(const RenderQueue& queue, const Projection& projection, const Target& target,
                                 bool isOnCanvas, Statistics& statistics)
{
    ChooseMasks(target.Pixels);
    Mask.Use(projection);
    glViewport(0, 0, GLsizei(target.Pixels.x), GLsizei(target.Pixels.y));
    // Where masks of a set overlap, the greater opacity counts and they do not add up.
    glBlendEquation(GL_MAX);
    // Lower channels first: a mask lies in a later texture than the masks that cut it, so those
    // are ready when they are read.
    std::ranges::sort(MaskChannels);
    for (const int channel : MaskChannels)
    {
        MaskTexture& masks = FindMaskTexture(channel);
        std::uint64_t look = 1;
        AddTo(look, std::span(&projection, 1));
        // A channel may be shared by sets of the world and of several canvases. Only those that
        // belong to this target are drawn and compared.
        const auto isIn = [&](const RenderQueue::MaskSet& set)
        {
            return set.Channel == channel && set.IsOnCanvas == isOnCanvas &&
                   (!isOnCanvas || set.CanvasTarget == target.CanvasTarget);
        };
        // The marks of the masks are numbered like the mask sets.
        for (std::size_t number = 0; number < Marks.Masks().size(); ++number)
            if (isIn(queue.MaskSets()[number]))
                AddTo(look, Marks.Masks().subspan(number, 1));
        // Channel 6 is colour 2 of texture 1. If its projection and marks are as before, the masks
        // drawn there earlier are still good.
        if (std::exchange(masks.Looks[std::size_t(channel % RenderQueue::ChannelsInTexture)], look) == look)
            continue;

        glBindFramebuffer(GL_FRAMEBUFFER, masks.Video->ToDrawInto());
        // Holds for the clearing as well, so the other three colours of the texture keep their
        // masks.
        glColorMask(channel % 4 == 0, channel % 4 == 1, channel % 4 == 2, channel % 4 == 3);
        ClearWith(Clear);
        for (const RenderQueue::MaskSet& set : queue.MaskSets() | std::views::filter(isIn))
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
        // Otherwise all that is drawn or cleared next would reach a single colour.
        glColorMask(true, true, true, true);
    }
    glBlendEquation(GL_FUNC_ADD);
}

// Needs the sheets picked by ChooseMasks. Channel 9 asks for texture 2 and adds all that are still
// missing up to it. The reference holds only until more are added, as the list may then move.
Renderer::Device::MaskTexture& Renderer::Device::FindMaskTexture(int channel)
{
    const auto number = std::size_t(channel / RenderQueue::ChannelsInTexture);
    auto& [pixels, textures] = Masks[PresentMasks];
    while (number >= textures.size())
    {
        // The mask unit is made active first, so that setting up a texture does not displace the
        // picture bound to another unit.
        glActiveTexture(GL_TEXTURE0 + ShaderProgram::MaskUnit);
        textures.push_back({std::make_unique<VideoTexture>(Context)});
        textures.back().Video->Allocate(int(pixels.x), int(pixels.y), GL_NEAREST);
    }
    return textures[number];
}

void Renderer::Device::UseMasks(const ShaderProgram& program, Masking masking, int channel)
{
    program.SetMasking(masking, channel);
    glActiveTexture(GL_TEXTURE0 + ShaderProgram::MaskUnit);
    // The shader reads this unit in any case, so something is bound even where no mask applies.
    const VideoTexture& masks = masking == Masking::None ? Textures.White : *FindMaskTexture(channel).Video;
    glBindTexture(GL_TEXTURE_2D, masks.Name());
}

Renderer::Renderer()
    : _device(std::make_unique<Device>())
{
}

// Stands here because Device must be complete where it is deleted.
Renderer::~Renderer() = default;

void Renderer::StartAfresh()
{
    // The old device goes before the new one is made, so they never exist side by side. All that
    // it knew is lost, and the next frame is again sent without the limit.
    _device = nullptr;
    _device = std::make_unique<Device>();
}

void Renderer::Forget()
{
    _device->Changes.Forget();
}

// An age of 0 means that it is unknown what the window's buffer holds. With mayStay the frame is
// given up while visible pictures are missing, and the screen keeps what it shows.
void Renderer::Draw(Stage& stage, bool mayStay, int age)
{
    // No more than one frame waits for the graphics processor, or touches would be answered late.
    if (_device->LastFrame)
    {
        // Without the flush the fence might never reach the graphics processor, and this wait has
        // no end of its own.
        glClientWaitSync(_device->LastFrame, GL_SYNC_FLUSH_COMMANDS_BIT, GL_TIMEOUT_IGNORED);
        glDeleteSync(std::exchange(_device->LastFrame, nullptr));
    }
    _device->Textures.BytesToSend = _device->HasDrawnAll ? bytesAFrame : std::numeric_limits<int>::max();
    Prepare(stage, true);
    _device->HasDrawnAll |= _statistics.Holes == 0;
    // Returns before the screen or its changes are touched, and with no fence left, so the next
    // call has nothing to wait for.
    if (mayStay && _statistics.Holes > 0)
        return;

    // Nobody sees what lies below a view that fills the screen.
    const auto isOnScreen = [](const View& view) { return !view.Target; };
    // Of views with a background, without, with and without, only the last two remain.
    _views.clear();
    for (const View& view : _queue.Views() | std::views::filter(isOnScreen))
    {
        if (view.Background)
            _views.clear();
        _views.push_back(view);
    }
    Device::Target screen = Device::ScreenOf(stage);
    const bool usesOwn = age == 0;
    if (usesOwn)
        screen.Framebuffer = _device->UseOwnScreen(screen.Pixels);
    else
        _device->DropOwnScreen();
    // Prepare has used the marks for the textures, so they start again for the screen.
    _device->Marks.Clear();
    for (const View& view : _views)
        _device->Marks.AddView(view, screen.Pixels);
    _device->Marks.AddCanvases(screen.CanvasWidth, screen.Pixels, nullptr,
                               _device->Straight ? &_device->Straight->View : nullptr);
    // The own screen holds what the last frame drew there, which makes its age 1.
    screen.Changed = _device->Changes.Next(_device->Marks.All(), screen.Pixels, usesOwn ? 1 : age);
    _statistics.IsPart = screen.Changed;
    _device->DrawScreen(_queue, _views, screen, _statistics);
    if (usesOwn)
        _device->ShowOwnScreen();
    _device->Textures.DropUnused();
    _statistics.TextureBytes = _device->Context->Bytes;
    // Comes after all calls of the frame, the copy of the own screen included, so that waiting for
    // it means waiting for everything.
    _device->LastFrame = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}

// Everything but the screen itself.
void Renderer::Prepare(Stage& stage, bool goesStraight)
{
    VideoMemory& textures = _device->Textures;
    _queue.Clear();
    stage.Draw(_queue);
    _queue.Sort();
    // What is not named here starts from its default, so the holes are counted for this frame
    // alone.
    _statistics = {0, int(_queue.Vertices().size())};

    textures.MissingPictures = 0;
    FindTextures(stage);
    _statistics.MissingPictures = textures.MissingPictures;

    _device->Send(_queue);
    // Textures are drawn by order alone. DrawScreen turns the depth test on for itself and off
    // again.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    if (std::exchange(_device->ScreenSize, stage.Screen.Size) != stage.Screen.Size)
        _device->Masks.clear(); // other targets follow its size
    _device->Marks.Begin(_queue);
    _device->Straight = std::nullopt;
    if (goesStraight)
        _device->Straight = Device::FindStraight(_queue, Device::ScreenOf(stage));

    const auto targetIn = [](const Texture& texture, GLuint framebuffer)
    {
        const Vec2f pixels{float(texture.Width()), float(texture.Height())};
        return Device::Target{framebuffer, pixels, pixels.x, &texture};
    };
    // Canvases come before the views, so a view can show a canvas as it is in this frame.
    for (const Texture* texture : _queue.CanvasTargets())
    {
        _device->Marks.Clear();
        _device->Marks.AddCanvases(float(texture->Width()), targetIn(*texture, 0).Pixels, texture, nullptr);
        _device->Refresh(*texture,
                         [&](GLuint framebuffer)
                         {
                             ClearWith(Clear);
                             _device->DrawCanvases(_queue, _queue.Pieces(), targetIn(*texture, framebuffer),
                                                   _statistics);
                         });
    }
    for (const View& view : _queue.Views())
    {
        // Views of the screen are left to the caller, and the straight one is drawn on the screen
        // without its texture.
        if (!view.Target || (_device->Straight && _device->Straight->View.Target == view.Target))
            continue;
        // Framebuffer 0 is only a filler here, as the marks need just the size. The real one is
        // known once Refresh finds that it must draw.
        const Device::Target target = targetIn(*view.Target, 0);
        _device->Marks.Clear();
        _device->Marks.AddView(view, target.Pixels);
        _device->Refresh(
            *view.Target, [&](GLuint framebuffer)
            { _device->DrawAlone(_queue, view, targetIn(*view.Target, framebuffer), _statistics); });
    }
}

void Renderer::FindTextures(const Stage& stage)
{
    VideoMemory& textures = _device->Textures;
    // Of the picture that the piece is, as large as anybody sees it.
    const auto pixelsPerUnit = [&](const RenderQueue::Piece& piece)
    {
        if (piece.Order.IsOnCanvas)
            return piece.CanvasTarget ? 1 : 1 / stage.Screen.UnitsPerPixel();
        // The view that shows it largest decides. A height of 1080 at size 5 gives 108 pixels a
        // unit; a texture 256 high at size 2 gives 64. It stays 0 when no view sees the piece.
        float most = 0;
        for (const View& view : _queue.Views())
            if (IsSeenBy(view, piece))
                most = std::max(most, (view.Target ? float(view.Target->Height()) : stage.Screen.Size.y) /
                                          (2 * view.Size));
        return most;
    };
    const auto need = [&](const RenderQueue::Piece& piece)
    {
        if (const Texture* texture = piece.Brush.Texture; texture && textures.MayBeSmall(*texture))
            textures.Need(*texture, HalvingsFor(_queue, piece, pixelsPerUnit(piece)));
        // Gradients are never halved: the shader addresses their rows by number, and halving would
        // mix neighbouring rows.
        if (const Texture* gradient = piece.Brush.Gradient)
            textures.Need(*gradient, 0);
    };
    const auto find = [&](const RenderQueue::Piece& piece)
    {
        // The count before and after tells whether this piece lacks a picture. It is a hole only
        // if the piece can be seen.
        const int missing = textures.MissingPictures;
        for (const Texture* texture : {piece.Brush.Texture, piece.Brush.Gradient})
            if (texture)
                textures.Find(*texture);
        if (textures.MissingPictures > missing && IsSeen(_queue, piece))
            ++_statistics.Holes;
    };
    // A page is shown in several sizes. It is loaded once, for the largest.
    const auto forAll = [&](const auto& act)
    {
        for (const RenderQueue::Piece& piece : _queue.Pieces())
            act(piece);
        for (const RenderQueue::Mask& mask : _queue.Masks())
            act(mask.Shape);
    };
    forAll(need);
    forAll(find);
}

// Draws the stage whole and at once, without depths, marks of the screen or a straight view, and
// gives back an opaque picture of the screen's size.
std::shared_ptr<Texture> Renderer::Screenshot(Stage& stage)
{
    auto picture = std::make_shared<Texture>(int(stage.Screen.Size.x), int(stage.Screen.Size.y));
    VideoTexture& video = _device->Textures.Find(*picture);
    // Set around Prepare only, so that later frames do not wait.
    _device->Textures.WaitsForFiles = true;
    Prepare(stage, false);
    _device->Textures.WaitsForFiles = false;

    // Keeps the size and canvas units of the screen, but draws into the picture.
    Device::Target target = Device::ScreenOf(stage);
    target.Framebuffer = video.ToDrawInto();
    glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
    ClearWith(black);
    for (const View& view : _queue.Views())
        if (!view.Target)
            _device->DrawAlone(_queue, view, target, _statistics);
    _device->DrawCanvases(_queue, _queue.Pieces(), target, _statistics);

    glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
    const std::span<Pixel> pixels = picture->Change();
    // Reads from the bound framebuffer. Four bytes a pixel keep the rows aligned at any width.
    glReadPixels(0, 0, picture->Width(), picture->Height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // A view may clear with an opacity below 1, which would leave the picture partly clear.
    for (Pixel& pixel : pixels)
        pixel.a = 255;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return picture;
}

} // namespace Engine
