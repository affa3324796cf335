#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Content.h"
#include "engine/stage/Template.h"
#include "engine/stage/sound/Sounds.h"
#include "scenes/ReadAhead.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

namespace Vorsk::Shared
{

// The frame that plays a sound first has no time to read it.
TEST(ReadingAhead, UnpacksSoundsBeforeTheyAreHeard)
{
    const Engine::TemporaryFolder content;
    const auto file = content / "sounds/match_3_b.ogg";
    std::filesystem::create_directory(file.parent_path());
    std::filesystem::copy(Engine::ContentFolder() / "sounds/match_3_b.ogg", file);
    Engine::Assets assets;
    assets.SetLoader<Engine::Template>([](const std::string&) { return nullptr; }, nullptr);
    Engine::AddSounds(assets, content / "");
    Engine::Worker worker;
    ReadAhead reading(assets, worker, content / "");
    for (int frame = 0; frame < 20; ++frame)
    {
        reading.Tick();
        worker.Finish();
    }
    std::filesystem::remove(file);
    EXPECT_GT(std::ranges::max(assets.Get<Engine::SoundClip>("match_3_b")->Packed->Samples()), 1000);
}

} // namespace Vorsk::Shared
