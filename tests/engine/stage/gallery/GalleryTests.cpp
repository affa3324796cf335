/*
 * Runs the whole gallery offscreen and compares its pages with stored pictures, taps its buttons,
 * counts allocations and opens it with damaged files. One window and one renderer serve all tests,
 * while each test makes its own Gallery. Open gives the stage a size, opens a page and seeds its
 * particles; Step then passes frames of fixed length, so a page looks the same in every run. Paths
 * lead from the current folder, so the tests have to start at the root of the sources.
 */
#include "Allocations.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Content.h"
#include "engine/stage/GoldenShapes.h"
#include "engine/stage/PictureIndex.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/gallery/Gallery.h"
#include "engine/stage/gallery/GalleryPages.h"
#include "engine/stage/interface/ScrollView.h"
#include "engine/stage/motion/Particles.h"
#include "engine/stage/window/Window.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>

namespace Engine
{

using testing::HasSubstr;

// The gallery without a screen, at 60 frames a second that pass only when a test says so.
class GalleryTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        // All of this is set before the window is made, since SDL reads its variables when it
        // starts. The 0 keeps a driver that is already chosen, and the 1 below replaces any font
        // settings, because other fonts would change the pictures.
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        setenv("SDL_AUDIODRIVER", "dummy", 0);
        setenv("FONTCONFIG_FILE",
               (std::filesystem::current_path() / "tests/engine/stage/gallery/fonts.conf").c_str(), 1);
        window.emplace(WindowSettings{.FramesPerSecond = 0, .WaitsForScreen = false});
        renderer.emplace();
    }

    static void TearDownTestSuite()
    {
        // In the opposite order to their making, so the renderer does not outlive the window it
        // was made for.
        renderer.reset();
        window.reset();
    }

    static void Open(Gallery& gallery, int page, Vec2f screen = {540, 960})
    {
        gallery.Stage.Screen.Size = gallery.Stage.Screen.SafeMax = screen;
        // Nobody else announces the new size here. It is raised before the page opens, so the page
        // begins with the right one.
        gallery.Stage.Screen.Resized.Raise();
        gallery.Pages().Open(page);
        // The particles come with the page, so they can be seeded only after it is open. Without a
        // fixed seed no two pictures would match.
        for (ParticleSystem* particles : gallery.Stage.Root().AllInTree<ParticleSystem>())
            particles->SetSeed(7);
    }

    static void Step(Gallery& gallery, int frames)
    {
        for (int frame = 0; frame < frames; ++frame)
        {
            gallery.Stage.Step(std::chrono::nanoseconds(std::chrono::seconds(1)) / 60);
            // Drawn and sorted without a renderer, so that what drawing costs in memory is counted
            // too.
            queue.Clear();
            gallery.Stage.Draw(queue);
            queue.Sort();
        }
    }

    // Shared by all pages and tests, and cleared instead of made anew for each frame.
    static inline RenderQueue queue;
    static inline std::optional<Window> window;
    static inline std::optional<Renderer> renderer;
};

TEST_F(GalleryTest, EveryPageLooksAsItShould)
{
    const std::filesystem::path golden = "tests/engine/stage/gallery/golden";
    Gallery gallery(ContentFolder());
    for (int page = 0; page < gallery.Pages().Count(); ++page)
    {
        // The last part of the path names the pictures: a page at gallery/Timeline has
        // Timeline.png and Timeline-shapes.png.
        const std::string name =
            std::filesystem::path(gallery.Pages().Pages[static_cast<std::size_t>(page)].Path).filename();
        const auto open = [&]
        {
            // Takes the size that the stage has at the moment of the call, because ShowShapes
            // calls this while it goes through the shapes.
            Open(gallery, page, gallery.Stage.Screen.Size);
            Step(gallery, 60);
        };
        ExpectGolden(ShowShapes(gallery.Stage, *renderer, FiveShapes, open), golden / (name + "-shapes.png"));
        // Opened afresh at 540 by 960, as the shapes have left the page in another size and some
        // way into its time.
        Open(gallery, page);
        for (ScrollView* list : gallery.Stage.Root().AllInTree<ScrollView>())
            list->SetPosition({0, 0});
        // Six seconds at 60 frames a second.
        Step(gallery, 360);
        ExpectGolden(*renderer->Screenshot(gallery.Stage), golden / (name + ".png"));
    }
}

