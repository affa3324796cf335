/*
 * Checks on a headless stage how objects and their components live: the order of their hooks,
 * copying, destruction, services, searching and reparenting. Many cases hang a Witness on an
 * object; its hooks append the object's name and a word to the fixture's diary, which the test
 * then compares. The diary reaches a Witness through the Scope that the fixture gives to the
 * stage's root before a test adds anything. Hooks such as start, update and late need a frame,
 * which tests run with Frame or Step, while create and activate come at once.
 */
#include "engine/stage/ComponentType.h"
#include "engine/stage/ExpectNear.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Engine
{

namespace
{

using namespace std::chrono_literals;
using testing::ElementsAre;

using Diary = std::vector<std::string>;

// Writes down every call.
class Witness : public Component
{
public:
    Ref<Object> Friend;
    std::vector<Ref<Witness>> Others;
    std::string Word = "unset";

    // Served from the scope. It keeps the address, so the diary must outlive the component, and it
    // must run before the first hook, since Note follows the pointer unchecked.
    void Construct(Diary& diary) { _diary = &diary; }

    void OnCreate() override { Note("create"); }
    void OnActivate() override { Note("activate"); }
    void OnDeactivate() override { Note("deactivate"); }
    void OnStart() override { Note("start"); }
    void OnUpdate() override { Note("update"); }
    void OnLateUpdate() override { Note("late"); }
    void OnDestroy() override { Note("destroy"); }

    void Note(const std::string& what) { _diary->push_back(Owner().Name + " " + what); }

private:
    Diary* _diary = nullptr;
};
// These fields are looked at again in a copy. The diary pointer is not among them; a copy gets its
// own through Construct, even if its source never had one.
BOOST_DESCRIBE_STRUCT(Witness, (), (Friend, Others, Word))

// Wants to know everybody, and one of them by name.
class Host : public Component
{
public:
    // The list takes whatever Witnesses are registered, while the reference demands one. A scope
    // without a Witness therefore cannot serve a Host.
    void Inject(std::vector<Witness*> guests, Witness& guest)
    {
        Guests = std::move(guests);
        Guest = &guest;
    }
    // Writes through the guest's diary, so the guest must have been served before the Host is
    // created, although the guest's own OnCreate comes later.
    void OnCreate() override { Guest->Note("is served"); }

    std::vector<Witness*> Guests;
    Witness* Guest = nullptr;
};
BOOST_DESCRIBE_STRUCT(Host, (), ())

// Completes its object.
class Builder : public Component
{
public:
    // Adds to the very object whose components are being created, so whoever walks through them
    // must cope with a list that grows.
    void OnCreate() override { Owner().Add<Witness>(); }
};
BOOST_DESCRIBE_STRUCT(Builder, (), ())

struct IFlier
{
    virtual ~IFlier() = default;
};
class Animal : public Component
{
};
BOOST_DESCRIBE_STRUCT(Animal, (), ())
class Bird : public Animal, public IFlier
{
};
BOOST_DESCRIBE_STRUCT(Bird, (), ())

class ObjectTest : public testing::Test
{
protected:
    ObjectTest() { stage.Root().SetServices(services); }

    void Frame() { stage.Step(10ms); }

    // The order of these three matters: the scope refers to the diary and the stage to the scope,
    // and as members die in reverse, the stage goes first.
    Diary diary;
    Scope services{[this](ContainerBuilder& builder) { builder.Instance(diary); }};
    Stage stage;
};

} // namespace

TEST_F(ObjectTest, InactiveObjectsAreCreatedButNothingElseUntilTheyAreActivated)
{
    Object source;
    source.Name = "Popup";
    source.Add<Witness>();
    source.SetActive(false);
    Object& popup = stage.Instantiate(source, stage.Root());
    Frame();
    EXPECT_THAT(diary, ElementsAre("Popup create"));

    diary.clear();
    popup.SetActive(true);
    EXPECT_THAT(diary, ElementsAre("Popup activate"));
    Frame();
    Frame();
    // Two frames: activation is not repeated, start comes once before the first update, and update
    // and late come in each frame.
    EXPECT_THAT(diary, ElementsAre("Popup activate", "Popup start", "Popup update", "Popup late",
                                   "Popup update", "Popup late"));

    // Disabling already deactivates, so neither the frame nor SetActive(false) adds a word, and
    // Destroy adds just its own.
    diary.clear();
    popup.Get<Witness>().SetEnabled(false);
    Frame();
    popup.SetActive(false);
    popup.Destroy();
    EXPECT_THAT(diary, ElementsAre("Popup deactivate", "Popup destroy"));
}

TEST_F(ObjectTest, ComponentsMayAddOthersWhileTheyAreCreated)
{
    Object source;
    source.Name = "Panel";
    source.Add<Builder>();
    source.AddChild("Child").Add<Witness>();
    stage.Instantiate(source, stage.Root());
    // A parent is created and activated before its child is created. The Witness that the Builder
    // added is in time for both calls.
    EXPECT_THAT(diary, ElementsAre("Panel create", "Panel activate", "Child create", "Child activate"));
    diary.clear();
    Frame();
    EXPECT_THAT(diary, testing::UnorderedElementsAre("Panel start", "Panel update", "Panel late",
                                                     "Child start", "Child update", "Child late"));
}

TEST_F(ObjectTest, CopiesLeadTheirReferencesToTheirOwnTree)
{
    Object& outside = stage.Root().AddChild("Outside");
    Object& source = stage.Root().AddChild("Source");
    auto& first = source.Add<Witness>();
    auto& second = source.AddChild("Child").Add<Witness>();
    // One reference leads out of the copied tree and must stay as it is. Those in Others lead into
    // it, one of them to its own component, and must be turned to the copies in the same order.
    first.Friend = outside;
    first.Others = {second, first};
    second.Word = "changed";

    Object& copy = stage.Instantiate(source, stage.Root());
    auto& copied = copy.Get<Witness>();
    Object& child = *copy.FindPath("Child");
    EXPECT_EQ(copied.Friend, &outside);
    EXPECT_THAT(copied.Others, ElementsAre(Ref(child.Get<Witness>()), Ref(copied)));
    EXPECT_EQ(child.Get<Witness>().Word, "changed");
    EXPECT_NE(copy.Id(), source.Id());
}

TEST_F(ObjectTest, ADestroyedObjectIsGoneAtOnceForEverybodyButItself)
{
    struct SelfDestroying
    {
        static Task<> RunAsync(Witness& witness, bool& reachedItsNextWait)
        {
            co_await witness.Clock().NextFrame();
            // The flow destroys the object it runs on. The witness can still be used up to the
            // next wait, which never returns, so the last note is missing from the diary.
            witness.Owner().Destroy();
            witness.Note("still here");
            reachedItsNextWait = true;
            co_await witness.Clock().NextFrame();
            witness.Note("must not happen");
        }
    };
    Object& parent = stage.Root().AddChild("Parent");
    Object& child = parent.AddChild("Child");
    auto& witness = child.Add<Witness>();
    const Ref<Witness> ref = witness;
    bool reachedItsNextWait = false;
    witness.Start(SelfDestroying::RunAsync(witness, reachedItsNextWait));

    Frame();
    EXPECT_TRUE(reachedItsNextWait);
    EXPECT_FALSE(ref);
    // A Ref notices that its target is gone: it tests as false, and reaching through it throws
    // instead of touching the dead component.
    EXPECT_THROW(ref->Note(""), InvalidOperationError);
    EXPECT_TRUE(parent.Children().empty());
    Frame();
    EXPECT_EQ(diary.back(), "Child still here");

    // A delay of 50 ms: the 10 ms of Frame leave the parent alive, and 50 ms more take it past the
    // end. After that only the Ref may be asked, as the plain reference may lead nowhere.
    parent.Destroy(0.05f);
    Frame();
    EXPECT_FALSE(parent.IsDestroyed());
    const Ref<Object> later = parent;
    stage.Step(50ms);
    EXPECT_FALSE(later);
}

namespace
{

// Tells those who wait for it that it stands still, as clips do.
struct Walker : Component
{
    Completion<> Stopped;
    // Destroying an object deactivates it first, so this completes while flows of the same object
    // may still be waiting.
    void OnDeactivate() override { Stopped.Complete(); }
};
BOOST_DESCRIBE_STRUCT(Walker, (), ())

} // namespace

TEST_F(ObjectTest, FlowsDontGoOnBecauseTheirObjectIsDestroyed)
{
    bool hasGoneOn = false;
    auto& walker = stage.Root().AddChild("Walker").Add<Walker>();
    // Captures nothing and takes references as parameters, because a coroutine keeps its
    // parameters but not the captures of its lambda.
    const auto follow = [](Walker& walker, bool& hasGoneOn) -> Task<>
    {
        co_await walker.Stopped;
        hasGoneOn = true;
    };
    walker.Start(follow(walker, hasGoneOn));
    walker.Owner().Destroy();
    EXPECT_FALSE(hasGoneOn);
}

namespace
{

// Needs no services.
struct Clockwork : Component
{
    void OnUpdate() override {}
};
BOOST_DESCRIBE_STRUCT(Clockwork, (), ())

} // namespace

TEST_F(ObjectTest, WhatComesBelowADestroyedObjectGoesWithIt)
{
    Object& popup = stage.Root().AddChild("Popup");
    popup.AddChild("Text");
    popup.Destroy();
    // The popup is still reachable here because no frame has run since Destroy. A child added now
    // counts as destroyed from the start.
    Object& late = popup.AddChild("Late");
    late.Add<Clockwork>();
    EXPECT_TRUE(late.IsDestroyed());
    popup.DestroyChildren(); // has nothing to do, and comes to an end
    // Nothing is expected afterwards; the frames just have to get through with the late child and
    // its component below a destroyed parent.
    Frame();
    Frame();
}

TEST_F(ObjectTest, AnErrorEndsOnlyTheCallThatRaisedIt)
{
    Object& object = stage.Root().AddChild("Broken");
    object.Add<Witness>();
    testing::internal::CaptureStderr();
    // The tween lasts one frame of 10 ms, so its callback throws in the midst of a step. The error
    // goes to stderr, and the later hooks of the object still run.
    MoveXTo(object, 1, 0.01f).OnComplete([] { throw std::runtime_error("torn picture"); });
    Frame();
    Frame();
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("torn picture"));
    EXPECT_EQ(diary.back(), "Broken late");
}

