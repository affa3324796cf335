/*
 * Fires power-ups on fixed boards, singly and in pairs, and checks what the player sees and hears:
 * which effects play, where they appear, how much they flash, and that nothing stays behind. The
 * boards are text pictures whose 1 and 2 are replaced by the pieces under test, so the swipe or
 * tap goes to a known cell. Then the tests step frame by frame and look up the active effects, or
 * connect to signals of the rules to catch the right moment. The later tests put a pet board
 * above, where missiles and line blasts strike a crate or find none.
 */
#include "engine/stage/Object.h"
#include "engine/stage/motion/Particles.h"
#include "game/FlashMeter.h"
#include "game/GameTest.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetItemView.h"
#include "game/views/LineblastParticle.h"
#include "game/views/MissileGridItemView.h"
#include "game/views/ScreenShake.h"
#include "game/views/SwitcherInGameBoosterView.h"
#include "game/views/VorskParticle.h"
#include "switcher/BoardPicture.h"
#include "switcher/items/MissileGridItem.h"
#include "switcher/items/PowerUpGridItem.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/TestZandorLevel.h"
#include "switcher/petboard/ZandorSimulation.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Game::Testing
{

namespace
{

using Switcher::GridCoordinate;

// The power-up of a case stands at (3, 4), and what it is swapped with right of it.
constexpr char board[] = R"(
    R G B Y R G B
    G B Y R G B Y
    R G B Y R G B
    G B Y R G B Y
    R G B 1 2 G B
    G B Y R G B Y
    R G B Y R G B
    G B Y R G B Y
    R G B Y R G B)";
// The digits stand in the fifth of nine rows, so this is row 4 whether one counts from above or
// from below.
constexpr GridCoordinate here{3, 4};
constexpr GridCoordinate there{4, 4};
constexpr int longestPair = 240; // frames until the board lies still

struct Case
{
    const char* Name;
    char First;
    char Second;
    std::set<std::string> Effects; // all that play, but for ordinary ones
    // Frames are counted from 1, so a case that keeps 0 compares no picture.
    int Moment = 0;                // whose picture stands in golden/
};

// An R as the second piece makes an ordinary move: swapped into column 3, it lands between two
// other R and completes a match of three.
const Case cases[] = {
    {"bomb", 'O', 'R', {"BombEffect"}, 16},
    {"two-bombs", 'O', 'O', {"BombBombEffect"}},
    {"line-blast", '-', 'R', {"LineBlastEffect", "LineBlastStart"}, 16},
    {"two-line-blasts", '-', '|', {"LineBlastLineBlastEffect", "LineBlastEffect", "LineBlastStart"}},
    {"line-blast-and-bomb", '-', 'O', {"BombLineBlastTrigger", "BigLineBlast"}},
    {"missile", 'M', 'R', {"MissileTakeOffEffect", "MissileTrail", "MissileTargetHit"}, 30},
    {"missile-with-bomb", 'M', 'O', {"MissileTakeOffEffect", "MissileTrail", "BombEffect"}},
    {"missile-with-line-blast",
     'M',
     '|',
     {"MissileTakeOffEffect", "MissileTrail", "LineBlastEffect", "LineBlastStart"}},
    {"colour-bomb",
     'C',
     'R',
     {"ColorbombSpinning", "ColorBombShootEffect", "ColorBombDestroyEffect", "LightningHitEffect"},
     70},
    {"colour-bomb-and-bomb",
     'C',
     'O',
     {"ColorbombSpinning", "ColorBombShootEffect", "ColorBombDestroyEffect", "BombHighlight", "BombSmall"}},
    {"two-missiles", 'M', 'M', {"MissileTakeOffEffect", "MissileTrail", "MissileTargetHit"}},
    {"colour-bomb-and-missile",
     'C',
     'M',
     {"ColorbombSpinning", "ColorBombShootEffect", "ColorBombDestroyEffect", "MissileHighlight",
      "MissileTakeOffEffect", "MissileTrail", "MissileTargetHit"}},
    {"colour-bomb-and-line-blast",
     'C',
     '|',
     {"ColorbombSpinning", "ColorBombShootEffect", "ColorBombDestroyEffect", "LineBlastHorizonHighlight",
      "LineBlastVerticalHighlight", "LineBlastEffect", "LineBlastStart"}},
    {"two-colour-bombs", 'C', 'C', {"ColorbombColorbombEffect", "ColorbombColorbombBlast"}, 130}};

Switcher::LevelData LevelWith(char first, char second)
{
    // The other pieces are letters, so each digit is found just once. Y and R restore the regular
    // pattern, which gives a board without power-ups.
    std::string picture = board;
    picture[picture.find('1')] = first;
    picture[picture.find('2')] = second;
    return Switcher::Testing::LevelFromPicture(picture);
}

// Matches that follow by chance have these as well.
bool IsOrdinary(const std::string& effect)
{
    // Names are judged by a part, a beginning, an ending or as a whole. LineBlastStart fits none
    // of these, so it has to be listed in the case.
    return effect.find("Piece") != std::string::npos || effect.starts_with("MatchRing") ||
           effect.ends_with("Create") || effect == "CascadeStar" || effect == "SingleTileHighlighter";
}

} // namespace

