/*
 * Checks when touches on the world are switched on or off by named locks. DisableInput takes a
 * lock and EnableInput opens a gap in one, each for as long as the returned handle lives.
 * ToggleInput sets a lock without a handle. The tests drop handles in different orders and look at
 * the event system of the stage.
 */
#include "engine/stage/Stage.h"
#include "ui/screen/WorldInputToggler.h"

#include <gtest/gtest.h>

#include <optional>

namespace Vorsk::Shared
{

class WorldInput : public testing::Test
{
protected:
    Engine::Stage stage;
    // Declared before the toggler, so the stage already holds it when the toggler is made.
    Engine::EventSystem& touches = stage.Root().AddChild("Touches").Add<Engine::EventSystem>();
    WorldInputToggler toggler{stage};
};

TEST_F(WorldInput, IsOnWhileNobodyLocksIt)
{
    bool cameraMoves = true;
    const auto camera = toggler.SnappingInputToggled.Connect([&](bool isOn) { cameraMoves = isOn; });
    std::optional reward = toggler.DisableInput(StateLock::Reward);
    std::optional social = toggler.DisableInput(StateLock::Social);
    EXPECT_FALSE(touches.IsEnabled());
    reward.reset();
    EXPECT_FALSE(touches.IsEnabled());
    EXPECT_FALSE(cameraMoves);
    social.reset();
    EXPECT_TRUE(touches.IsEnabled());
    EXPECT_TRUE(cameraMoves);
}

TEST_F(WorldInput, CountsNoHoldersOfALock)
{
    std::optional first = toggler.DisableInput(StateLock::Reward);
    // A lock is on or off and isn't counted. Dropping the first handle frees it although the
    // second is still held.
    const auto second = toggler.DisableInput(StateLock::Reward);
    first.reset();
    EXPECT_TRUE(touches.IsEnabled());
    EXPECT_FALSE(toggler.IsAnythingLocked());
}

TEST_F(WorldInput, ComesBackForAWhileInsideALock)
{
    {
        const auto nothing = toggler.EnableInput(StateLock::WorldEntry);
    }
    EXPECT_TRUE(touches.IsEnabled()) << "nobody held it";

    toggler.ToggleInput(StateLock::WorldEntry, false);
    {
        const auto open = toggler.EnableInput(StateLock::WorldEntry);
        EXPECT_TRUE(touches.IsEnabled());
        EXPECT_FALSE(toggler.IsLocked(StateLock::WorldEntry));
    }
    EXPECT_FALSE(touches.IsEnabled());
    // A combination counts as locked only when each of its locks is held, and Home isn't.
    EXPECT_FALSE(toggler.IsLocked(StateLock::WorldEntry | StateLock::Home));

    {
        const auto open = toggler.EnableInput(StateLock::WorldEntry);
        // Freeing the lock inside the gap also cancels its return when the gap ends.
        toggler.ToggleInput(StateLock::WorldEntry, true);
    }
    EXPECT_TRUE(touches.IsEnabled()) << "its holder has gone, so nobody would open it again";

    toggler.ToggleInput(StateLock::WorldEntry, false);
    // Forgets the locks but leaves the touches as they were.
    toggler.ClearAllStates();
    EXPECT_FALSE(touches.IsEnabled()) << "until somebody switches it on";
    toggler.ToggleWorldInput(true);
    EXPECT_TRUE(touches.IsEnabled());
}

TEST_F(WorldInput, StaysUntilTheLastWhoNeedsItIsDone)
{
    const auto lock = toggler.DisableInput(StateLock::WorldEntry);
    std::optional window = toggler.EnableInput(StateLock::WorldEntry);
    std::optional lesson = toggler.EnableInput(StateLock::WorldEntry);
    window.reset();
    EXPECT_TRUE(touches.IsEnabled());
    // Gaps are counted, unlike locks. Even with the lock taken anew, touches stay on until the
    // last gap closes, and then the lock holds again.
    toggler.ToggleInput(StateLock::WorldEntry, false); // somebody takes it anew
    window.emplace(toggler.EnableInput(StateLock::WorldEntry));
    lesson.reset();
    EXPECT_TRUE(touches.IsEnabled());
    window.reset();
    EXPECT_FALSE(touches.IsEnabled());
}

} // namespace Vorsk::Shared
