/*
 * Compares the pages and popups of the kit's gallery with golden pictures in five screen shapes,
 * and checks that a resting popup allocates nothing. The fixture opens a window without a screen,
 * then a renderer, then the gallery on the game's content. Time passes only through Step, so each
 * picture is taken at the same moment of every animation.
 */
#include "Allocations.h"
#include "engine/stage/Content.h"
#include "engine/stage/GoldenShapes.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/gallery/GalleryPages.h"
#include "engine/stage/window/Window.h"
#include "ui/gallery/KitGallery.h"
#include "ui/gallery/KitPages.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <functional>
#include <optional>
#include <string>

namespace Vorsk::Shared
{

// The pages of the kit, at 60 frames a second.
class KitGalleryTest : public testing::Test
{
protected:
    KitGalleryTest()
    {
        // Set before the window is made, so that SDL finds it. The 0 leaves a value already in the
        // environment alone, so another driver can be chosen from outside.
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        setenv("SDL_AUDIODRIVER", "dummy", 0);
        window.emplace(Engine::WindowSettings{.FramesPerSecond = 0, .WaitsForScreen = false});
        renderer.emplace();
        kit.emplace(Engine::ContentFolder());
    }

    Engine::Stage& Stage() { return kit->Gallery().Stage; }

    void ExpectInFiveShapes(const std::string& golden, const std::function<void()>& open)
    {
        const auto show = [&]
        {
            // Opening belongs to show, so each time show is called the page starts afresh and has
            // 2 seconds to settle.
            open();
            Step(120); // until all has come in
        };
        Engine::ExpectGolden(Engine::ShowShapes(Stage(), *renderer, Engine::FiveShapes, show),
                             "tests/ui/gallery/golden/" + golden + ".png");
    }

    void Step(int frames)
    {
        for (; frames > 0; --frames)
            Stage().Step(std::chrono::nanoseconds(std::chrono::seconds(1)) / 60);
    }

    // An index into the gallery's list of pages. The tests look for a PopupsPage right after
    // opening it, so it must change if the pages are reordered.
    static constexpr int PopupsNumber = 3; // of the page

    // Optional, so that they are made in the constructor's body after the environment is set. They
    // go in reverse order: gallery, renderer, window.
    std::optional<Engine::Window> window;
    std::optional<Engine::Renderer> renderer;
    std::optional<KitGallery> kit;
};

TEST_F(KitGalleryTest, EveryPageLooksAsItShould)
{
    const auto& pages = kit->Gallery().Pages().Pages;
    // The kit's pages stand first in the list, and the first path of another kind ends the loop.
    // The last part of the path names the golden picture.
    for (int page = 0; pages[static_cast<std::size_t>(page)].Path.starts_with("kit/"); ++page)
        ExpectInFiveShapes(std::filesystem::path(pages[static_cast<std::size_t>(page)].Path).filename(),
                           [&] { kit->Gallery().Pages().Open(page); });
}

TEST_F(KitGalleryTest, PopupsFitEveryScreen)
{
    for (const auto& [name, button] : {std::pair("ErrorPopup", &PopupsPage::Error),
                                       {"StatusPopup", &PopupsPage::Status},
                                       {"UpdatePopup", &PopupsPage::Update}})
        ExpectInFiveShapes(name,
                           [&, button = button]
                           {
                               kit->Gallery().Pages().Open(PopupsNumber);
                               auto& page = *Stage().Root().FindInTree<PopupsPage>();
                               (page.*button)->SelfButton().Clicked.Raise();
                           });
}

TEST_F(KitGalleryTest, RestingPopupsAskForNoMemory)
{
    kit->Gallery().Pages().Open(PopupsNumber);
    auto& page = *Stage().Root().FindInTree<PopupsPage>();
    for (const auto& button : {page.Error, page.Status, page.Update})
    {
        button->SelfButton().Clicked.Raise();
        // One queue for both runs, so that the memory it gained in the first can serve the second.
        Engine::RenderQueue queue;
        const auto show = [&](int frames)
        {
            for (; frames > 0; --frames)
            {
                Step(1);
                queue.Clear();
                Stage().Draw(queue);
                queue.Sort();
            }
        };
        // The first 2 seconds let the popup come in and the buffers grow; only the 2 seconds after
        // that are counted.
        show(120);
        const std::size_t before = Engine::AllocationCount();
        show(120);
        EXPECT_EQ(Engine::AllocationCount(), before);
    }
}

} // namespace Vorsk::Shared