class PowerUps : public GameTest
{
protected:
    using GameTest::GameTest;

    std::vector<VorskParticle*> PlayingEffects()
    {
        // A snapshot of this moment, without inactive effects. It is taken anew after each step,
        // as effects come and go.
        return Board().ItemsTransform->AllInTree<VorskParticle>(Engine::Inactive::Skip);
    }

    void ShowOnlyBoard()
    {
        // Hides whatever lies beside the board except the camera, so that pictures and flashes
        // show the board alone. The level has to be open already.
        for (const auto& other : Board().Owner().Parent()->Children())
            other->SetActive(other->Name == "Camera" || other.get() == &Board().Owner());
    }
};

class PowerUpPairs : public PowerUps, public testing::WithParamInterface<Case>
{
};
// Makes a test of its own out of each case.
INSTANTIATE_TEST_SUITE_P(All, PowerUpPairs, testing::ValuesIn(cases));

TEST_P(PowerUpPairs, ShowTheirEffectsAndLeaveNothingBehind)
{
    const Case& pair = GetParam();
    SCOPED_TRACE(pair.Name);
    Open(LevelWith(pair.First, pair.Second));
    ShowOnlyBoard();
    // The same seed for all particles before the swipe, or the pictures would differ from run to
    // run.
    for (Engine::ParticleSystem* particles : flow.Stage.Root().AllInTree<Engine::ParticleSystem>())
        particles->SetSeed(1);

    Swipe(here, there);
    std::set<std::string> effects;
    FlashMeter light;
    flow.Stage.Root().FindInTree<ScreenShake>()->SetEnabled(false); // which moves light, but gives none
    // Runs for 10 s, far longer than the 240 frames that are measured for flashes, so that
    // whatever is left at the end has really been left behind.
    for (int frame = 1; frame <= 600; ++frame)
    {
        Step();
        // Every second frame is enough: 120 pictures over 4 s, or 30 for each second.
        if (frame <= longestPair && frame % 2 == 0)
            light.Add(*Picture());
        if (frame == pair.Moment)
            ExpectPicture(pair.Name);
        // Effects are gathered over all frames, since hardly a single frame shows the whole set.
        for (const VorskParticle* effect : PlayingEffects())
            if (std::string name(NameOf(effect->ViewType)); !IsOrdinary(name))
                effects.insert(std::move(name));
    }
    // The sets have to be equal, so an effect too many fails just like a missing one.
    EXPECT_EQ(effects, pair.Effects);
    EXPECT_LE(light.LargestFlash, 0.25f);
    EXPECT_LE(light.MostFlashes, 3);
    EXPECT_TRUE(PlayingEffects().empty());
    // A view that stays in the tree after the board has dropped it, or the other way round, makes
    // these counts differ.
    EXPECT_EQ(Board().ItemsTransform->AllInTree<GridItemView>().size(), Board().Views.GetAllItemsOf().size());
}

