/*
 * Plays small pet boards drawn as text and checks what their views show: where pieces stand, how
 * they are sorted, which clip plays and when a view goes. A test opens a level, lets it rest, then
 * plays a turn, strikes a piece or raises a signal of the rules by hand, and steps frame by frame
 * to the moment that matters. Views are looked up by cell or by type. Where seconds are counted,
 * 60 frames make one. A second fixture records the sound and listens for clips.
 */
#include "engine/base/Log.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Skeleton.h"
#include "engine/stage/sound/SoundOutput.h"
#include "game/PetBoardTest.h"
#include "game/petviews/DamagePop.h"
#include "game/petviews/ParkActorAnimator.h"
#include "game/petviews/PetClawViews.h"
#include "game/petviews/PetSigns.h"
#include "game/petviews/PetViewHealthBar.h"
#include "game/petviews/PetViewUserInterface.h"
#include "game/petviews/PlayerPetItemView.h"
#include "game/views/GridItemView.h"
#include "game/views/VorskParticle.h"
#include "switcher/petboard/BasicShieldPetItem.h"
#include "switcher/petboard/ClawPetPetItem.h"
#include "switcher/petboard/MoleHolePetItem.h"
#include "switcher/petboard/MolePetItem.h"
#include "switcher/petboard/PlayerPetItem.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace Vorsk::Game::Testing
{

using Switcher::PetItemType;

// Lets a test find a view by what it is, for pieces whose cell changes from turn to turn.
class PetViews : public PetBoards
{
protected:
    using PetBoards::PetBoards;

    // Gives the first view of that type in the tree, so a board with several of a kind needs
    // ViewAt. It throws when there is none, so callers use the result without a check.
    PetItemView& ViewOf(PetItemType type)
    {
        for (PetItemView* view : Pets().ItemsTransform->AllInTree<PetItemView>())
            if (view->Item().Type == type)
                return *view;
        throw std::runtime_error("There is no such view.");
    }
    // Asked anew on each call, so it stays right after a test has opened another level.
    PlayerPetItemView& Pet() { return *Pets().GetPlayerPetView(); }
};

TEST_F(PetViews, ComeDownWhenWhatTheyStandOnIsGone)
{
    // The third of four lines is row 1, counted from below. There xxx stacks three crates in
    // column 3, as slots 0 to 2.
    Open(PetLevel(". . . . . . . . .\n. . . . . . . . .\n. . . xxx . . . . .\n. . . . . . . . ."));
    Rest();
    PetItemView& lowest = ViewAt(3, 1, 0);
    PetItemView& middle = ViewAt(3, 1, 1);
    PetItemView& top = ViewAt(3, 1, 2);
    // The order grows by 5 with each slot, so a crate is drawn in front of the one that carries
    // it.
    EXPECT_EQ(lowest.SortOrder(), 40);
    EXPECT_EQ(middle.SortOrder(), 45);
    EXPECT_EQ(top.SortOrder(), 50);
    // Kept by value, as the lowest crate is struck away before the place is compared.
    const Engine::Vec3f ground = lowest.Owner().WorldPosition();

    Strike(middle.Item(), 100);
    Step(60);
    // The top crate has moved from slot 2 to slot 1, so its order falls from 50 to 45. It casts no
    // shadow while another crate carries it.
    EXPECT_EQ(top.ParentItem(), &lowest);
    EXPECT_EQ(top.SortOrder(), 45);
    EXPECT_FALSE(top.Shadow->IsActiveSelf());

    Strike(lowest.Item(), 100);
    // After 3 frames the crate must still be in the air, and 15 more bring it down. One that
    // jumped to the ground would fail here.
    Step(3);
    EXPECT_GT(top.Owner().WorldPosition().y, ground.y);
    Step(15);
    EXPECT_EQ(top.ParentItem(), nullptr);
    EXPECT_EQ(top.SortOrder(), 40);
    EXPECT_NEAR(top.Owner().WorldPosition().y, ground.y, 1e-4f);
    EXPECT_TRUE(top.Shadow->IsActiveSelf());
}

TEST_F(PetViews, BounceHigherTheHigherTheyStand)
{
    Open(PetLevel(". . . . . . . . .\n. . . . . . . . .\n. . . xxxx . . . . .\n. . . . . . . . ."));
    Rest();
    const auto heightOf = [this](int slot)
    {
        const PetItemView& view = ViewAt(3, 1, slot);
        // This height is relative to the parent, so the motion of what the crate stands on isn't
        // counted in.
        return view.ViewTransform->LocalPosition.y;
    };
    const float rest = heightOf(0);
    ViewAt(3, 1, 0).PropagateBounce(0.1f, 0.25f, true);
    // The highest rise of each slot over rest. From slot 1 on, each crate further up adds half of
    // the given 0.1, which makes 0.1, 0.15 and 0.2.
    std::array<float, 4> highest{};
    // 16 frames are 0.267 s, just longer than the 0.25 s of the bounce, so the top crate has to be
    // back at rest after them.
    for (int frame = 0; frame < 16; ++frame)
    {
        Step();
        for (int slot = 0; slot < 4; ++slot)
            highest[std::size_t(slot)] = std::max(highest[std::size_t(slot)], heightOf(slot) - rest);
    }
    EXPECT_EQ(highest[0], 0) << "It passes the bounce on.";
    EXPECT_NEAR(highest[1], 0.1f, 0.01f);
    EXPECT_NEAR(highest[2], 0.15f, 0.01f);
    EXPECT_NEAR(highest[3], 0.2f, 0.01f);
    EXPECT_NEAR(heightOf(3), rest, 0.001f) << "It takes no longer there.";
}

TEST_F(PetViews, RollOntoThePetAndHideItBehindThem)
{
    Open(PetLevel(". . . . . . . . .\nb . . . . . . . .\n. x . . . . . . .\n. . . . . . . . ."));
    Rest();
    PetItemView& barrel = ViewOf(PetItemType::SmokeBarrel);
    const int order = barrel.SortOrder();
    PlayTurn();
    Rest();
    // The barrel comes forward by 30. The pet ends one step of 5 behind it, at 25, once its own
    // offset is added.
    EXPECT_EQ(barrel.SortOrder(), order + 30);
    EXPECT_EQ(Pet().ParentItem(), &barrel);
    EXPECT_EQ(Pet().SortOrder() + Pet().SortOrderOffset, order + 25);
}

TEST_F(PetViews, BurstInFrontOfTheBoardOntoWhichTheyFall)
{
    Open(PetLevel("@ x . . . . . . .\n. . . . b . . . ."));
    Rest();
    PlayTurn();
    const auto findDebris = [this]() -> const VorskParticle*
    {
        for (const VorskParticle* effect : flow.Stage.Root().AllInTree<VorskParticle>(Engine::Inactive::Skip))
            if (effect->ViewType == ParticleView::PetBarrelDebrisDestroy)
                return effect;
        return nullptr;
    };
    // Waits 5 s at most. No step follows the frame in which the debris turns up, so the calls
    // below still find it.
    for (int frame = 0; frame < 300 && !findDebris(); ++frame)
        Step();
    ASSERT_TRUE(findDebris());
    for (const Engine::Drawable* part : findDebris()->Owner().AllInTree<Engine::Drawable>())
        EXPECT_EQ(part->SortingLayer, ParticlesLayer);
}

// Whatever cuts their motion short.
TEST_F(PetViews, StandStraightAtRest)
{
    Open(PetLevel(". . . . . . . . .\n. . . . b . w . .\n@ . k . . . . . .\n. . . . . . . . ."));
    Rest();
    PetItemView& barrel = ViewOf(PetItemType::SmokeBarrel);
    PetItemView& snowball = ViewOf(PetItemType::Snowball);
    PetItemView& lock = ViewOf(PetItemType::LockObstacle);
    auto& player = dynamic_cast<Switcher::PlayerPetItem&>(Pet().Item());

    // Four motions are started here, and 5 frames later each is cut short: barrel and snowball by
    // a strike, the lock by falling asleep, the pet by another state.
    dynamic_cast<Switcher::RollingPetItem&>(barrel.Item()).OnTrap.Raise(barrel.Item().GetCoordinate());
    dynamic_cast<Switcher::RollingPetItem&>(snowball.Item()).OnSpawn.Raise(0);
    Strike(lock.Item(), 1);
    player.SetVisualState.Raise(Switcher::PetVisualStates::MovingSlow, 3);
    Step(5);
    Strike(barrel.Item(), 1);
    Strike(snowball.Item(), 1);
    lock.SetAwake(false);
    player.SetVisualState.Raise(Switcher::PetVisualStates::Smoked, 0);
    Step(120);
    // These are compared exactly, since a motion that was cut short has to put back the resting
    // value itself and not something close to it.
    EXPECT_EQ(barrel.ViewTransform->LocalRotation.z, 0);
    EXPECT_EQ(snowball.ViewTransform->LocalScale.x, 1);
    EXPECT_EQ(lock.Owner().FindPath("Visual/Padlock")->LocalRotation.z, 0);
    EXPECT_FALSE(lock.Owner().FindPath("Wish")->IsActiveSelf());
    EXPECT_EQ(Pet().Stand->LocalPosition.x, 0);
}

TEST_F(PetViews, ComeBackOutOfAPuff)
{
    Open(PetLevel(". . . . . . . . .\n. . . . . . . . ."));
    // The view is hidden by hand so that only the end of the puff is played. FleeStop may not show
    // it within the call to Start, but has to within 15 frames.
    Pet().ViewTransform->SetActive(false);
    Pet().Start(Pet().FleeStop());
    EXPECT_FALSE(Pet().ViewTransform->IsActive());
    Step(15);
    EXPECT_TRUE(Pet().ViewTransform->IsActive());
}

TEST_F(PetViews, PlayWhatAnActorDoesOneAfterTheOther)
{
    Open(PetLevel(". x . p . . . . .\n. . . . . . . . ."));
    Rest();
    PetItemView& actor = ViewOf(PetItemType::ParkActor);
    auto& animator = *actor.Owner().FindInTree<ParkActorAnimator>();
    const auto queue = [&]
    {
        for (const ParkActorStates state :
             {ParkActorStates::Move, ParkActorStates::Turn, ParkActorStates::Throw})
            animator.QueueAnimation(state, true);
    };

    // The first clip has to start inside this call, because the loop below ends as soon as the
    // current clip is one that loops.
    queue();
    float seconds = 0;
    std::vector<std::string> played;
    int frames = 0;
    for (; !actor.Figure->Current()->Loops; ++frames) // until it idles
    {
        ASSERT_LT(frames, 600);
        // A clip is noted when its name comes up, so its length is added once, however many frames
        // it runs.
        if (played.empty() || played.back() != actor.Figure->Current()->Name)
        {
            played.push_back(actor.Figure->Current()->Name);
            seconds += actor.Figure->Current()->Duration;
        }
        Step();
    }
    EXPECT_EQ(played.size(), 3u);
    // The frames must match the three lengths together within 0.06 s, which is less than 4 frames,
    // so a longer gap or overlap between clips fails.
    EXPECT_NEAR(static_cast<float>(frames) / 60, seconds, 0.06f);

    queue();
    Step(5);
    // Turns false when the view is destroyed, which a plain reference couldn't tell.
    const Engine::Ref<PetItemView> view = actor;
    Strike(actor.Item(), 100);
    Step();
    const auto end = actor.Figure->Current();
    // Leaving out the first letter lets both a capital and a small one pass. One frame after the
    // strike, this clip must have taken the place of the queued ones.
    EXPECT_TRUE(end->Name.find("isappear") != std::string::npos) << end->Name;
    // For a clip of 1 s, the view has to be there after 57 more frames and gone after 63.
    Step(static_cast<int>(end->Duration * 60) - 3);
    EXPECT_TRUE(view);
    Step(6);
    EXPECT_FALSE(view);
}

TEST_F(PetViews, CarryThePetForAsLongAsTheRulesHoldIt)
{
    Open(PetLevel(". . . . x C^ . . .\n. . . . . . . . ."));
    Rest();
    const auto& pet = static_cast<const Switcher::PlayerPetItem&>(Pet().Item());
    ASSERT_EQ(pet.GetCoordinate().X, 3);
    // While the claw carries the pet, its view hangs from another parent. That change is how the
    // test tells grip and release.
    const Engine::Object* home = Pet().Owner().Parent();
    PlayTurn();
    Rest();
    PlayTurn();
    const auto isCarried = [&] { return Pet().Owner().Parent() != home; };
    // Returns the frames until the pet is carried or free, as asked, or 600 if that doesn't
    // happen.
    const auto wait = [&](bool carried)
    {
        int frames = 0;
        for (; isCarried() != carried && frames < 600; ++frames)
            Step();
        return frames;
    };
    // The parts below add up to 1.5 s, or 90 frames, give or take about 5. Without a grip this
    // wait would run out and the next one return 0, which fails the check.
    wait(true);
    // From the grip to the ground, without reaching down before and letting go after it.
    EXPECT_NEAR(static_cast<float>(wait(false)) / 60, 0.1333f + 0.2667f + 0.5f + 0.3333f + 0.2667f, 0.08f);
    Step(9);
    EXPECT_EQ(pet.GetCoordinate().X, 0);
    EXPECT_NEAR(Pet().Owner().LocalPosition.x, Board().Layout().GetPetGridLocalPosition({0, 1}).x, 0.01f);
}

TEST_F(PetViews, LeaveAPetAloneThatHasSlippedAwayFromTheClaw)
{
    Open(PetLevel(". . . . x C^ . . .\n. . . . . . . . ."));
    Rest();
    const Engine::Object* home = Pet().Owner().Parent();
    // On the same board as above, the pet stands in column 3 and the claw in column 5. The signal
    // alone must not make the view take the pet along.
    dynamic_cast<Switcher::ClawPetPetItem&>(ViewOf(PetItemType::ClawPet).Item()).OnGrip.Raise(Pet().Item());
    Step(60);
    EXPECT_EQ(Pet().Owner().Parent(), home);
}

// The last piece that it wanted is still on its way.
TEST_F(PetViews, ShrinkAShieldAwayThatIsHitOnceMore)
{
    Open(PetLevel(". . . . sR^ . . . .\n. . . . . . . . ."));
    Rest();
    PetItemView& view = ViewOf(PetItemType::BasicShield);
    const Engine::Ref<Engine::Object> visual = view.ViewTransform;
    auto& shield = dynamic_cast<Switcher::BasicShieldPetItem&>(view.Item());
    shield.OnHit.Raise({4, 4});
    // 35 frames are 0.583 s, so the piece is still in the air when the kill comes.
    Step(35); // it flies for 0.6 s at least
    shield.OnKill.Raise();
    float size = 1;
    for (int frame = 0; frame < 30 && visual; ++frame)
    {
        // Read before the step, as the visual may be gone after it. Thus size keeps the last scale
        // that was seen, and a shield that vanished at full size would leave 1.
        size = visual->LocalScale.x;
        Step();
    }
    EXPECT_LT(size, 0.3f);
}

// On a slow phone two ticks pass in each frame.
TEST_F(PetViews, LetThePetWalkUnderAClawWithoutAJump)
{
    // The most that the pet may advance in a frame: 0.32 columns at 16 ms, and 2 columns at 100
    // ms.
    constexpr float columnsPerMillisecond = 0.02f;
    for (const int milliseconds : {16, 100})
    {
        Open(PetLevel("@ x . . C^ . . . .\n. . . . . . . . ."));
        Rest();
        const Engine::Object* home = Pet().Owner().Parent();
        const auto column = [this] { return Pet().Owner().LocalPosition.x / Board().Layout().PetCellSize.x; };
        // Once the crate in column 1 is gone, the way is free up to the claw in column 4.
        Strike(ViewAt(1, 1).Item(), 100);
        const float start = column();
        float last = start;
        // The loop ends with the step in which the claw takes the pet, and last holds the place
        // before it. So the pet has to get to column 4 on foot, not by being pulled there.
        for (int time = 0; Pet().Owner().Parent() == home; time += milliseconds)
        {
            ASSERT_LT(time, 6000);
            ASSERT_GE(column(), last - 0.01f) << time;
            ASSERT_LE(column(), last + columnsPerMillisecond * static_cast<float>(milliseconds)) << time;
            last = column();
            flow.Stage.Step(std::chrono::milliseconds(milliseconds));
        }
        EXPECT_NEAR(last - start, 4, 0.01f);
    }
}

TEST_F(PetViews, MoveAMoleThatThrowsAgainOnTheWay)
{
    Open(PetLevel("@ x . o_h . . _h . .\n. . . . . . . . ."));
    Rest();
    PetItemView& view = ViewOf(PetItemType::Mole);
    auto& mole = static_cast<Switcher::MolePetItem&>(view.Item());
    mole.OnMove.Raise({6, 1});
    Step(5);
    // The throw comes 5 frames into the way to column 6. It must neither stop the move nor leave
    // its own clip playing at the end.
    mole.OnThrow.Raise();
    Step(180);
    EXPECT_NEAR(view.Owner().LocalPosition.x, Board().Layout().GetPetGridLocalPosition({6, 1}).x, 0.01f);
    EXPECT_EQ(view.Figure->Current()->Name, "Idle");
}

TEST_F(PetViews, TurnALarvaThatCannotGoOn)
{
    Open(PetLevel(". x . . L L x . .\n. . . . . . . . ."));
    Rest();
    PetItemView& larva = ViewOf(PetItemType::Larva);
    const float before = larva.Figure->Owner().LocalRotation.y;
    for (int turn = 0; turn < 6 && larva.Figure->Owner().LocalRotation.y == before; ++turn)
    {
        PlayTurn();
        Rest();
    }
    // Half a turn exactly. The sign is dropped because it may turn either way round.
    EXPECT_EQ(std::abs(larva.Figure->Owner().LocalRotation.y - before), 180);
    EXPECT_EQ(larva.Figure->Current()->Name, "idle");
}

TEST_F(PetViews, KeepTheSignUnderALarvaThatWalks)
{
    Open(PetLevel("@ . . . . L L . .\n. . . . . . . . ."));
    Rest();
    PetItemView& larva = ViewOf(PetItemType::Larva);
    const Engine::Object& ring = *Pets().Signs->StopRing;
    const float start = larva.Owner().WorldPosition().x;
    PlayTurn();
    for (int frame = 0; frame < 60; ++frame)
    {
        Step();
        // The larva fills two cells and its position is that of the left one, so its middle lies
        // half a cell further right.
        const float middle = larva.Owner().WorldPosition().x + Board().Layout().PetCellSize.x / 2;
        ASSERT_TRUE(ring.IsActive());
        ASSERT_NEAR(ring.WorldPosition().x, middle, 0.1f) << frame;
    }
    // Without this, a larva that never moved would pass as well.
    EXPECT_NE(larva.Owner().WorldPosition().x, start);
}

TEST_F(PetViews, ShowWhatStopsAPetThatAMushroomHasLetGo)
{
    Open(PetLevel(". . m=1 x . . . . .\n. . . . . . . . ."));
    Rest();
    const Engine::Object& ring = *Pets().Signs->StopRing;
    const float crate = ring.WorldPosition().x;
    // The ring first marks the crate in column 3. It takes some turns until something nearer stops
    // the pet and the ring moves left.
    for (int turn = 0; turn < 4 && ring.WorldPosition().x == crate; ++turn)
    {
        PlayTurn();
        Rest();
    }
    ASSERT_LT(ring.WorldPosition().x, crate);
    Strike(ViewOf(PetItemType::Mushroom).Item(), 99);
    Step();
    // The count has to be right one frame after the strike, while the ring may take until the
    // board rests to go back to the crate.
    EXPECT_EQ(Pets().Signs->Hits->Content, "0");
    Rest();
    EXPECT_TRUE(ring.IsActive());
    EXPECT_FLOAT_EQ(ring.WorldPosition().x, crate);
}

TEST_F(PetViews, ShowWhatAwaitsAPetThatIsStunned)
{
    Open(PetLevel(". x . . . . . . .\n. . . . . . . . ."));
    Rest();
    const Engine::Object& ring = *Pets().Signs->StopRing;
    const float crate = ring.WorldPosition().x;
    // The trigger goes straight to the manager and names the crate as its cause, so no turn has to
    // be played to stun the pet.
    PetSimulation().GetPlayerPetManager().TriggerPet(
        Switcher::PetStateTrigger::Stuck,
        Switcher::StuckTrigger{Switcher::StuckTriggerType::Stunned, &ViewOf(PetItemType::WoodenBox).Item()});
    Step(10);
    // Makes sure that the pet is still stunned after 10 frames, or the checks below would tell
    // nothing about that state.
    ASSERT_TRUE(PetSimulation().GetPlayerPetManager().GetStuckTrigger());
    EXPECT_TRUE(ring.IsActive());
    EXPECT_FLOAT_EQ(ring.WorldPosition().x, crate);
    EXPECT_FALSE(Pets().Signs->Goal->IsActive()) << "The way isn't free.";
}

TEST_F(PetViews, LightAllColumnsWhosePiecesHelp)
{
    // Opens a new level on each call and counts the active children of Columns, which has one
    // light for each column.
    const auto countLights = [this](const std::string& board)
    {
        Open(PetLevel(board + "\n. . . . . . . . ."));
        Rest();
        return std::ranges::count_if(Pets().Signs->Columns->Children(),
                                     [](const auto& column) { return column->IsActive(); });
    };
    EXPECT_EQ(countLights(". . x . . . . . ."), 1);
    // The piece is two cells wide and so lights both of its columns.
    EXPECT_EQ(countLights(". . XX XX . . . . ."), 2);
    EXPECT_EQ(countLights(". . sR^x . . . . . ."), 9) << "A shield counts pieces wherever they lie.";
}

// The tag is nearly as wide as a column.
TEST_F(PetViews, ShowTheFaceOfAPetOnABigMushroom)
{
    Open(PetLevel(". . M=1M=1 M=1M=1 x . . . .\n. . . . . . . . ."));
    Rest();
    // Four turns at most until the pet stands on the mushroom. The assert after the loop tells if
    // it never got there.
    for (int turn = 0; turn < 4 && !Pet().ParentItem(); ++turn)
    {
        PlayTurn();
        Rest();
    }
    ASSERT_EQ(Pet().ParentItem(), &ViewOf(PetItemType::BigMushroom));
    const float distance = Pets().Signs->Tag->WorldPosition().x - Pet().Owner().WorldPosition().x;
    // The mushroom is two cells wide, so a tag only one column away could still cover the pet.
    EXPECT_GT(distance, Board().Layout().PetCellSize.x);
}

TEST_F(PetViews, KeepAHoleThatAMoleMayOpenAgain)
{
    Open(PetLevel(". x . o_h . . . . .\n. . . . . . . . ."));
    Rest();
    const Engine::Ref<PetItemView> mole = ViewOf(PetItemType::Mole);
    static_cast<Switcher::MolePetItem&>(mole->Item()).OnHide.Raise();
    // With a clip of 0.5 s these are 30 frames: the view is still there after 28 and gone after
    // 32.
    const int frames = static_cast<int>(mole->Figure->Current()->Duration * 60);
    Step(frames - 2);
    EXPECT_TRUE(mole);
    Step(4);
    EXPECT_FALSE(mole);

    const PetItemView& hole = ViewOf(PetItemType::MoleHole);
    auto& item = static_cast<Switcher::MoleHolePetItem&>(hole.Item());
    // Unlike the mole, the hole only goes out of sight and keeps its view, so the same one can be
    // shown again. Both changes happen inside the calls, without a step.
    item.OnHide.Raise();
    EXPECT_FALSE(hole.ViewTransform->IsActive());
    item.OnShow.Raise();
    EXPECT_TRUE(hole.ViewTransform->IsActive());
}

TEST_F(PetViews, LeaveCratesWhereTheyAre)
{
    for (const char* board :
         {". x . . L Lx . . .\n. . . . . . . . .", ". x . ox_h . . _h . .\n. . . . . . . . ."})
    {
        Open(PetLevel(board));
        Rest();
        // Each turn is checked, not just the last, as a crate may be out of place for one turn
        // only. A failure prints the grid.
        for (int turn = 0; turn < 3; ++turn)
        {
            PlayTurn();
            Rest();
            EXPECT_EQ(FindFaultOfPetViews(), "") << Switcher::Testing::Draw(Grid());
        }
    }
}

TEST_F(PetViews, LetAClawLookWhereItGoes)
{
    for (const bool isLure : {false, true})
    {
        // For Lure the picture is mirrored: the pet stands at the right end and the claw comes in
        // at column 0 instead of 8.
        Switcher::LevelData level =
            isLure ? PetLevel(". . . . . . . x @\n. . . . . . . . .", Switcher::ZandorModeType::Lure)
                   : PetLevel("@ x . . . . . . .\n. . . . . . . . .");
        Switcher::FixedClawSpawnerSettings settings;
        settings.clawQueue = {{Switcher::ClawTypes::ClawObstacle, Switcher::ClawSpawnOptions::Box, 0}};
        settings.columns = {{4, true}};
        level.Config->MetaSettings.Set(settings);
        Open(level);
        Rest();
        PlayTurn();
        Rest();
        const auto& claw = static_cast<ClawObstaclePetItemView&>(ViewOf(PetItemType::ClawObstacle));
        EXPECT_EQ(claw.Item().GetCoordinate().X, isLure ? 0 : 8);
        EXPECT_EQ(std::abs(claw.ViewTransform->LocalRotation.y), isLure ? 180 : 0);
        // The half turn of the claw would mirror its text as well, so the x axis of the text
        // itself must still point right in the world.
        EXPECT_GT(claw.DistanceText->Owner().World().Direction({1, 0, 0}).x, 0)
            << "nobody reads mirrored numbers";
    }
}

TEST_F(PetViews, LetACrateFallWhoseClawIsDestroyed)
{
    Open(PetLevel("@ x . . . . . . c^\n. . . . . . . . ."));
    Rest();
    auto& claw = static_cast<ClawObstaclePetItemView&>(ViewOf(PetItemType::ClawObstacle));
    const Engine::Ref<Engine::Object> crate = claw.GrabbedObstacleItem->Owner();
    // A crate that is let go becomes a child of ItemsTransform, which marks the start of its fall.
    const auto isFalling = [&] { return crate->Parent() == Pets().ItemsTransform.Get(); };
    for (int turn = 0; turn < 9 && !isFalling(); ++turn)
    {
        PlayTurn();
        for (int frame = 0; frame < 120 && !isFalling(); ++frame)
            Step();
    }
    ASSERT_TRUE(isFalling());
    Step(5);
    // The claw goes 5 frames into the fall. The view of the crate has to outlive it, and goes only
    // after the fall.
    Strike(claw.Item(), 100);
    Step(5);
    EXPECT_TRUE(crate);
    Rest();
    EXPECT_FALSE(crate);
    EXPECT_EQ(FindFaultOfPetViews(), "");
}

// Its view still shrinks, and hears that the crate falls.
TEST_F(PetViews, LetAClawDropItsCrateThatWasJustDestroyed)
{
    const Switcher::LevelData level = PetLevel("@ xxxx . c^ . . . . .\n. . . . . . . . .");
    std::string errors;
    // An exception that is merely logged wouldn't fail the test by itself, so its text is gathered
    // here.
    const Engine::LogSink sink(
        [&](Engine::LogLevel kind, std::string_view text)
        {
            if (kind == Engine::LogLevel::Exception)
                errors += text;
        });
    // Both runs begin in the same way, so the frames counted in the first hold for the second.
    const auto begin = [&]
    {
        Open(level);
        Rest();
        PlayTurn();
    };
    begin();
    const Engine::Object& crate =
        static_cast<ClawObstaclePetItemView&>(ViewOf(PetItemType::ClawObstacle)).GrabbedObstacleItem->Owner();
    int frames = 0;
    // The first run only measures how long the claw holds its crate.
    for (; crate.Parent() != Pets().ItemsTransform.Get(); ++frames)
    {
        ASSERT_LT(frames, 300);
        Step();
    }
    begin();
    // Stops 5 frames short of the release: if the first run took 100 frames, the claw is struck
    // after 95.
    Step(frames - 5);
    Strike(ViewOf(PetItemType::ClawObstacle).Item(), 100);
    Rest();
    // The crate has still come down in column 2, next to the claw's column 3.
    EXPECT_TRUE(Grid().Get(2, 1)->PathItems[0]);
    EXPECT_EQ(errors, "");
}

// What comes next gets its tag on the other side.
TEST_F(PetViews, ShowDamageWhereThePetComesFromAndNoHealthOfWhatHasGone)
{
    for (const auto mode : {Switcher::ZandorModeType::Save, Switcher::ZandorModeType::Lure})
        for (const char* board :
             {". . . . x . . . .\n. . . . . . . . .", ". . . . W . . . .\n. . . . . . . . .",
              ". . . . L L . . .\n. . . . . . . . .", ". . . . p . . . .\n. . . . . . . . ."})
        {
            SCOPED_TRACE(board);
            Open(PetLevel(board, mode));
            Step(5);
            PetItemView& view = ViewAt(4, 1);
            const Engine::Object& health = view.UserInterface->Owner();
            Strike(view.Item(), 1);
            Step(2);
            const DamagePop* damage = flow.Stage.Root().FindInTree<DamagePop>();
            ASSERT_TRUE(damage);
            // The damage has to pop up left of the health for Save and must not for Lure, where
            // the pet comes from the other side.
            EXPECT_EQ(damage->Owner().WorldPosition().x < health.WorldPosition().x,
                      mode == Switcher::ZandorModeType::Save);
            EXPECT_TRUE(view.UserInterface->HealthBar->Background->IsLive());
            Strike(view.Item(), 100);
            Step(40); // it may stay for half a second
            for (const PetViewHealthBar* bar :
                 flow.Stage.Root().AllInTree<PetViewHealthBar>(Engine::Inactive::Skip))
                EXPECT_FALSE(bar->Background->IsLive());
        }
}

// Runs the same boards with a sound target that records, so that a test can ask which clips were
// heard.
class HeardPetViews : public PetViews
{
protected:
    HeardPetViews()
        : PetViews(Engine::SoundTarget::Recording)
    {
        LoadSounds();
    }

    // In one of the next turns.
    bool Hears(const std::string& clip)
    {
        // 900 frames with a turn at 0, 180, 360, 540 and 720, so five turns of 3 s. It returns at
        // the first frame in which the clip is heard.
        for (int frame = 0; frame < 900; ++frame)
        {
            if (frame % 180 == 0)
                PlayTurn();
            Step();
            // Draws as much sound as one frame lasts, which keeps the recording in time with the
            // stage.
            flow.Sound().Record(1.0f / 60);
            if (flow.Sound().Heard("Sfx").contains(clip))
                return true;
        }
        return false;
    }
};

TEST_F(HeardPetViews, TellWhatHappensToThePet)
{
    struct Happening
    {
        const char* Pets;
        const char* Sound;
    };
    // The first entry names its type, from which the type of the list is deduced. The others can
    // then do with bare braces.
    for (const Happening& each :
         {Happening{"@ x . l . . . . .\n. . . . . . . . .", "blocker_generic"}, // a lamp goes out
          {". . . . . . . . .\nw . . . . . . . .\n. x . . . . . . .\n. . . . . . . . .",
           "obstacle_snow_ball_freeze"},
          {". x . p . . . . .\n. . . . . . . . .", "whoosh_generic"}, // a squirrel throws
          {". . _t . . . . . .\n. . . . . . . . .", "blocker_generic"}})
    {
        Open(PetLevel(each.Pets));
        EXPECT_TRUE(Hears(each.Sound)) << each.Sound;
    }
}

} // namespace Vorsk::Game::Testing
