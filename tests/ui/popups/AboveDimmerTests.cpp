/*
 * Checks that a dimmer lifts children out of a row, marks the gaps with placeholders and puts the
 * children back when it goes. The fixture builds a row of A, B, C and D and a dimmer on one
 * canvas. The tests lift children, let time pass with Wait and read the row back as a string.
 * Showing and hiding return tasks, which a test either keeps, to ask whether they are done, or
 * hands to Start.
 */
#include "ui/KitTest.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/popups/Registration.h"

#include <string>

namespace Vorsk::Shared
{

class AboveDimmerTest : public KitTest
{
protected:
    AboveDimmerTest()
    {
        // The component types have to be known before Make builds a template that uses them.
        AddSharedPopups(Components);
        Engine::Object& canvas = AddCanvas();
        Row = &canvas.AddChild("Row");
        Row->Add<Engine::Rect>();
        for (const char* name : {"A", "B", "C", "D"})
            Row->AddChild(name).Add<Engine::Rect>();
        Dimmer = &Make("kit/AboveDimmer", canvas).Get<AboveDimmer>();
    }

    // Looks below the row alone, so the name must belong to a child that sits there at that
    // moment, not to one that is lifted.
    Engine::Object& Child(const char* name) const { return *Row->FindPath(name); }

    // Writes a dot for each placeholder: with B and D lifted the row reads "A.C.", and "ABCD" once
    // both are back.
    std::string Names() const
    {
        std::string names;
        for (const auto& child : Row->Children())
            names += child->Name == "Placeholder" ? "." : child->Name;
        return names;
    }

    Engine::Object* Row;
    AboveDimmer* Dimmer;
};

TEST_F(AboveDimmerTest, PutsEverythingBackWhereItWas)
{
    Engine::Object& b = Child("B");
    // A place out of line shows that the local position is restored too, not just the order in the
    // row.
    b.LocalPosition = {70, 30, 0};
    const Engine::Vec3f place = b.WorldPosition();
    const Engine::Task<> shown = Dimmer->EnableDimmer(false);
    Dimmer->AttachAsChild(b);
    Dimmer->AttachAsChild(Child("D"));
    EXPECT_EQ(b.Parent(), &Dimmer->Owner());
    EXPECT_EQ(b.WorldPosition(), place);
    // Fading in ends between 0.32 and 0.37 seconds after the call.
    Wait(0.32f);
    EXPECT_FALSE(shown.IsDone());
    Wait(0.05f);
    EXPECT_TRUE(shown.IsDone());
    EXPECT_EQ(Dimmer->dimmer->Alpha, 1);
    EXPECT_TRUE(Dimmer->EnableDimmer(false).IsDone()) << "it is there already";

    const Engine::Task<> hidden = Dimmer->DisableDimmer(true);
    EXPECT_FALSE(Dimmer->Owner().IsActive());
    // The dimmer is switched off at once, but what it lifted goes back between 0.3 and 0.4 seconds
    // later. Until then the placeholders hold the gaps.
    Wait(0.3f);
    EXPECT_EQ(Names(), "A.C.");
    Wait(0.1f);
    EXPECT_TRUE(hidden.IsDone());
    EXPECT_EQ(Names(), "ABCD");
    EXPECT_EQ(b.LocalPosition, (Engine::Vec3f{70, 30, 0}));
}

TEST_F(AboveDimmerTest, WhatIsLiftedKeepsToItsPlaceOnAnotherScreen)
{
    Row->Get<Engine::Rect>().AnchorMin = Row->Get<Engine::Rect>().AnchorMax = {0.5f, 0}; // as a lower bar
    Engine::Object& b = Child("B");
    const Engine::Vec3f place = b.WorldPosition();
    Dimmer->Start(Dimmer->EnableDimmer(true));
    Dimmer->AttachAsChild(b);
    Stage.Screen.Size = Stage.Screen.SafeMax = {1080, 2520};
    Stage.Screen.Resized.Raise();
    Wait(0.1f);
    EXPECT_EQ(b.WorldPosition(), place);
    Dimmer->ForceDetachAll();
    EXPECT_EQ(b.WorldPosition(), place);
}

TEST_F(AboveDimmerTest, ShownAgainAtOnceKeepsItsNewTargets)
{
    // The dimmer is shown again 0.1 seconds after it was hidden, while B still waits to go back. B
    // must return and C must stay lifted, whether C was attached before or after the second
    // EnableDimmer.
    for (const bool areLiftedFirst : {false, true})
    {
        Dimmer->Start(Dimmer->EnableDimmer(false));
        Dimmer->AttachAsChild(Child("B"));
        Wait(0.5f);
        Dimmer->Start(Dimmer->DisableDimmer(true));
        Wait(0.1f);
        if (areLiftedFirst)
            Dimmer->AttachAsChild(Child("C"));
        Dimmer->Start(Dimmer->EnableDimmer(false));
        if (!areLiftedFirst)
            Dimmer->AttachAsChild(Child("C"));
        Wait(1);
        EXPECT_EQ(Names(), "AB.D");
        EXPECT_EQ(Dimmer->dimmer->Alpha, 1);
        // Puts C back, so that the second round starts from a full row.
        Dimmer->Start(Dimmer->DisableDimmer(true));
        Wait(1);
    }
}

TEST_F(AboveDimmerTest, DarkensALevelEachTime)
{
    for (int time = 0; time < 2; ++time)
    {
        Dimmer->Start(Dimmer->EnableDimmer(true));
        EXPECT_EQ(Dimmer->dimmer->Alpha, 1);
        Dimmer->Start(Dimmer->DisableDimmer(false));
        Wait(0.5f);
    }
}

TEST_F(AboveDimmerTest, CopiesStandForWhatIsLifted)
{
    Engine::Object& b = Child("B");
    Engine::Object& copy = Dimmer->DuplicateAttachAsChild(b);
    EXPECT_EQ(Names(), "ABCD");
    EXPECT_EQ(copy.SiblingIndex(), 1);
    EXPECT_EQ(copy.WorldPosition(), b.WorldPosition());
    Dimmer->Detach(copy);
    Dimmer->Detach(b);
    EXPECT_EQ(Names(), "ABCD");
    // The copy may bear the same name, so the string can't tell the two apart. The address shows
    // that the original is in the row.
    EXPECT_EQ(&Child("B"), &b);
}

} // namespace Vorsk::Shared
