/*
 * Swipes on a small board and checks which sounds and haptic pulses come of it. A swipe enters
 * through level.Input, the ticks carry it out, and SwitcherAudio turns what the simulation does
 * into calls that RecordingAudio and CountingMotor keep for the test. Stopping looped sounds is
 * tested apart, on banks alone.
 */
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "core/audio/RecordingAudio.h"
#include "engine/base/Haptics.h"
#include "engine/base/Preferences.h"
#include "game/SwitcherAudio.h"
#include "switcher/BoardPicture.h"
#include "switcher/simulation/SwitcherLevel.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Game::Testing
{

namespace
{

using Audio::AudioEvents;
using Audio::RecordingAudio;

class CountingMotor final : public Engine::IHapticDevice
{
public:
    bool HasVibrator() const override { return true; }
    bool HasAmplitudeControl() const override { return true; }
    void Play(const Engine::HapticPulse&) override { ++Taps; }

    int Taps = 0;
};

// Only the last of the two definitions may loop, so a search that looked at the first alone would
// miss it.
Audio::AudioEvent MakeEvent(std::string id, bool isLooping)
{
    Audio::AudioEvent event;
    event.Id = std::move(id);
    event.AudioDefinitions.resize(2);
    event.AudioDefinitions.back().Loop = isLooping;
    return event;
}

} // namespace

class BoardSounds : public testing::Test
{
protected:
    void Swipe(Switcher::GridCoordinate from, Switcher::GridCoordinate to)
    {
        // Sounds from before the swipe are dropped; the taps are not, so a test that counts them
        // swipes once.
        audio.Played.clear();
        level.Input.Swipe(from, to);
        for (int tick = 0; tick < 20; ++tick)
            level.Tick();
    }

    // The order matters: haptics needs motor, preferences and clock, and sounds needs the level,
    // audio and haptics above it.
    Engine::FrameClock clock;
    Engine::MemoryPreferences preferences;
    CountingMotor motor;
    Core::VorskHaptics haptics{motor, preferences, clock};
    RecordingAudio audio;
    Switcher::SwitcherLevel level{Switcher::Testing::LevelFromPicture(R"(
        R G B Y R
        B R Y G B
        R Y G B Y )"),
                                  Switcher::SwitcherSimulationValues{}, clock};
    SwitcherAudio sounds{level.Simulation, audio, haptics};
};

TEST_F(BoardSounds, ARefusedSwapIsHeardTwice)
{
    Swipe({3, 0}, {4, 0});
    EXPECT_EQ(audio.Played, (std::vector{AudioEvents::ItemSwap, AudioEvents::ItemSwapInvalid}));
    EXPECT_EQ(motor.Taps, 0);
}

TEST_F(BoardSounds, AMatchIsHeardAndFelt)
{
    // The middle row becomes R B Y G B, so the first column reads R R R.
    Swipe({0, 1}, {1, 1});
    ASSERT_GE(audio.Played.size(), 2u);
    EXPECT_EQ(audio.Played[0], AudioEvents::ItemSwap);
    EXPECT_EQ(audio.Played[1], AudioEvents::MatchProcessed);
    // Every sound but that of the swap comes with one tap: three sounds, two taps.
    EXPECT_EQ(motor.Taps, static_cast<int>(audio.Played.size()) - 1);
}

TEST(LoopingSounds, OfAllBanksStopWithTheLevel)
{
    RecordingAudio audio;
    audio.AddBank({"First", {MakeEvent("music", true), MakeEvent("click", false)}});
    audio.AddBank({"Second", {MakeEvent("engine", true)}});
    StopAllLoopingSounds(audio);
    // The click does not loop and is left alone; the others come in the order of their banks.
    EXPECT_EQ(audio.Stopped, (std::vector<std::string>{"music", "engine"}));
}

} // namespace Vorsk::Game::Testing
