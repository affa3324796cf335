#include "core/VorskHaptics.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Haptics.h"
#include "engine/base/Preferences.h"

#include <gtest/gtest.h>

#include <string>

namespace
{

using namespace std::chrono_literals;

// Writes l for a light pulse, F for a firm one and the number of a key.
struct WritingMotor final : Engine::IHapticDevice
{
    bool HasVibrator() const override { return true; }
    bool HasAmplitudeControl() const override { return false; }
    void Play(const Engine::HapticPulse& pulse) override { Felt += pulse.Strength < 1 ? 'l' : 'F'; }
    void PlayKey(int key) override { Felt += std::to_string(key); }

    std::string Felt;
};

struct Haptics : testing::Test
{
    std::string FeltWithin(int frames)
    {
        for (; frames > 0; --frames)
            Clock.Step(10ms);
        return std::exchange(Motor.Felt, "");
    }

    WritingMotor Motor;
    Engine::MemoryPreferences Preferences;
    Engine::FrameClock Clock;
    Vorsk::Core::VorskHaptics Player{Motor, Preferences, Clock};
};

TEST_F(Haptics, PlayTheirPatternsInTime)
{
    EXPECT_FALSE(Player.IsHapticsSupported());
    Player.LightVibration();
    EXPECT_EQ(FeltWithin(1), "ll");
    EXPECT_EQ(FeltWithin(5), "l");

    // Five taps 50 ms apart, and the heavy one at the end.
    const Engine::Task<> buildUp = Player.MediumBuildupVibrationOverTimeAsync(220);
    EXPECT_EQ(FeltWithin(21), "FFFFF");
    EXPECT_FALSE(buildUp.IsDone());
    EXPECT_EQ(FeltWithin(10), "F");
    EXPECT_TRUE(buildUp.IsDone());
    Player.MediumBuildupVibrationOverTime(0);
    EXPECT_EQ(FeltWithin(10), "FF");
    const Engine::Task<> light = Player.LightVibrationOverTime(4);
    EXPECT_EQ(FeltWithin(10), "llll");

    const Engine::Task<> interrupted = Player.LightVibrationOverTime(4);
    Player.SetHapticState(false);
    EXPECT_EQ(FeltWithin(1), "l");
    Player.SetHapticState(true);
    EXPECT_EQ(FeltWithin(10), "ll");
}

TEST_F(Haptics, AreSilentOnceThePlayerHasSwitchedThemOff)
{
    Player.UseLegacyHaptics = true;
    Player.HeavyHaptic();
    EXPECT_EQ(FeltWithin(0), "1");

    Player.LightVibration();
    Player.SetHapticState(false);
    EXPECT_EQ(FeltWithin(5), "1") << "also in the middle of a pattern";
    EXPECT_TRUE(Player.MediumBuildupVibrationOverTimeAsync(500).IsDone());
    Player.ByPassExecute(3);
    EXPECT_EQ(FeltWithin(5), "3");
    EXPECT_FALSE(Vorsk::Core::VorskHaptics(Motor, Preferences, Clock).GetHapticState());
}

} // namespace
