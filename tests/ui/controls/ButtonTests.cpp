/*
 * Tests whom a button calls on a click, and what the click does to sound, haptics and the button's
 * scale. The fixture makes one button on a canvas. Listeners made by Write append their letter to
 * one shared string, and Click empties it, taps and returns it, so the order of the letters is the
 * order of the calls. Tests of the touch itself press and lift fingers on the stage and let time
 * pass in between.
 */
#include "core/audio/RecordingAudio.h"
#include "engine/base/Log.h"
#include "ui/KitTest.h"
#include "ui/controls/ButtonView.h"

#include <gmock/gmock.h>

#include <stdexcept>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

class ButtonTest : public KitTest
{
protected:
    ButtonTest()
        : Button(Make("kit/GoButton", AddCanvas()).Get<ButtonView>())
    {
    }

    ButtonView::Callback Write(char letter)
    {
        return [this, letter] { Called += letter; };
    }

    // What one more click calls.
    std::string Click()
    {
        Called.clear();
        Tap(Button);
        return Called;
    }

    std::string Called;
    ButtonView& Button;
};

TEST_F(ButtonTest, RunsItsCallbacksInOrder)
{
    const auto always = Button.AddListener(Write('a'));
    auto again = Button.AddListener(Write('b'));
    // Added last yet called first: one-time listeners run ahead of the lasting ones and are gone
    // by the next click.
    const auto once = Button.AddListenerOnce(Write('1'));
    EXPECT_EQ(Click(), "1ab");
    EXPECT_EQ(Click(), "ab");
    again.Disconnect();
    EXPECT_EQ(Click(), "a");
    Button.RemoveAllListeners();
    EXPECT_EQ(Click(), "");
}

TEST_F(ButtonTest, ObeysTheOneThatHasTakenItOver)
{
    std::vector<std::string> log;
    const Engine::LogSink sink([&](Engine::LogLevel, std::string_view line) { log.emplace_back(line); });
    const auto always = Button.AddListener(Write('a'));
    const auto once = Button.AddListenerOnce(Write('1'));
    const auto taken = Button.AddOverrideListener(Write('o'));
    // The second override is turned down with a log line and the first one stays, hence o and not
    // x.
    const auto refused = Button.AddOverrideListener(Write('x'));
    EXPECT_THAT(log,
                testing::ElementsAre(testing::HasSubstr("A button can only have one override callback.")));
    EXPECT_EQ(Click(), "o");
    Button.RemoveOverrideCallback();
    // The overridden click did not use up the one-time listener, so its 1 still comes, ahead of a.
    EXPECT_EQ(Click(), "1a");
}

TEST_F(ButtonTest, IsHeardOnceAlsoWhenTheClickSwitchesItOff)
{
    Audio::RecordingAudio audio;
    Provide([&](Engine::ContainerBuilder& builder) { builder.Instance(audio).As<Audio::IAudioService>(); });
    // A second button is needed, as the fixture's own was made before there was an audio service.
    ButtonView& button = Make("kit/GoButton", AddCanvas()).Get<ButtonView>();
    const auto clicked = button.AddListener([&] { button.SelfButton().IsInteractable = false; });
    Tap(button);
    Tap(button);
    EXPECT_THAT(audio.Played, testing::ElementsAre(Audio::AudioEvents::GenericClick));
}

TEST_F(ButtonTest, TicksInTheHand)
{
    const auto taken = Button.AddOverrideListener(Write('o'));
    Click();
    EXPECT_EQ(Motor.Pulses, 1);
    Button.hapticFeedback = false;
    Click();
    EXPECT_EQ(Motor.Pulses, 1);
}

TEST_F(ButtonTest, LetsTasksAwaitOneClickAfterTheOther)
{
    const auto wait = [](ButtonView& button, int& clicks) -> Engine::Task<>
    {
        // The count rises only after the awaited click: one click gives 1 and leaves the loop
        // waiting, the next gives 2 and ends the task.
        for (; clicks < 2; ++clicks)
            co_await AwaitClick(button);
    };
    int clicks = 0;
    const Engine::Task<> waiting = wait(Button, clicks);
    Click();
    EXPECT_EQ(clicks, 1);
    Click();
    EXPECT_TRUE(waiting.IsDone());
}

TEST_F(ButtonTest, EndsAClickWithTheFirstError)
{
    const Engine::LogSink quiet([](Engine::LogLevel, std::string_view) {});
    bool fails = true;
    const auto first = Button.AddListenerOnce(
        [&]
        {
            if (fails)
                throw std::runtime_error("no");
        });
    const auto second = Button.AddListenerOnce(Write('1'));
    const auto always = Button.AddListener(Write('a'));
    EXPECT_EQ(Click(), "");
    fails = false;
    // The 1 shows that the failed click did not use up the one-time listener behind the one that
    // threw.
    EXPECT_EQ(Click(), "1a");
}

TEST_F(ButtonTest, SpringsBackWhateverEndsTheTouch)
{
    const auto size = [&] { return Button.Owner().LocalScale.x; };
    const Engine::Vec2f place{270, 480};
    Stage.Input.Press(0, place);
    Wait(0.1f);
    EXPECT_LT(size(), 0.95f);
    // Switching the object off in mid-press must restore the size at once, as no time passes
    // before the check.
    Button.Owner().SetActive(false);
    EXPECT_EQ(size(), 1);
    Button.Owner().SetActive(true);
    Stage.Input.Lift(0, place);
    Wait(0.3f);
    Click();
    Click();
    Wait(0.3f);
    EXPECT_EQ(size(), 1);

    for (int finger = 0; finger < 3; ++finger)
    {
        Stage.Input.Press(finger, place);
        Wait(0.1f);
    }
    for (int finger = 0; finger < 3; ++finger)
        Stage.Input.Lift(finger, place);
    Wait(0.3f);
    EXPECT_EQ(size(), 1);

    // Ending at 1 and not at 0.4 shows that the resting size is not taken from the scale found
    // when the touch begins.
    Button.Owner().LocalScale = {0.4f, 0.4f, 1}; // by a clip that brings it in
    Click();
    Wait(0.3f);
    EXPECT_EQ(size(), 1);
}

} // namespace Vorsk::Shared
