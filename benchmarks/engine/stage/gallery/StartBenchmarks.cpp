/*
 * Runs a whole start in each round: window, renderer, asset loaders, component types, a small
 * stage, and then frames until no picture is missing. All of these are local to the loop, so no
 * round takes over objects from the one before, and taking them down again is part of the measured
 * time.
 */
#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/Font.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Interface.h"
#include "engine/stage/motion/Motion.h"
#include "engine/stage/sound/Sounds.h"
#include "engine/stage/window/Window.h"

#include <benchmark/benchmark.h>

#include <cstdlib>

namespace Engine
{

// From nothing to a picture in the world and a button with its text on the screen, whole. To stay under 1 s.
static void StartToFirstFrame(benchmark::State& state)
{
    // The 0 keeps a driver that the environment already names. This has to come before the window
    // is made.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    for (auto _ : state)
    {
        // A wait for the screen would count as start time.
        Window window({.FramesPerSecond = 0, .WaitsForScreen = false});
        Renderer renderer;
        Assets assets;
        ComponentRegistry components;
        AddDrawing(components);
        AddInterface(components);
        AddMotion(components);
        AddFigures(components);
        AddPictures(assets, ContentFolder());
        AddClips(assets, ContentFolder());
        AddSkeletons(assets, ContentFolder());
        AddSounds(assets, ContentFolder());
        AddTemplates(assets, ContentFolder(), components);

        // Declared last, the stage is destroyed before the assets, the renderer and the window.
        Stage stage;
        stage.DefaultFont = assets.Get<Font>("round");
        stage.Root().AddChild("Camera").Add<Camera>();
        stage.Root().AddChild("Picture").Add<SpriteRenderer>().Picture = assets.Get<Sprite>("board/sky");
        Object& canvas = stage.Root().AddChild("Canvas");
        canvas.Add<Rect>();
        canvas.Add<Canvas>();
        stage.Instantiate(assets.Get<Template>("ui/Button"), canvas);
        // The count of missing pictures belongs to a finished frame, so one frame runs before the
        // first look at it.
        do
            window.RunFrame(stage, renderer);
        while (renderer.LastFrame().MissingPictures > 0);
    }
}
BENCHMARK(StartToFirstFrame)->Unit(benchmark::kMillisecond);

} // namespace Engine