TEST_F(GalleryTest, ButtonsTurnThePages)
{
    Gallery gallery(ContentFolder());
    Open(gallery, 0);
    const auto tap = [&](const Button& button)
    {
        const Vec3f place = button.Owner().WorldPosition();
        const Vec2f pixel = Canvas::ToScreen(gallery.Stage.Screen, {place.x, place.y});
        gallery.Stage.Input.Press(0, pixel);
        // A frame has to pass between press and lift, and another after it, so that the stage
        // handles each by itself.
        Step(gallery, 1);
        gallery.Stage.Input.Lift(0, pixel);
        Step(gallery, 1);
        return gallery.Pages().Title->Content;
    };
    const std::string first = gallery.Pages().Title->Content;
    const std::string second = tap(*gallery.Pages().Next);
    EXPECT_NE(second, first);
    // Opens the same page once more, so the title stays.
    EXPECT_EQ(tap(*gallery.Pages().Again), second);
    EXPECT_EQ(tap(*gallery.Pages().Back), first);
    // Going back from the first page leads to another one, and Next returns from there: the pages
    // form a ring.
    EXPECT_NE(tap(*gallery.Pages().Back), first);
    EXPECT_EQ(tap(*gallery.Pages().Next), first);
}

// New objects, tweens and timelines may ask for memory, steady frames may not.
TEST_F(GalleryTest, SteadyPagesAskForNoMemory)
{
    Gallery gallery(ContentFolder());
    for (int page = 0; page < gallery.Pages().Count(); ++page)
    {
        Open(gallery, page);
        if (gallery.Stage.Root().FindInTree<TweenShow>())
            continue;
        // Ten seconds let lists and buffers grow to the size they need. Then five seconds are
        // counted.
        Step(gallery, 600);
        const std::size_t before = AllocationCount();
        Step(gallery, 300);
        EXPECT_EQ(AllocationCount(), before) << gallery.Pages().Title->Content;
    }
}

TEST_F(GalleryTest, GoesOnWithDamagedFiles)
{
    const TemporaryFolder folder;
    const std::filesystem::path content = folder / "content";
    // Builds a copy with real folders but links for files, so single files can be replaced without
    // copying all the content.
    for (const auto& file : std::filesystem::recursive_directory_iterator(
             ContentFolder(), std::filesystem::directory_options::follow_directory_symlink))
        if (file.is_regular_file())
        {
            const auto copy = content / file.path().lexically_relative(ContentFolder());
            std::filesystem::create_directories(copy.parent_path());
            std::filesystem::create_symlink(file.path(), copy);
        }
    const auto replace = [&](const std::string& file, const std::string& text)
    {
        // The link has to go first. Writing through it would change the real content.
        ASSERT_TRUE(std::filesystem::remove(content / file)) << file;
        WriteFileSafely(content / file, text);
    };
    auto pictures = FromJson<PictureIndex>(*ReadFile(content / "pictures/index.json"));
    for (BakedPicture& picture : pictures.Pictures)
        if (picture.Name == "ui/well")
            picture.Damage = "line 3: the path has no end";
    replace("pictures/index.json", ToJson(pictures));
    replace("clips/gallery-parade.json", "{");
    replace("sounds/item_swap.ogg", "hiss");
    replace("gallery/Timeline.json", "[");

    std::string log;
    // Listens before the gallery is made, because some files may be complained about while it
    // loads.
    const LogSink sink([&](LogLevel, std::string_view line) { log += std::string(line) + "\n"; });
    Gallery gallery(content);
    int pagesWithPlaceholders = 0;
    for (int page = 0; page < gallery.Pages().Count(); ++page)
    {
        Open(gallery, page);
        Step(gallery, 10);
        const auto picture = renderer->Screenshot(gallery.Stage);
        // This pure magenta marks a placeholder. A page counts once however many it shows, and a
        // hundred such pixels or fewer do not count.
        pagesWithPlaceholders += std::ranges::count(picture->Pixels(), Pixel{255, 0, 255, 255}) > 100 ? 1 : 0;
    }
    EXPECT_EQ(pagesWithPlaceholders, 6); // five with the picture, and the missing page
    for (const char* file : {"pictures/ui/well.svg", "clips/gallery-parade.json", "sounds/item_swap.ogg",
                             "gallery/Timeline.json"})
        EXPECT_THAT(log, HasSubstr(file));

    std::string frame = *ReadFile(content / "gallery/Gallery.json");
    const std::size_t pages = frame.find("\"Pages\"");
    // Cuts from the name "Pages" to the bracket and comma that end its list, both included, hence
    // the 2. This needs another field after the list and no inner list that ends the same way.
    frame.erase(pages, frame.find("],", pages) + 2 - pages);
    replace("gallery/Gallery.json", frame);
    // Without a list of pages the gallery still opens and simply has none.
    EXPECT_EQ(Gallery(content).Pages().Count(), 0);
}

} // namespace Engine