TEST_F(ObjectTest, AScenesScopeServesTheComponentsThatItFindsInTheScene)
{
    Object source;
    source.Name = "Scene";
    source.Add<Host>();
    source.AddChild("Guest").Add<Witness>();

    // Build makes the tree without serving or waking it. That leaves time to find the guest, put
    // it into a scope and set that scope, all of which must happen before Wake.
    Object& scene = stage.Build(source, stage.Root());
    EXPECT_TRUE(diary.empty());
    auto& guest = *scene.FindInTree<Witness>();
    // The guest comes from this scope and the diary from its parent, the fixture's services.
    Scope scope([&](ContainerBuilder& builder) { builder.Instance(guest); }, &services);
    scene.SetServices(scope);
    stage.Wake(scene);
    EXPECT_THAT(diary, ElementsAre("Guest is served", "Guest create", "Guest activate"));
    EXPECT_THAT(scene.Get<Host>().Guests, ElementsAre(&guest));

    // The root's services know no Witness, so the Host cannot be served. The one child left is the
    // scene from above.
    EXPECT_THROW(stage.Instantiate(source, stage.Root()), InvalidOperationError);
    EXPECT_EQ(stage.Root().Children().size(), 1u) << "What cannot be served must not stay half made.";
    // The scope is local and ends before the stage does, so the scene that was served from it goes
    // first.
    scene.Destroy();
}