class HeardPowerUps : public PowerUps
{
protected:
    // Needs the recording target from the start, as the test reads the samples themselves.
    HeardPowerUps()
        : PowerUps(Engine::SoundTarget::Recording)
    {
        LoadSounds();
    }
};

// One sound goes with the whole show, so its bang has to come when the board bursts.
TEST_F(HeardPowerUps, TwoColourBombsAreLoudestWhenTheyBurst)
{
    Open(LevelWith('C', 'C'));
    Step(60); // until their coming has faded
    Swipe(here, there);
    int burst = 0;
    int loudest = 0;
    float peak = 0;
    for (int frame = 1; frame <= 180; ++frame)
    {
        Step();
        // Only a louder sample replaces the peak, so the first frame that reaches the greatest
        // volume is kept.
        for (const float sample : flow.Sound().Record(1.0f / 60))
            if (std::abs(sample) > peak)
            {
                peak = std::abs(sample);
                loudest = frame;
            }
        // The blast may be seen in many frames, and only the first of them counts.
        for (const VorskParticle* effect : PlayingEffects())
            if (burst == 0 && effect->ViewType == ParticleView::ColorbombColorbombBlast)
                burst = frame;
    }
    EXPECT_GT(burst, 0);
    // 6 frames are a tenth of a second, early or late.
    EXPECT_NEAR(loudest, burst, 6);
}

TEST_F(PowerUps, AMissileFollowsATargetThatFalls)
{
    Open(LevelWith('M', 'R')); // whose match lets the pieces above it fall
    auto& missile = dynamic_cast<Switcher::MissileGridItem&>(*Simulation().Grid().GetItem(here));
    const GridItemView& view = *Board().Views.GetGridItemView(missile);
    GridCoordinate aim;
    GridCoordinate hit;
    Engine::Vec3f miss;
    // The first signal tells the cell at which the missile aims, and the second the cell it hits.
    // The distance is measured inside the signal, at the very moment of the hit.
    const Engine::Connection events[] = {
        missile.MissileMoveTo.Connect([&](int, Switcher::GridItem*, GridCoordinate cell) { aim = cell; }),
        missile.MissileTargetHit.Connect(
            [&](GridCoordinate cell)
            {
                hit = cell;
                miss = view.Owner().WorldPosition() - Board().TransformSwitcherCoordToWorld(cell);
            })};
    Swipe(here, there);
    Step(200);
    // Rows count up from below, so a smaller row at the hit means that the target came down while
    // the missile flew.
    EXPECT_GT(aim.Y, hit.Y) << "so it has fallen";
    EXPECT_LT(std::hypot(miss.x, miss.y), 0.1f);
}

// The level waits for it.
TEST_F(PowerUps, ABoosterOfAWinningStreakFliesToItsCell)
{
    for (const char kind : {'O', '-', 'C', 'M'})
    {
        SCOPED_TRACE(kind);
        Open(LevelWith(kind, 'R'));
        auto& booster = dynamic_cast<Switcher::PowerUpGridItem&>(*Simulation().Grid().GetItem(here));
        const GridItemView& view = *Board().Views.GetGridItemView(booster);
        const Engine::Vec3f place = view.Owner().LocalPosition;
        bool hasArrived = false;
        // The signal is raised by hand with a callback, which the view has to call when the
        // booster is in its cell.
        booster.PreGameBoosterStreakSpawn.Raise(0, [&] { hasArrived = true; });
        Step(20);
        EXPECT_FALSE(hasArrived);
        // Both sides are true or false: the other three have to be more than 1 away from their
        // place after 20 frames, and the missile must not be.
        EXPECT_EQ((view.Owner().LocalPosition - place).Length() > 1, kind != 'M') << "a missile stays";
        EXPECT_EQ(view.Foreground->SortingLayer, ParticlesLayer);
        // 60 frames after the signal the booster is back in its place, and its picture has
        // returned from the layer of the particles to its own.
        Step(40);
        EXPECT_TRUE(hasArrived);
        EXPECT_LT((view.Owner().LocalPosition - place).Length(), 0.001f);
        EXPECT_EQ(view.Foreground->SortingLayer, ForegroundLayer);
    }
}

