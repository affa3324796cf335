/*
 * Tests the kit's compound controls: tabs, views that hide at a touch, rows of select buttons,
 * sliding switches and sprite swappers. The fixture provides a global touch handler and ticks it
 * with the stage, so that a control can hear touches that land anywhere. Most controls only report
 * a click, and the tests play the owner who then sets the new state. Pieces come either from the
 * kit's prefabs or are put together by hand, in which case the test also makes the creation calls.
 */
#include "engine/base/Log.h"
#include "ui/KitTest.h"
#include "ui/controls/SelectButton.h"
#include "ui/controls/SettingsContainerView.h"
#include "ui/controls/TabbedView.h"
#include "ui/controls/ToggleableView.h"

#include <gmock/gmock.h>

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

class ControlTest : public KitTest
{
protected:
    ControlTest()
    {
        Provide([this](Engine::ContainerBuilder& builder) { builder.Instance(Fingers); });
        Ticks = Stage.Ticked.Connect([this] { Fingers.Tick(); });
    }

    GlobalInputHandler Fingers{Stage.Input, Stage.Screen};
    // Declared after Fingers and so destroyed before it, since the connected lambda calls Fingers.
    Engine::Connection Ticks;
};

TEST_F(ControlTest, TabsTurnOnlyWhenTheirOwnerSaysSo)
{
    Engine::Object& canvas = AddCanvas();
    auto& tabs = canvas.AddChild("Tabs").Add<TabbedView>();
    Engine::Object& title = canvas.AddChild("Title");
    title.Add<Engine::Text>();
    tabs.titleTextEvent = title.Add<Engine::LocalizedText>();
    for (const char* key : {"Name_Cat", "Name_Dog"})
    {
        Engine::Object& tab = Make("kit/Tab", canvas);
        // The size is read before the push, so the tabs stand at 0 and 300 and a tap on one does
        // not land on the other.
        tab.LocalPosition.x = 300 * static_cast<float>(tabs.tabData.size());
        tabs.tabData.push_back({tab.Get<ButtonView>(),
                                tab.Get<SpriteSwapper>(),
                                tab.FindPath("On"),
                                tab.FindPath("Off"),
                                canvas.AddChild("Page"),
                                {.Key = key}});
    }
    // Comes after the tab data has been filled in, so the buttons are there to be listened to.
    tabs.OnCreate();
    std::vector<int> clicked;
    const auto clicks = tabs.OnTabClicked().Connect([&](int tab) { clicked.push_back(tab); });
    // Draws the tabs as one sign each, # for on and . for off, followed by the title, as in "#.
    // cat". On the way it checks that each tab's markers and background agree with its page.
    const auto shown = [&]
    {
        std::string pages;
        for (const TabbedViewTabData& tab : tabs.tabData)
        {
            const bool isOn = tab.tabContent->IsActiveSelf();
            EXPECT_EQ(tab.tabOn->IsActiveSelf(), isOn);
            EXPECT_EQ(tab.tabOff->IsActiveSelf(), !isOn);
            EXPECT_EQ(tab.tabBg->Owner().Get<Engine::Image>().Picture, tab.tabBg->sprites[isOn ? 0 : 1]);
            pages += isOn ? '#' : '.';
        }
        Wait(0.05f);
        return pages + " " + title.Get<Engine::Text>().Content;
    };
    tabs.SetTab(0);
    Tap(*tabs.tabData[1].tabButton);
    EXPECT_THAT(clicked, testing::ElementsAre(1));
    // The tap was reported as tab 1, but the first page stays until SetTab is called.
    EXPECT_EQ(shown(), "#. cat");
    tabs.SetTab(1);
    EXPECT_EQ(shown(), ".# dog");
    // There are only tabs 0 and 1, so 2 turns every page off and leaves the title as it was.
    tabs.SetTab(2);
    EXPECT_EQ(shown(), ".. dog");
}

