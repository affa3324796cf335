#include "Allocations.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/Font.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Dropdown.h"
#include "engine/stage/interface/InputField.h"
#include "engine/stage/interface/Interface.h"
#include "engine/stage/interface/InterfaceTest.h"
#include "engine/stage/interface/Layout.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/interface/ScrollView.h"

#include <SDL_keycode.h>
#include <gmock/gmock.h>

namespace Engine
{

using testing::ElementsAre;
using testing::IsEmpty;

// The controls as the game's templates make them.
class Controls : public InterfaceTest
{
protected:
    Controls()
    {
        AddDrawing(components);
        AddInterface(components);
        AddPictures(assets, ContentFolder());
        AddTemplates(assets, ContentFolder(), components);
        stage.DefaultFont = assets.Get<Font>("round");
        canvas->SetServices(services);
    }

    template <class T>
    T& Make(const std::string& name, Vec2f centre)
    {
        const Asset<Template> source = assets.Get<Template>("ui/" + name);
        EXPECT_EQ(source->Mistakes, "");
        Object& object = stage.Instantiate(source, *canvas);
        object.SetWorldPosition({centre.x, centre.y, 0});
        return *object.FindInTree<T>();
    }

    void Type(const std::string& text)
    {
        stage.Input.Type(text);
        stage.Step(Frame);
    }

    void PressKey(int key)
    {
        stage.Input.PressKey(key);
        stage.Step(Frame);
    }