struct BoosterCase
{
    const char* Name;
    Switcher::InGameBoosterTypes Booster;
    // The board is 7 cells wide and 9 high, which gives 7 for a row and 9 for a column.
    int Cleared; // cells
};

TEST_F(PowerUps, ThePlayerHelpsInTheMiddleOfALevel)
{
    using enum Switcher::InGameBoosterTypes;
    for (const BoosterCase& each : {BoosterCase{"hammer", Whack, 1}, BoosterCase{"row", Horizontal, 7},
                                    BoosterCase{"column", Vertical, 9}})
    {
        SCOPED_TRACE(each.Name);
        // A regular pattern without power-ups. When the gap has closed, no three of a kind come
        // together, so only the cells of the tool are missing.
        Open(LevelWith('Y', 'R'));
        const std::size_t before = Board().Views.GetAllItemsOf().size();

        Simulation().Boosters().InGameBoosterActivated(each.Booster);
        Tap(here);
        Step(240);
        // Counts how many views are gone, which works only as long as no new pieces come in from
        // above.
        EXPECT_EQ(before - Board().Views.GetAllItemsOf().size(), each.Cleared);
        EXPECT_TRUE(PlayingEffects().empty());
    }
}

// Its line blast takes the place of the one that has waited.
TEST_F(PowerUps, ARocketOfThePlayerIsInSightUntilItHasCrossedTheBoard)
{
    using enum Switcher::InGameBoosterTypes;
    for (const auto booster : {Horizontal, Vertical})
    {
        Open(LevelWith('Y', 'R'));
        Simulation().Boosters().InGameBoosterActivated(booster);
        Tap(here);
        for (int frame = 0; frame < 50; ++frame)
        {
            Step();
            // Exactly one in each of the 50 frames: none would be a gap when the blast takes over,
            // and two would show the rocket twice.
            ASSERT_EQ(flow.Stage.Root().AllInTree<LineblastParticle>(Engine::Inactive::Skip).size(), 1)
                << frame;
        }
    }
}

// On a board as wide as the screen, which the rocket enters from outside.
TEST_F(PowerUps, ToolsOfThePlayerStayOnTheScreenAtItsEdges)
{
    using enum Switcher::InGameBoosterTypes;
    for (const auto booster : {Whack, Horizontal})
    {
        Open(Switcher::Testing::LevelFromPicture("R G B Y R G B Y R\nG B Y R G B Y R G"));
        Simulation().Boosters().InGameBoosterActivated(booster);
        // The last of nine columns, where a tool drawn beside its cell would most easily leave the
        // screen.
        Tap({8, 0});
        Step(30);
        Engine::Object& root = flow.Stage.Root();
        // The hammer is a part of the booster view, while the row is cleared by a rocket that is
        // an effect of its own. For that, at(0) throws if none is active.
        const Engine::Object& tool =
            booster == Whack ? *root.FindInTree<SwitcherInGameBoosterView>()->Hammer->FindPath("Picture")
                             : root.AllInTree<LineblastParticle>(Engine::Inactive::Skip).at(0)->Owner();
        // Compared in screen coordinates, as the board fills the width and its own cells tell
        // nothing about the edge.
        const float place = Board().Camera->ToScreen(tool.WorldPosition()).x;
        EXPECT_GT(place, 0);
        EXPECT_LT(place, flow.Stage.Screen.Size.x);
    }
}

// The blow would go on with what the level has left behind.
TEST_F(PowerUps, AHammerThatSwingsEndsWithItsLevel)
{
    Open(LevelWith('Y', 'R'));
    Simulation().Boosters().InGameBoosterActivated(Switcher::InGameBoosterTypes::Whack);
    Tap(here);
    // Stops in the middle of the swing, so that the next level opens while the blow is still to
    // come.
    Step(25);
    Open(LevelWith('Y', 'R'));
    // Gives a blow left over from the first level the time to land. No effect may be seen on the
    // new one.
    Step(30);
    EXPECT_TRUE(PlayingEffects().empty());
}

// --- With a pet board, below which the board stands upside down