TEST_F(ObjectTest, AComponentIsFoundByEachOfItsClasses)
{
    Object& cage = stage.Root().AddChild("Cage");
    Animal& cat = cage.AddChild("Cat").Add<Animal>();
    Bird& bird = cage.AddChild("Bird").Add<Bird>();
    for (int search = 0; search < 2; ++search) // the second one knows what the first has learned
    {
        EXPECT_EQ(cage.FindInTree<Animal>(), &cat);
        EXPECT_EQ(cage.FindInTree<Bird>(), &bird);
        // IFlier is a second base and no Component, so the search has to convert the pointer
        // properly; comparing it with &bird does the same conversion.
        EXPECT_EQ(cage.FindInTree<IFlier>(), &bird);
        EXPECT_EQ(cage.FindInTree<Witness>(), nullptr);
        EXPECT_THAT(cage.AllInTree<Animal>(), ElementsAre(&cat, &bird));
    }
}

TEST_F(ObjectTest, AMissingTemplateIsAnError)
{
    EXPECT_THROW(stage.Instantiate(Asset<Template>(), stage.Root()), InvalidOperationError);
    // GetInTree throws where FindInTree would return null.
    EXPECT_THROW(stage.Root().GetInTree<Witness>(), InvalidOperationError);
}

TEST_F(ObjectTest, ReparentingKeepsEitherThePlaceOrTheValues)
{
    Object& board = stage.Root().AddChild("Board");
    board.LocalPosition = {3, 1, 0};
    board.LocalRotation = {0, 180, 0};
    board.LocalScale = {0.5f, 0.5f, 0.5f};
    Object& item = stage.Root().AddChild("Item");
    item.LocalPosition = {1, 2, -1};
    item.LocalRotation = {0, 0, 30};
    item.LocalScale = {-2, 1, 1};
    const Affine before = item.World();
    const Vec3f corner = before.Point({1, 1, 0});

    item.SetParent(board, Keep::World);
    ExpectNear(item.World().Point({1, 1, 0}), corner);
    ExpectNear(item.World().Point({0, 0, 1}), before.Point({0, 0, 1}));
    // The board halves everything, so a width of 2 needs a local scale of 4. The sign is left
    // open, since a mirrored transform can be split into scale and rotation in several ways.
    EXPECT_NEAR(std::abs(item.LocalScale.x), 4, 1e-4);

    item.SetParent(stage.Root(), Keep::World);
    ExpectNear(item.LocalPosition, {1, 2, -1});
    ExpectNear(item.LocalScale, {-2, 1, 1});
    ExpectNear(item.LocalRotation, {0, 0, 30});

    item.SetParent(board, Keep::Local);
    ExpectNear(item.LocalPosition, {1, 2, -1});
    // The board halves (1, 2, -1) to (0.5, 1, -0.5), the half turn about y makes that (-0.5, 1,
    // 0.5), and adding (3, 1, 0) gives (2.5, 2, 0.5).
    ExpectNear(item.WorldPosition(), {2.5f, 2, 0.5f});
}

