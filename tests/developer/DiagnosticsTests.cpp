/*
 * Tries the tools that show or change what a running game does: its speed, its sounds, the facts
 * about the device, shapes drawn into the stage and the listeners of events. The tests of speed
 * and sound play a whole game through the fixture, while the others build only the few objects
 * they need.
 */
#include "core/DeviceInfo.h"
#include "core/audio/AudioService.h"
#include "developer/DeveloperAtPlay.h"
#include "developer/diagnostics/AudioServiceEditor.h"
#include "developer/diagnostics/EventSubscriptionAnalyzer.h"
#include "developer/diagnostics/GizmoDrawer.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace Vorsk::Developer
{

class Diagnostics : public DeveloperAtPlay
{
};

TEST_F(Diagnostics, KeysChangeTheSpeed)
{
    float& speed = Game.Root->Stage().Clock.TimeScale;
    // Each press adds 0.2 up to 1.8, where the fifth press changes nothing.
    for (const float faster : {1.2f, 1.4f, 1.6f, 1.8f, 1.8f})
    {
        PressKey(SDLK_PERIOD);
        EXPECT_FLOAT_EQ(speed, faster);
    }
    // Nine steps of 0.2 lead from 1.8 to 0, and the tenth shows that the speed doesn't become
    // negative. Repeated float steps needn't end at exactly 0, hence the tolerance.
    for (int press = 0; press < 10; ++press)
        PressKey(SDLK_COMMA);
    EXPECT_NEAR(speed, 0, 0.01f);
    PressKey(SDLK_PERIOD);
    EXPECT_NEAR(speed, 0.2f, 0.01f);

    Console().ToggleVisibility();
    Game.Step(2);
    PressKey(SDLK_PERIOD); // is typed
    EXPECT_NEAR(speed, 0.2f, 0.01f);
}

TEST_F(Diagnostics, PlayEverySound)
{
    const auto scene = Game.Root->Scenes().LoadSceneAsync("AudioTest");
    ASSERT_TRUE(Game.StepUntilIn("AudioTest"));
    Game.Step(30);
    auto& page = InLevel<AudioServiceEditor>();
    for (const auto& bank : page._bankButtons)
        Tap(*bank);
    const std::vector<std::string> sounds = page._dropdownEvents->Choices;
    // An almost empty list would let the loop below pass without having tried much.
    EXPECT_GT(sounds.size(), 100u);

    auto& audio = View<Audio::IAudioService>();
    // Gathers the clips of all definitions of an event in all banks. An event can have several,
    // and hearing one of them is enough.
    const auto clipsOf = [&](const std::string& sound)
    {
        std::vector<std::string> clips;
        for (const auto& [id, bank] : audio.Banks())
            for (const Audio::AudioEvent& event : bank.Events)
                if (event.Id == sound)
                    for (const Audio::AudioDefinition& definition : event.AudioDefinitions)
                        clips.push_back(definition.Clip->Name);
        return clips;
    };
    for (std::size_t i = 0; i < sounds.size(); ++i)
    {
        page._dropdownEvents->Choose(static_cast<int>(i));
        Game.Tap(*page._playButton);
        const std::vector<std::string> clips = clipsOf(sounds[i]);
        bool isHeard = false;
        // A clip may play in any of these groups, so the result is gathered over all four.
        for (const char* group : {"Music", "Story", "Sfx", "Ambience"})
            for (const auto& [name, loudness] : Game.Root->Sound().Heard(group))
                isHeard |= std::ranges::find(clips, name) != clips.end();
        // The number of clips tells an event that has none from one whose clips stay silent.
        EXPECT_TRUE(isHeard) << sounds[i] << " " << clips.size();
        // Otherwise a clip that still plays could count for the next event if both use it.
        audio.StopAll(sounds[i]);
    }
    Tap(*page._closeButton);
    EXPECT_TRUE(Game.StepUntilHome());
}

TEST(DeviceReport, HasALineForEachFactKnownOrNot)
{
    const Engine::ScriptedDevice device;
    const std::string report = Core::GetDeviceInfoString(Engine::NoApplication(), device, {1080, 2340});
    // Unknown facts keep their lines, as with the empty version and the DPI of 0, so the count
    // doesn't depend on the device.
    EXPECT_EQ(std::ranges::count(report, '\n'), 27);
    EXPECT_THAT(report, testing::StartsWith("App Name: Switcher\nApp Version: \n"));
    EXPECT_THAT(report,
                testing::HasSubstr("\nScreen Resolution: 1080x2340\nScreen DPI: 0\nBattery Level: -100%\n"
                                   "Battery Status: Unknown\n"));
    EXPECT_THAT(report, testing::EndsWith("\nAndroid Device Serial: \n"));
}

TEST(Gizmos, StayWhereTheyWereDrawn)
{
    Engine::Stage stage;
    auto& gizmos = stage.Root().AddChild("Gizmos").Add<GizmoDrawer>();
    // The direction is multiplied by the last number: the ray goes from (1, 1) to (1, 1 + 2 * 3) =
    // (1, 7). The sphere around (4, 1) has radius 1 and reaches x = 5 and y = 0, which gives the
    // bounds below.
    gizmos.DrawRay({1, 1, 0}, {0, 2, 0}, 3);
    gizmos.DrawSphere({4, 1, 0});
    // The shapes are drawn once but must appear in both frames, each with a new queue.
    for (int frame = 0; frame < 2; ++frame)
    {
        Engine::RenderQueue queue;
        stage.Step(std::chrono::milliseconds(16));
        stage.Draw(queue);
        const Engine::Box drawn = Engine::BoundsOf(queue.Vertices());
        EXPECT_NEAR(drawn.Min.x, 1, 0.03f);
        EXPECT_NEAR(drawn.Min.y, 0, 0.03f);
        EXPECT_NEAR(drawn.Max.x, 5, 0.03f);
        EXPECT_NEAR(drawn.Max.y, 7, 0.03f);
        EXPECT_EQ(queue.Vertices().front().Light, (Engine::Color{1, 0, 1, 1}));
    }
}

struct Bell
{
    Engine::Event<int> Rings;
};

struct Neighbour
{
    void MoveIn(Bell& bell)
    {
        // The lambda captures nothing, yet the report names the method and the type around it.
        // Renaming either changes the expected text.
        Heard = bell.Rings.Connect([](int) {});
    }
    Engine::Connection Heard;
};

TEST(EventSubscriptions, NameWhoListens)
{
    Bell bell;
    Bell silent;
    Neighbour neighbour;
    neighbour.MoveIn(bell);
    using namespace EventSubscriptionAnalyzer;
    // The silent bell is inspected too, but an event without handlers gets no line.
    EXPECT_EQ(DumpDiagnostics({Inspect(silent, "Rings", silent.Rings), Inspect(bell, "Rings", bell.Rings)}),
              "Event: Vorsk.Developer.Bell.Rings has 1 handler(s).\n"
              "\tHandler Method: MoveIn, Target: Vorsk::Developer::Neighbour\n");
}

} // namespace Vorsk::Developer