constexpr char rescueBoard[] = R"(
    R G B Y R G B Y R
    G B Y R G B Y R G
    R G B Y R G B Y R
    G B Y R G B Y R G
    R G B Y R G B Y R
    G B Y R 1 2 Y R G)";
// The 1 stands in column 4 of the last line, and the last line is row 0.
constexpr GridCoordinate lowest{4, 0};

// Opens a level with both boards. A test gives the two pieces in the lowest row and the picture of
// the pet board, and then taps or swipes at lowest.
class PowerUpsBesideAPetBoard : public PowerUps
{
protected:
    // The power-up stands in the middle of the lowest row, which faces the pet board.
    void OpenWith(char first, char second, const char* pets)
    {
        std::string picture = rescueBoard;
        picture[picture.find('1')] = first;
        picture[picture.find('2')] = second;
        Switcher::LevelData level = Switcher::Testing::ZandorLevelFromPictures(picture, pets);
        level.Config->MetaSettings.Set(Switcher::ShieldSettings{});
        Open(std::move(level));
    }
};

constexpr char emptyPetBoard[] = R"(
    . . . . . . . . .
    @ . . . . . . . .)";
// Column 4 and the upper of two rows, straight above the power-up, so that a vertical line blast
// reaches it.
constexpr GridCoordinate box{4, 1};
constexpr char petBoard[] = R"(
    . . . . x . . . .
    @ . . . . . . . .)";
// The shield stands in the same column below the crate, so a line blast from the board meets it
// first.
constexpr char shieldedPetBoard[] = R"(
    . . . . x . . . .
    @ . . . sR^ . . . .)";

TEST_F(PowerUpsBesideAPetBoard, StrikeIt)
{
    const struct
    {
        const char* Name;
        char First;
        char Second;
        std::set<std::string> Effects;
        // The crate without a shield, unless a strike names another board.
        const char* Pets = petBoard;
    } strikes[] = {
        {"line blast", '|', 'R', {"LineBlastEffect", "LineBlastStart", "PetLineblastImpact"}},
        {"line blast against a shield", '|', 'R', {"LineBlastEffect", "LineBlastStart"}, shieldedPetBoard},
        {"missile", 'M', 'R', {"MissileTakeOffEffect", "MissileTrail", "PetLineblastImpact"}},
        {"missile with bomb",
         'M',
         'O',
         {"MissileTakeOffEffect", "MissileTrail", "PetLineblastImpact", "BombEffect"}},
        {"missile with line blast",
         'M',
         '-',
         {"MissileTakeOffEffect", "MissileTrail", "PetLineblastImpact", "LineBlastEffect",
          "LineBlastStart"}}};
    for (const auto& [name, first, second, expected, pets] : strikes)
    {
        SCOPED_TRACE(name);
        OpenWith(first, second, pets);
        // Beside an R the power-up is set off alone by a tap. Any other second piece is a power-up
        // too, and the swipe joins both.
        if (second == 'R')
            Tap(lowest);
        else
            Swipe(lowest, lowest + GridCoordinate(1, 0));
        std::set<std::string> effects;
        for (int frame = 0; frame < 400; ++frame)
        {
            Step();
            for (const VorskParticle* effect : PlayingEffects())
            {
                const std::string kind(NameOf(effect->ViewType));
                // The order matters: insert has to run for each kind that isn't ordinary, even if
                // its place isn't checked, or it would be missing from effects. It also lets the
                // place be checked only when a kind first appears.
                if (IsOrdinary(kind) || !effects.insert(kind).second ||
                    (kind != "PetLineblastImpact" && (first != 'M' || kind != "LineBlastStart")))
                    continue;
                // An impact belongs at the crate. So does the start of a line blast that a missile
                // has carried there, whereas one fired from the board starts in its own cell and
                // was skipped above.
                const Engine::Vec3f miss =
                    effect->Owner().WorldPosition() - Board().TransformPetCoordToWorld(box);
                EXPECT_LT(std::hypot(miss.x, miss.y), 0.3f);
            }
        }
        EXPECT_EQ(effects, expected);
        EXPECT_TRUE(PlayingEffects().empty());
    }
}