TEST_F(ObjectTest, RectanglesAreReadableInTheFrameInWhichTheyAreMade)
{
    Object& canvas = stage.Root().AddChild("Canvas");
    auto& area = canvas.Add<Rect>();
    area.AnchorMin = area.AnchorMax = area.Pivot = {0, 0};
    area.SetSize({1000, 2000});

    Object& panel = canvas.AddChild("Panel");
    auto& rect = panel.Add<Rect>();
    rect.Stretch();
    EXPECT_EQ(rect.Size(), (Vec2f{1000, 2000}));
    // The offsets move the edges in from the canvas: x runs from 0 to 900 and y from 500 to 2000.
    // That is 900 by 1500 with its middle at (450, 1250), and no frame is needed to read it.
    rect.SetOffsetMin({0, 500});
    rect.SetOffsetMax({-100, 0});
    EXPECT_EQ(rect.Size(), (Vec2f{900, 1500}));
    EXPECT_EQ(rect.OffsetMin(), (Vec2f{0, 500}));
    EXPECT_EQ(rect.OffsetMax(), (Vec2f{-100, 0}));
    ExpectNear(panel.WorldPosition(), {450, 1250, 0});

    Object& icon = panel.AddChild("Icon");
    auto& corner = icon.Add<Rect>();
    corner.AnchorMin = corner.AnchorMax = {1, 1};
    icon.LocalPosition = {-50, -50, 0};
    // Measured from the panel's upper right corner: (900, 2000) less 50 each way. A point 40 to
    // the right of this is inside, one 60 to the left is not.
    ExpectNear(icon.WorldPosition(), {850, 1950, 0});
    EXPECT_TRUE(corner.Contains({890, 1910}));
    EXPECT_FALSE(corner.Contains({790, 1910}));

    icon.SetParent(canvas, Keep::World);
    ExpectNear(icon.WorldPosition(), {850, 1950, 0});
    // The anchor is now the canvas's corner at (1000, 2000), so the local position changes to keep
    // the same place: 850 - 1000 = -150 and 1950 - 2000 = -50.
    ExpectNear(icon.LocalPosition, {-150, -50, 0});
}

} // namespace Engine