TEST_F(ControlTest, ViewsHideAtTheNextTouchWhichReachesNothingElse)
{
    Engine::Object& canvas = AddCanvas();
    ButtonView& button = Make("kit/GoButton", canvas).Get<ButtonView>();
    int clicks = 0;
    const auto clicked = button.AddListener([&] { ++clicks; });
    Engine::Object& tip = canvas.AddChild("Tip");
    auto& view = tip.Add<ToggleableView>();
    view.root = canvas.AddChild("Root");
    auto& hides = tip.Add<ClickToHideBehaviour>();
    // Added by hand, so the test hands over the touch handler itself, before OnCreate.
    hides.Inject(Fingers);
    hides.OnCreate();

    view.Show();
    Tap(button);
    EXPECT_FALSE(view.root->IsActiveSelf());
    EXPECT_EQ(clicks, 0);
    Tap(button);
    EXPECT_EQ(clicks, 1);

    view.Show();
    // Destroyed while the view is still shown, when it would otherwise swallow the next touch.
    tip.Destroy();
    Tap(button);
    EXPECT_EQ(clicks, 2) << "nobody waits for the touch any more";
}

TEST_F(ControlTest, RowsTellWhichButtonWasChosen)
{
    Engine::Object& canvas = AddCanvas();
    SelectButtons row;
    for (const float x : {-300.0f, 0.0f, 300.0f})
    {
        row.emplace_back(Make("kit/SelectButton", canvas).Get<SelectButton>());
        row.back()->Owner().LocalPosition.x = x;
    }
    std::vector<int> chosen;
    auto clicks = SelectButton::AddEventListeners(row, [&](int place) { chosen.push_back(place); });
    Tap(row[2]->InactiveButton());
    row[2]->SetActive(true);
    // A tap on a button that is already active tells nobody, so 2 is reported once.
    Tap(*row[2]);
    Tap(row[0]->InactiveButton());
    // Dropping the returned connections ends the listening, so the tap on row 1 leaves no trace.
    clicks.clear();
    Tap(row[1]->InactiveButton());
    EXPECT_THAT(chosen, testing::ElementsAre(2, 0));
}

TEST_F(ControlTest, SwitchesSlideToTheirSide)
{
    auto& view = Make("kit/Switch", AddCanvas()).Get<SettingsContainerView>();
    const auto state = [&] {
        return std::array{view.toggles->Owner().LocalPosition.x, view.on->Alpha, view.off->Alpha};
    };
    view.AnimateState(true);
    Wait(0.2f);
    EXPECT_THAT(state()[0], testing::AllOf(testing::Gt(-63), testing::Lt(53)));
    Wait(0.3f);
    EXPECT_EQ(state(), (std::array{53.0f, 1.0f, 0.0f}));
    view.AnimateState(false);
    // Setting the state outright must also stop the slide just begun, or half a second later the
    // switch would stand on the off side.
    view.SetState(true);
    Wait(0.5f);
    EXPECT_EQ(state(), (std::array{53.0f, 1.0f, 0.0f}));
}

TEST_F(ControlTest, SwappersKeepTheirPictureForAWrongIndex)
{
    std::vector<std::string> log;
    const Engine::LogSink sink([&](Engine::LogLevel, std::string_view line) { log.emplace_back(line); });
    Engine::Object& tab = Make("kit/Tab", AddCanvas());
    auto& swapper = tab.Get<SpriteSwapper>();
    swapper.SetSprite(0);
    // The tab has two sprites, so -1 and 2 lie just outside the range on either side; both are
    // logged and neither changes the picture.
    swapper.SetSprite(-1);
    swapper.SetSprite(2);
    EXPECT_EQ(tab.Get<Engine::Image>().Picture, swapper.sprites[0]);
    EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("Invalid sprite index: -1"),
                                          testing::HasSubstr("Invalid sprite index: 2")));
}

} // namespace Vorsk::Shared