TEST_F(PowerUpsBesideAPetBoard, AMissileStrikesTheMiddleOfABox)
{
    OpenWith('M', 'R', petBoard);
    const auto& pets = *flow.Stage.Root().FindInTree<PetBoardView>();
    const Switcher::PetCell& cell = *pets.Simulation().GetPetGrid().Get(box);
    // Taken before the tap, while the crate is still there.
    const Engine::Vec3f middle = pets.GetPetItemView(*cell.PathItems[0])->MissileTargetPos();
    Tap(lowest);
    // Far more than any real distance, so that the check fails if no missile is ever seen.
    float miss = 100;
    for (int frame = 0; frame < 300; ++frame)
    {
        for (const auto* missile : Board().ItemsTransform->AllInTree<MissileGridItemView>())
        {
            const Engine::Vec3f way = missile->Owner().WorldPosition() - middle;
            // The view is gone once it has struck, so the nearest approach over all frames stands
            // for the hit.
            miss = std::min(miss, std::hypot(way.x, way.y));
        }
        Step();
    }
    EXPECT_LT(miss, 0.05f);
}

// The lower crate breaks while the missile is on its way, and the upper one comes down.
TEST_F(PowerUpsBesideAPetBoard, AMissileFollowsACrateThatFalls)
{
    OpenWith('M', 'R', R"(
        . . . . xx . . . .
        @ . . . . . . . .)");
    const auto& missile = dynamic_cast<Switcher::MissileGridItem&>(*Simulation().Grid().GetItem(lowest));
    const GridItemView& view = *Board().Views.GetGridItemView(missile);
    const auto& pets = *flow.Stage.Root().FindInTree<PetBoardView>();
    const Switcher::PetCell& cell = *pets.Simulation().GetPetGrid().Get(box);
    // Slot 0 is the lower crate, which will break, and slot 1 the one that comes down in its
    // place.
    Switcher::ZandorItem& lower = *cell.PathItems[0];
    const PetItemView& upper = *pets.GetPetItemView(*cell.PathItems[1]);
    const Engine::Vec3f start = upper.MissileTargetPos();
    float fall = 0;
    float miss = 100;
    bool isFlying = false;
    const Engine::Connection events[] = {
        missile.PetMissileMoveTo.Connect([&](int, Switcher::ZandorItem*, GridCoordinate)
                                         { isFlying = true; }),
        missile.PetMissileTargetHit.Connect(
            [&]
            {
                // The target is asked for its place at the moment of the hit, when it has already
                // left the start.
                const Engine::Vec3f place = upper.MissileTargetPos();
                const Engine::Vec3f way = view.Owner().WorldPosition() - place;
                fall = start.y - place.y;
                miss = std::hypot(way.x, way.y);
            })};
    Tap(lowest);
    // The crate may break only after the missile has set out, or it would aim at the new place
    // from the beginning.
    while (!isFlying)
        Step();
    pets.Simulation().Send(lower, {.Op = Switcher::PetItemOp::Damage, .Data = 100});
    Step(200);
    // Shows that the upper crate did fall, without which a small miss would prove nothing.
    EXPECT_GT(fall, 0.3f);
    EXPECT_LT(miss, 0.1f);
}