    ComponentRegistry components;
    Assets assets;
    Localization texts{ContentFolder() / "texts", "en"};
    Scope services{[this](ContainerBuilder& builder) { builder.Instance(texts); }};
};

TEST_F(Controls, ButtonsAndSwitchesAnswerClicks)
{
    Button& button = Make<Button>("Button", {500, 500});
    int clicks = 0;
    const Connection clicked = button.Clicked.Connect([&] { ++clicks; });
    Tap({500, 500});
    button.IsInteractable = false;
    Tap({500, 500});
    EXPECT_EQ(clicks, 1);

    Toggle& toggle = Make<Toggle>("Switch", {500, 800});
    std::vector<bool> changes;
    const Connection changed = toggle.Changed.Connect([&](bool isOn) { changes.push_back(isOn); });
    EXPECT_FALSE(toggle.Mark->IsActive());
    Tap({500, 800});
    EXPECT_TRUE(toggle.Mark->IsActive());
    toggle.Set(true);
    toggle.Set(false);
    EXPECT_THAT(changes, ElementsAre(true, false));
    EXPECT_FALSE(toggle.Mark->IsActive());
}

TEST_F(Controls, ButtonsDarkenWhileTheyAreHeld)
{
    Button& button = Make<Button>("Button", {500, 500});
    const auto light = [this]
    {
        RenderQueue queue;
        stage.Draw(queue);
        return queue.Vertices()[0].Light.r;
    };
    Press({500, 500});
    const float dark = light();
    EXPECT_LT(dark, 1);
    Lift({500, 500});
    EXPECT_EQ(light(), 1);

    Press({500, 500});
    button.Owner().SetActive(false);
    Lift({500, 500});
    button.Owner().SetActive(true);
    EXPECT_EQ(light(), 1);
}

TEST_F(Controls, SlidersFollowTheFinger)
{
    Slider& slider = Make<Slider>("Slider", {500, 500});
    slider.Owner().Get<Rect>().SetWidth(400);
    std::vector<float> changes;
    const Connection changed = slider.Changed.Connect([&](float value) { changes.push_back(value); });
    Press({400, 500});
    Move({600, 900});
    Move({900, 500});
    Lift({900, 500});
    EXPECT_THAT(changes, ElementsAre(0.25f, 0.75f, 1));
    slider.Value = 0.5f;
    stage.Step(Frame);
    EXPECT_EQ(changes.size(), 3u);
    EXPECT_EQ(slider.FillArea->Width(), 194);
    EXPECT_NEAR(slider.Handle->Owner().WorldPosition().x, 500, 0.01f);

    slider.IsInteractable = false;
    Tap({400, 500});
    EXPECT_EQ(slider.Value, 0.5f);
}

TEST_F(Controls, FieldsTakeTypedTextByCharacters)
{
    InputField& field = Make<InputField>("InputField", {500, 500});
    field.MaximalLength = 6;
    std::vector<std::string> changes;
    const Connection changed =
        field.Changed.Connect([&](const std::string& text) { changes.push_back(text); });
    Type("lost");
    EXPECT_THAT(changes, IsEmpty());
    EXPECT_TRUE(field.Placeholder->IsActive());

    Tap({500, 500});
    Type("Zoë");
    PressKey(SDLK_LEFT);
    Type("é");
    PressKey(SDLK_DELETE);
    PressKey(SDLK_DELETE);
    PressKey(SDLK_HOME);
    PressKey(SDLK_BACKSPACE);
    PressKey(SDLK_END);
    PressKey(SDLK_BACKSPACE);
    EXPECT_THAT(changes, ElementsAre("Zoë", "Zoéë", "Zoé", "Zo"));
    EXPECT_FALSE(field.Placeholder->IsActive());
    EXPECT_EQ(field.Label->Content, "Zo");

    Type("ëëëëëëë");
    EXPECT_EQ(field.Content(), "Zoëëëë");
    EXPECT_EQ(field.Caret(), 6);
    field.SetContent("Zoëëëë and more");
    field.SetContent("Max");
    field.SetContent("Max");
    EXPECT_EQ(changes.size(), 6u);
    EXPECT_EQ(field.Caret(), 3);
}

TEST_F(Controls, FieldsSelectCopyAndPaste)
{
    InputField& field = Make<InputField>("InputField", {500, 500});
    field.Focus();
    const auto command = [&](int key, KeyModifier modifier = KeyModifier::Command)
    {
        stage.Input.PressKey(key, int(modifier));
        stage.Step(Frame);
    };
    Type("Mila and Bo");
    command(SDLK_HOME, KeyModifier::Shift);
    EXPECT_TRUE(field.Selection->IsActive());
    command(SDLK_x);
    EXPECT_EQ(field.Content(), "");
    EXPECT_FALSE(field.Selection->IsActive());
    command(SDLK_v);
    field.Select(0, 4);
    command(SDLK_c);
    Type("Zoë");
    EXPECT_EQ(field.Content(), "Zoë and Bo");
    PressKey(SDLK_END);
    command(SDLK_LEFT, KeyModifier::Shift);
    command(SDLK_LEFT, KeyModifier::Shift);
    command(SDLK_v);
    EXPECT_EQ(field.Content(), "Zoë and Mila");

    // With fingers: a drag over a part, and a second tap for all of it with the buttons.
    stage.Input.Clipboard.Write("one\nline");
    const float left = field.Label->Owner().WorldPosition().x - field.Label->Owner().Get<Rect>().Width() / 2;
    Press({left, 500});
    Move({left + 30, 500});
    Move({left + 900, 500});
    EXPECT_EQ(field.Selected(), "Zoë and Mila");
    Lift({left + 900, 500});
    EXPECT_TRUE(field.Menu->IsActive());
    Tap({500, 500});
    EXPECT_EQ(field.Selected(), "");
    EXPECT_FALSE(field.Menu->IsActive());
    Tap({500, 500});
    ASSERT_TRUE(field.Menu->IsActive());
    EXPECT_EQ(field.Selected(), "Zoë and Mila");
    const Vec3f paste = field.Paste->Owner().WorldPosition();
    Tap({paste.x, paste.y});
    EXPECT_EQ(field.Content(), "one line");
    EXPECT_FALSE(field.Menu->IsActive());
    Tap({500, 500});
    ASSERT_TRUE(field.Menu->IsActive());
    Type("Bo");
    EXPECT_FALSE(field.Menu->IsActive());
    Tap({500, 500});
    ASSERT_TRUE(field.Menu->IsActive());
    stage.Input.KeyboardClosed.Raise();
    EXPECT_FALSE(field.Menu->IsActive());
}

TEST_F(Controls, FieldsTakeWhatFitsOnTheirLineOfWhateverIsPasted)
{
    InputField& field = Make<InputField>("InputField", {500, 500});
    field.Focus();
    const auto paste = [&](const std::string& text)
    {
        field.SetContent("");
        stage.Input.Clipboard.Write(text);
        stage.Input.PressKey(SDLK_v, int(KeyModifier::Command));
        stage.Step(Frame);
        return field.Content();
    };
    constexpr std::size_t megabyte = 1 << 20;
    EXPECT_EQ(paste(std::string(megabyte, 'W')), std::string(std::size_t(field.MaximalLength), 'W'));
    EXPECT_EQ(paste(std::string(megabyte, '\x80') + "text"), "text");
    EXPECT_EQ(paste("a\r\nb\tc\u2028d"), "a b c d");
}

TEST_F(Controls, FieldsShowWhatAnInputMethodComposes)
{
    InputField& field = Make<InputField>("InputField", {500, 500});
    field.Focus();
    Type("ab");
    PressKey(SDLK_LEFT);
    stage.Input.Compose("に");
    PressKey(SDLK_BACKSPACE); // for the input method
    EXPECT_EQ(field.Label->Content, "aにb");
    EXPECT_EQ(field.Content(), "ab");
    EXPECT_TRUE(field.Selection->IsActive());
    stage.Input.Compose("");
    Type("日");
    EXPECT_EQ(field.Content(), "a日b");
    EXPECT_EQ(field.Caret(), 2);
    EXPECT_FALSE(field.Selection->IsActive());
}

TEST_F(Controls, FieldsKeepWhatThePlayerSeesWhenTheyAreLeft)
{
    InputField& field = Make<InputField>("InputField", {500, 500});
    for (const bool closesKeyboard : {false, true})
    {
        field.SetContent("");
        field.Focus();
        stage.Input.Type("바둑");
        stage.Input.Compose("이"); // as long as another letter may change it
        if (closesKeyboard)
        {
            stage.Step(Frame);
            stage.Input.KeyboardClosed.Raise();
        }
        else
            Tap({500, 1500});
        ASSERT_FALSE(field.HasFocus());
        EXPECT_EQ(field.Content(), "바둑이");
        field.Focus();
        PressKey(SDLK_BACKSPACE);
        EXPECT_EQ(field.Label->Content, "바둑");
    }
}

// A phone's keyboard takes a word back letter by letter and types another, all at once.
TEST_F(Controls, FieldsTakeKeysAndTextInTheirOrder)
{
    InputField& field = Make<InputField>("InputField", {500, 500});
    field.Focus();
    Type("a teh");
    stage.Input.PressKey(SDLK_BACKSPACE);
    stage.Input.PressKey(SDLK_BACKSPACE);
    Type("he");
    EXPECT_EQ(field.Content(), "a the");
    Type("❤️"); // a heart, and that it is red
    stage.Input.PressKey(SDLK_BACKSPACE);
    PressKey(SDLK_BACKSPACE);
    EXPECT_EQ(field.Content(), "a the");

    for (const auto& [typed, sign, corrected] :
         {std::tuple("कि", "ी", "की"), {"กี่", "้", "กี้"}, {"น้ำ", "า", "น้า"}})
    {
        field.SetContent("");
        Type(typed);
        stage.Input.PressKey(SDLK_BACKSPACE);
        Type(sign);
        EXPECT_EQ(field.Content(), corrected);
    }
}

TEST_F(Controls, CaretsStepOverWholeLettersAndTheWayTheyRun)
{
    InputField& field = Make<InputField>("InputField", {500, 500});
    field.Focus();
    Type("a👩‍👩‍👧e\u0301");
    PressKey(SDLK_BACKSPACE);
    PressKey(SDLK_BACKSPACE);
    EXPECT_EQ(field.Content(), "a");
    field.SetContent("محمد");
    field.SetCaret(0);
    const float right = [&]
    {
        stage.Step(Frame);
        return field.Cursor->WorldPosition().x;
    }();
    PressKey(SDLK_LEFT);
    EXPECT_EQ(field.Caret(), 1);
    EXPECT_LT(field.Cursor->WorldPosition().x, right - 5);
}

TEST_F(Controls, DropdownsOfferTheirChoices)
{
    Dropdown& dropdown = Make<Dropdown>("Dropdown", {500, 1000});
    dropdown.SetChoices({"Red", "Green", "Blue"});
    int chosen = -1;
    const Connection changed = dropdown.Changed.Connect([&](int choice) { chosen = choice; });
    const auto place = [&](std::size_t choice)
    {
        const Vec3f row = dropdown.Row->Parent()->Children()[choice + 1]->WorldPosition();
        return Vec2f{row.x, row.y};
    };
    Tap({500, 1000});
    stage.Step(Frame);
    Tap(place(2));
    EXPECT_EQ(chosen, 2);
    EXPECT_EQ(dropdown.Label->Content, "Blue");
    EXPECT_FALSE(dropdown.List->IsActive());

    Tap({500, 1000});
    stage.Step(Frame);
    EXPECT_EQ(dropdown.Row->Parent()->Children().size(), 4u);
    Press({500, 1900});
    EXPECT_FALSE(dropdown.List->IsActive());
    EXPECT_EQ(dropdown.Chosen, 2);
}

TEST_F(Controls, DropdownsOpenWhereTheirChoicesCanBeReached)
{
    Object& window = AddPlate(*canvas, "Window", {500, 160}, {600, 200});
    window.Add<ScrollView>().Content = window.AddChild("Content").Add<Rect>();
    Dropdown& dropdown = Make<Dropdown>("Dropdown", {500, 160});
    dropdown.SetChoices({"Red", "Green", "Blue"});
    dropdown.Owner().SetParent(*window.Children()[0], Keep::World);
    AddPlate(*canvas, "Cover", {500, 600}, {900, 700}).Add<Button>();
    for (int choice = 2; choice >= 0; --choice)
    {
        Tap({500, 160});
        stage.Step(Frame);
        const Vec3f row = dropdown.Row->Parent()->Children()[std::size_t(choice) + 1]->WorldPosition();
        Tap({row.x, row.y});
        EXPECT_EQ(dropdown.Chosen, choice);
    }
    Tap({500, 160});
    dropdown.Owner().Destroy();
    EXPECT_FALSE(canvas->FindPath("List"));
}

// A code of eight characters shows a gap in the middle.
TEST_F(Controls, FieldsMayBeRewrittenWhileTheyChange)
{
    InputField& field = Make<InputField>("InputField", {500, 500});
    const Connection changed = field.Changed.Connect(
        [&](std::string text)
        {
            std::erase(text, ' ');
            if (text.size() > 4)
                text.insert(4, " ");
            if (text == field.Content())
                return;
            field.SetContent(text);
            field.SetCaret(int(text.size()));
        });
    field.Focus();
    for (const char* letter : {"A", "B", " ", "C", "D", "1", "2"})
        Type(letter);
    EXPECT_EQ(field.Content(), "ABCD 12");
    EXPECT_EQ(field.Caret(), 7);
}

TEST_F(Controls, OneFieldHasTheFocus)
{
    InputField& first = Make<InputField>("InputField", {500, 500});
    InputField& second = Make<InputField>("InputField", {500, 900});
    int submissions = 0;
    const Connection submitted = second.Submitted.Connect([&] { ++submissions; });
    first.Focus();
    stage.Step(Frame);
    EXPECT_TRUE(first.Cursor->IsActive());
    const float start = first.Cursor->WorldPosition().x;
    Type("W ");
    EXPECT_GT(first.Cursor->WorldPosition().x, start + 50);

    Tap({500, 900});
    Type("b");
    EXPECT_FALSE(first.Cursor->IsActive());
    EXPECT_EQ(first.Content() + second.Content(), "W b");
    PressKey(SDLK_RETURN);
    EXPECT_EQ(submissions, 1);
    EXPECT_FALSE(second.HasFocus());

    second.SetContent("Polka");
    second.Focus();
    Type("s");
    EXPECT_EQ(second.Content(), "Polkas");
    Press({500, 1500});
    EXPECT_FALSE(second.HasFocus());
    second.Focus();
    second.Owner().SetActive(false);
    EXPECT_EQ(stage.Input.TypesInto, 0);
}

TEST_F(Controls, CostNoMemoryWhileNothingHappens)
{
    for (const char* name : {"Button", "Switch", "Slider", "Bar", "InputField", "ScrollView"})
        Make<Component>(name, {500, 500});
    Object& panel = AddPlate(*canvas, "Panel", {500, 1000}, {300, 300});
    panel.Add<LayoutGroup>().FitsHeight = true;
    Object& words = AddPlate(panel, "Words", {}, {300, 10});
    words.Add<LayoutElement>().FitsText = true;
    words.Add<Text>().Content = "Words that take more than one line";

    RenderQueue queue;
    std::size_t before = 0;
    for (int frame = 0; frame < 10; ++frame)
    {
        if (frame == 5)
            before = AllocationCount();
        stage.Step(Frame);
        queue.Clear();
        stage.Draw(queue);
        queue.Sort();
    }
    EXPECT_EQ(AllocationCount(), before);
}

// Six buttons of 140 in a view of 580, with 16 between and 20 around them.
class ScrollViews : public Controls
{
protected:
    ScrollViews()
    {
        view = &Make<ScrollView>("ScrollView", {540, 1000});
        for (int index = 0; index < 6; ++index)
        {
            Object& row = stage.Instantiate(assets.Get<Template>("ui/Button"), view->Content->Owner());
            row.Name = std::to_string(index);
            clicked.push_back(row.Get<Button>().Clicked.Connect([this, index] { clicks.push_back(index); }));
        }
        stage.Step(Frame);
    }