// A mole comes out of another hole while the missile is on its way.
TEST_F(PowerUpsBesideAPetBoard, AMissileTurnsToWhatHopsAwayWithoutAJump)
{
    OpenWith('M', 'R', petBoard);
    const auto& pets = *flow.Stage.Root().FindInTree<PetBoardView>();
    const PetItemView& target = *pets.GetPetItemView(*pets.Simulation().GetPetGrid().Get(box)->PathItems[0]);
    auto& missile = dynamic_cast<Switcher::MissileGridItem&>(*Simulation().Grid().GetItem(lowest));
    const GridItemView& view = *Board().Views.GetGridItemView(missile);
    bool isFlying = false;
    bool hasHit = false;
    const Engine::Connection events[] = {
        missile.PetMissileMoveTo.Connect([&](int, Switcher::ZandorItem*, GridCoordinate)
                                         { isFlying = true; }),
        missile.PetMissileTargetHit.Connect(
            [&]
            {
                hasHit = true;
                const Engine::Vec3f miss = view.Owner().WorldPosition() - target.MissileTargetPos();
                EXPECT_LT(std::hypot(miss.x, miss.y), 0.1f);
            })};
    Tap(lowest);
    while (!isFlying)
        Step();
    Step(15);
    // Moves only the view, two cells to the right and in one go, while the rules keep the crate in
    // its cell. The missile has to follow what is seen.
    target.Owner().LocalPosition.x += 2 * Board().Layout().Pitch();
    Engine::Vec3f last = view.Owner().WorldPosition();
    while (true)
    {
        Step();
        // Has to come before the place is read, as the hit may have happened in this very step.
        if (hasHit)
            break; // and its view is gone
        const Engine::Vec3f place = view.Owner().WorldPosition();
        // Bounds the way of a single frame, so the missile has to bend towards the new place
        // instead of leaping there.
        EXPECT_LT(std::hypot(place.x - last.x, place.y - last.y), 0.3f);
        last = place;
    }
}

TEST_F(PowerUpsBesideAPetBoard, MissilesCelebrateAboveItWhenItIsEmpty)
{
    OpenWith('M', 'R', emptyPetBoard);
    Tap(lowest);
    const auto hasCelebrated = [this]
    {
        return std::ranges::any_of(PlayingEffects(), [](const VorskParticle* effect)
                                   { return effect->ViewType == ParticleView::MissileCelebrateEffect; });
    };
    Engine::Vec3f last;
    for (int frame = 0; frame < 300 && !hasCelebrated(); ++frame)
    {
        // Noted before each step, so last keeps the final place of the missile from before the
        // celebration.
        for (const auto* missile : Board().ItemsTransform->AllInTree<MissileGridItemView>())
            last = missile->Owner().WorldPosition();
        Step();
    }
    EXPECT_TRUE(hasCelebrated());
    // The pet board has rows 0 and 1 only, so row 3 lies well above its upper edge.
    EXPECT_GT(last.y, Board().TransformPetCoordToWorld({0, 3}).y);
}

TEST_F(PowerUpsBesideAPetBoard, AreThrownInFromItInAHighArc)
{
    using enum Switcher::GridItemType;
    constexpr GridCoordinate from{2, 1};
    for (const Switcher::GridItemType type : {Bomb, LineblastHorizontal, LineblastVertical})
    {
        OpenWith('Y', 'R', emptyPetBoard);
        // Raised by hand in place of a piece that throws. The view has to exist when the call
        // returns, as no step comes before it is looked up.
        Simulation().PetBoard()->SpawnSwitcherItem.Raise(
            type, from, 0,
            Switcher::GridItemSpawnFromPetData{nullptr, Switcher::PetItemType::Totem, 45, from});
        const auto thrown = Board().Views.GetAllItemsOf<PowerUpGridItemView>();
        // The board itself has no power-up, so the single one found is the one thrown.
        ASSERT_EQ(thrown.size(), 1);
        const GridItemView& view = *thrown.front();
        const Engine::Vec3f start = Board().TransformPetCoordToWorld(from);
        EXPECT_LT((view.Owner().WorldPosition() - start).Length(), 0.3f);
        Step(60);
        // The cell it flies to lies below the pet board, yet after 60 frames it is more than 0.5
        // above its start, which a straight way would never be.
        EXPECT_GT(view.Owner().WorldPosition().y, start.y + 0.5f);
        EXPECT_EQ(view.Foreground->SortingLayer, ParticlesLayer);
        Step(60);
        // The cell is read from the item, since the rules choose it and the test doesn't name it.
        const Engine::Vec3f place = Board().Layout().GetWorldPosition(GridCoordinate(view.Item().Position));
        EXPECT_LT((view.Owner().WorldPosition() - place).Length(), 0.01f);
        EXPECT_EQ(view.Foreground->SortingLayer, ForegroundLayer);
    }
}

} // namespace Vorsk::Game::Testing