    static constexpr float Hidden = 6 * 140 + 5 * 16 + 2 * 20 - 580;

    float Offset() const { return view->Content->Owner().LocalPosition.y; }

    ScrollView* view;
    std::vector<Connection> clicked;
    std::vector<int> clicks;
};

TEST_F(ScrollViews, BeginAtTheTopAndStopAtTheirEnds)
{
    EXPECT_EQ(view->Position(), (Vec2f{0, 1}));
    EXPECT_NEAR(Offset(), 0, 0.001f);
    view->SetPosition({0, 0});
    EXPECT_NEAR(Offset(), Hidden, 0.001f);
    view->SetPosition({0, 0.75f});
    EXPECT_NEAR(Offset(), Hidden / 4, 0.001f);
    EXPECT_NEAR(view->Position().y, 0.75f, 0.001f);

    // A content that has become short hangs from the top.
    view->SetPosition({0, 0});
    while (view->Content->Owner().Children().size() > 2)
        view->Content->Owner().Children()[0]->Destroy();
    stage.Step(Frame);
    RenderQueue queue;
    stage.Draw(queue);
    EXPECT_NEAR(Offset(), 0, 0.001f) << "in the same picture";
    EXPECT_EQ(view->Position().y, 1);
}

TEST_F(ScrollViews, AreDraggedAndFlungByTheirButtons)
{
    int starts = 0;
    const Connection started = view->DragStarted.Connect([&] { ++starts; });
    Tap({540, 1200});
    Press({540, 900});
    for (float y = 900; y <= 1020; y += 20)
        Move({540, y});
    EXPECT_EQ(starts, 1);
    const float dragged = Offset();
    EXPECT_NEAR(dragged, 100, 21);
    Lift({540, 1020});
    EXPECT_THAT(clicks, ElementsAre(0));

    stage.Clock.TimeScale = 0; // popups scroll while the game waits
    stage.Step(Frame);
    const float flung = Offset();
    EXPECT_GT(flung, dragged + 5);
    Press({540, 900}); // a touch holds it
    stage.Step(Frame);
    EXPECT_EQ(Offset(), flung);
    EXPECT_EQ(view->Velocity, Vec2f());
    Lift({540, 900});

    view->Velocity = {0, 5000};
    for (int frame = 0; frame < 30; ++frame)
        stage.Step(Frame);
    EXPECT_EQ(view->Position().y, 0);
    EXPECT_EQ(view->Velocity, Vec2f());

    view->Velocity = {0, -5000};
    view->Owner().SetActive(false);
    view->Owner().SetActive(true);
    stage.Step(Frame);
    EXPECT_EQ(view->Position().y, 0) << "it has come to rest while the player was away";
}

// Or who looks for something in the shop buys what happens to pass.
TEST_F(ScrollViews, AreStoppedByATapThatPressesNothing)
{
    const auto drag = [this](Vec2f step)
    {
        Vec2f place{540, 1000};
        Press(place);
        for (int frame = 0; frame < 5; ++frame)
            Move(place += step);
        Lift(place);
    };
    drag({0, 20});
    Tap({540, 1000});
    EXPECT_THAT(clicks, IsEmpty());
    Tap({540, 1000});
    EXPECT_EQ(clicks.size(), 1u);
    drag({20, 0}); // which moves nothing
    Tap({540, 1000});
    EXPECT_EQ(clicks.size(), 2u);
    view->Velocity = {0, 50}; // as good as still
    Tap({540, 1000});
    EXPECT_EQ(clicks.size(), 3u);
}

TEST_F(ScrollViews, FlyAsFastOnASlowPhone)
{
    for (const auto frame : {std::chrono::milliseconds(16), std::chrono::milliseconds(50)})
    {
        view->SetPosition({0, 1});
        Vec2f finger{270, 450};
        stage.Input.Press(0, finger);
        for (int moves = 0; moves < 10; ++moves)
        {
            stage.Step(frame);
            finger.y += 0.25f * float(frame.count());
            stage.Input.Move(0, finger);
        }
        stage.Step(frame);
        stage.Input.Lift(0, finger);
        stage.Step(frame);
        EXPECT_NEAR(view->Velocity.y, 450, 30) << frame.count();
    }
}

TEST_F(ScrollViews, AreNoFasterWithTwoFingers)
{
    stage.Input.Press(0, Vec2f{540, 900} * 0.5f);
    Press({400, 900}, 1);
    for (float y = 900; y <= 1020; y += 20)
    {
        stage.Input.Move(0, Vec2f{540, y} * 0.5f);
        Move({400, y}, 1);
    }
    EXPECT_NEAR(Offset(), 100, 21);

    // The other one goes on.
    Lift({540, 1020}, 0);
    const float dragged = Offset();
    Move({400, 1060}, 1);
    EXPECT_NEAR(Offset(), dragged + 40, 1);
}

} // namespace Engine
