/*
 * Raises the pet board's spawn signal by hand and follows the view of the new item step by step:
 * where its flight begins, which cell of the match-3 grid it ends in, and what is left when it is
 * gone. The tests open a level first, since the throw, the targets and the views belong to it.
 * Keys come another way: a lock on the pet board releases one, and the tests watch it jump home.
 */
#include "engine/stage/Object.h"
#include "game/GameTest.h"
#include "game/views/InsectGridItemView.h"
#include "game/views/VorskParticle.h"
#include "switcher/items/LockObstacleKeyGridItem.h"
#include "switcher/items/SpecialItemRegisters.h"
#include "switcher/petboard/TestZandorLevel.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace Vorsk::Game::Testing
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::GridItemSpawnFromPetData;
using Switcher::GridItemType;
using Switcher::PetItemType;

constexpr char board[] = R"(
    R B G Y R B G Y R
    G Y R B G Y R B G
    R B G Y R B G Y R
    G Y R B G Y R B G
    R B G Y R B G Y R
    M Y R B G Y R B G)";

// The pet cannot pass, or else it would win the level.
constexpr char petBoard[] = R"(
    . . . . . . . . .
    @ T . . . . . . .
    . . . . . . . . .)";

// This is a free cell in petBoard: row 1 is the middle row and column 3 a dot.
constexpr GridCoordinate from{3, 1}; // on the pet board

struct Arrival
{
    const char* Name;
    GridItemType Type;
    // Holds either the data of a throw or a bare number, as the ladybug's 15 and the mole's 30
    // show.
    Switcher::OperationData Data;
};

// The cell is the same one that Throw raises the signal with, so the data and the signal agree on
// the origin.
GridItemSpawnFromPetData ThrownBy(PetItemType thrower, int ticks)
{
    return {nullptr, thrower, ticks, from};
}

// The first entry has to stay a stone, because EveryStoneIsSeenAboveThePetBoard throws arrivals[0]
// and looks for its rock effect.
const Arrival arrivals[] = {{"moles-stone", GridItemType::Stone, ThrownBy(PetItemType::Mole, 17)},
                            {"totems-stone", GridItemType::Stone, ThrownBy(PetItemType::Totem, 45)},
                            {"bomb", GridItemType::Bomb, ThrownBy(PetItemType::Totem, 45)},
                            {"line-blast", GridItemType::LineblastVertical, ThrownBy(PetItemType::Totem, 45)},
                            {"butterfly", GridItemType::Butterfly, ThrownBy(PetItemType::Larva, 15)},
                            {"ladybug", GridItemType::LadyBug, 15},
                            {"walnut", GridItemType::Walnut, ThrownBy(PetItemType::ParkActor, 20)},
                            {"mole", GridItemType::Mole, 30}};

} // namespace

// What the pet board throws onto the match-3 board.
class Arrivals : public GameTest
{
protected:
    // The default must be qualified: within its own declaration, a bare petBoard would name the
    // parameter and not the constant.
    void Open(std::string_view board, std::string_view petBoard = Testing::petBoard)
    {
        GameTest::Open(Switcher::Testing::ZandorLevelFromPictures(board, petBoard));
    }
    void Throw(const Arrival& arrival)
    {
        Simulation().PetBoard()->SpawnSwitcherItem.Raise(arrival.Type, from, 0, arrival.Data);
    }
    // Takes the pieces away on which something is about to land.
    void EmptyTargets()
    {
        Switcher::IInteractionContext& level = Simulation();
        // This is a copy, so the loop is not disturbed if taking an item away changes the
        // register.
        const auto targets = level.GetSpecialItemRegisters().ButterflyActiveTargets;
        // Without a target the caller would go on to test a flight that nothing had diverted.
        EXPECT_FALSE(targets.empty());
        for (const GridCoordinate target : targets)
            level.RemoveItemInstant(target);
    }

    // A lock on the pet board. Answers its key, which has come down to the pieces.
    GridItemView* OpenLock()
    {
        // The k stands in column 5 of the lowest row. That is cell {5, 0}, which the key tests use
        // as the place of the lock.
        Open(board, R"(
        . . . . . . . . .
        @ T . . . . . . .
        . . . . . k . . .)");
        Step(100);
        return FindView(GridItemType::LockObstacleKey);
    }
    // Gives the first match in the tree, or null if there is none. With several items of one type
    // on the board it is not said which one comes back, so throws that are looked up here need a
    // board without others of their type.
    GridItemView* FindView(GridItemType type)
    {
        for (GridItemView* view : Board().Owner().AllInTree<GridItemView>())
            if (view->Item().Type == type)
                return view;
        return nullptr;
    }
    float Distance(const GridItemView& view, Engine::Vec3f place)
    {
        return (view.Owner().WorldPosition() - place).Length();
    }
    // Those that play until they are returned.
    int CountFlyingEffects()
    {
        // Effects with a time of their own are left out. What is counted after a landing is an
        // effect that the flight has not given back.
        int count = 0;
        for (const VorskParticle* effect : flow.Stage.Root().AllInTree<VorskParticle>())
            count += effect->Seconds == 0 && effect->Owner().IsActive();
        return count;
    }
};

TEST_F(Arrivals, FlyToTheirCellOrAnotherAndCanBeHitThere)
{
    // In the second round the target cells are emptied during the flight, so the item has to find
    // its way to a place that has changed.
    for (const bool isTaken : {false, true})
        for (const Arrival& arrival : arrivals)
        {
            SCOPED_TRACE(arrival.Name + std::string(isTaken ? " that has to turn" : ""));
            // A new board for each throw keeps the items and effects of the last one out of
            // FindView and the count.
            Open(board);
            Throw(arrival);
            // The reference turns empty when the view is destroyed. The checks and the hit loop
            // below depend on that, where a plain pointer would dangle.
            const Engine::Ref<GridItemView> view = FindView(arrival.Type);
            ASSERT_TRUE(view);
            if (arrival.Type != GridItemType::Mole) // which doesn't fly
            {
                // No step has been made since the throw, so the view must still be at the cell on
                // the pet board.
                EXPECT_LT(Distance(*view, Board().TransformPetCoordToWorld(from)), 0.3f);
                Step(15);
                if (isTaken)
                    EmptyTargets();
            }
            Show(std::string("arrival-") + arrival.Name);
            Step(200);
            ASSERT_TRUE(view);
            const GridCoordinate cell = Switcher::ToGridCoord(view->Item().Position);
            const Switcher::GridCell& landing = *Simulation().Grid().Get(cell);
            // An item may lie in the cell itself or over the piece in it, so either slot will do.
            EXPECT_TRUE(landing.Item == &view->Item() || landing.Overlay == &view->Item());
            EXPECT_LT(Distance(*view, Board().Layout().GetWorldPosition(cell)), 0.01f);
            EXPECT_TRUE(view->ViewTransform->IsActive());
            // The remainder lies between -180 and 180. A full turn gives 0, and 359.995 gives
            // -0.005, which also passes as upright.
            EXPECT_NEAR(std::remainder(view->Owner().WorldRotation().z, 360), 0, 0.01f) << "upright";
            EXPECT_EQ(CountFlyingEffects(), 0);

            // Some items may take more than one hit. The cell is read anew each time in case the
            // item has moved, and the loop ends as soon as the view is gone.
            for (int hit = 0; hit < 3 && view; ++hit)
            {
                Hit(Switcher::ToGridCoord(view->Item().Position));
                Step(90);
            }
            EXPECT_FALSE(view);
        }
}

// It may fall before it is there.
TEST_F(Arrivals, WalnutsGoOnFromWhereTheyAreWhenTheirCellIsEmptied)
{
    Open(board);
    Throw(*std::ranges::find(arrivals, GridItemType::Walnut, &Arrival::Type));
    const GridItemView& view = *FindView(GridItemType::Walnut);
    Step(15);
    EmptyTargets();
    bool isFalling = false;
    for (int frame = 0; frame < 200; ++frame)
    {
        const Engine::Vec3f last = view.Owner().WorldPosition();
        const GridCoordinate cell = Switcher::ToGridCoord(view.Item().Position);
        // Here the grid already holds the walnut in its cell while the view is still on its way.
        // Emptying the column below at this moment makes it fall before it has landed. For a cell
        // in row 3, rows 0 to 2 are cleared, and only once.
        if (!isFalling && view.DisableUpdate && Simulation().Grid().GetItem(cell) == &view.Item())
        {
            isFalling = true;
            for (int row = 0; row < cell.Y; ++row)
                static_cast<Switcher::IInteractionContext&>(Simulation()).RemoveItemInstant({cell.X, row});
        }
        Step();
        // A view that was set straight to a cell would move by a whole pitch or more within one
        // step.
        EXPECT_LT(Distance(view, last), Board().Layout().Pitch()) << "frame " << frame;
    }
}

// They share their pictures with those that have landed behind the board's edge.
TEST_F(Arrivals, EveryStoneIsSeenAboveThePetBoard)
{
    Open(board);
    // The second stone shows whether the landing of the first has left a mask on an effect that is
    // used again.
    for (int stone = 0; stone < 2; ++stone)
    {
        Throw(arrivals[0]);
        Step(3);
        int parts = 0;
        for (const VorskParticle* effect : flow.Stage.Root().AllInTree<VorskParticle>(Engine::Inactive::Skip))
            if (effect->ViewType == ParticleView::RockProjectileEffect)
                for (const Engine::Drawable* part : effect->Owner().AllInTree<Engine::Drawable>())
                {
                    ++parts;
                    EXPECT_EQ(part->Masking, Engine::Masking::None) << "stone " << stone;
                }
        // Without a rock effect the loops above would check nothing and still pass.
        EXPECT_GT(parts, 0);
        Step(200);
    }
}

TEST_F(Arrivals, InsectsFinishTheirFlap)
{
    Open(board);
    Throw({"butterfly", GridItemType::Butterfly, ThrownBy(PetItemType::Larva, 15)});
    const auto& butterfly = dynamic_cast<ButterflyGridItemView&>(*FindView(GridItemType::Butterfly));
    while (butterfly.DisableUpdate)
        Step();
    // The flight is over, but the wings still move. They must stop by themselves within 20 steps,
    // with the picture back at its full width.
    EXPECT_TRUE(butterfly.Wings->IsPlaying());
    Step(20);
    EXPECT_FALSE(butterfly.Wings->IsPlaying());
    EXPECT_FLOAT_EQ(butterfly.Foreground->Owner().LocalScale.x, 1);
}

TEST_F(Arrivals, LeaveNothingBehindWhenThereIsNoPlace)
{
    Open(R"(
        x! x! x! x! x! x! x! x! x!
        x! x! x! x! x! x! x! x! x!
        x! x! x! x! x! x! x! x! x!)");
    // The board is opened once for all arrivals, so whatever one of them leaves behind would still
    // be counted after the next.
    for (const Arrival& arrival : arrivals)
    {
        SCOPED_TRACE(arrival.Name);
        Throw(arrival);
        Step(360);
        EXPECT_FALSE(FindView(arrival.Type));
        EXPECT_EQ(CountFlyingEffects(), 0);
    }
}

// Out of a lock, down to the floor, and home.
TEST_F(Arrivals, AKeyJumpsBackIntoItsLock)
{
    const Engine::Ref<GridItemView> key = OpenLock();
    ASSERT_TRUE(key);
    const GridCoordinate cell = Switcher::ToGridCoord(key->Item().Position);
    Show("key-0");
    // With the column below it emptied, the key falls to the floor. The next loop then waits for
    // DisableUpdate, which marks the start of the jump home.
    for (int row = 0; row < cell.Y; ++row)
        static_cast<Switcher::IInteractionContext&>(Simulation()).RemoveItemInstant({cell.X, row});
    for (int frame = 0; frame < 300 && !key->DisableUpdate; ++frame)
        Step();
    const Engine::Vec3f lock = Board().TransformPetCoordToWorld({5, 0});
    float nearest = 100;
    for (int frame = 0; frame < 90 && key; ++frame, Step())
    {
        // Measured before each step, because the key can't be asked for its place once it is gone.
        // It has to come within 0.05 of the lock before it vanishes.
        nearest = std::min(nearest, Distance(*key, lock));
        if (frame == 24)
            Show("key-1");
    }
    EXPECT_LT(nearest, 0.05f);
    EXPECT_FALSE(key);
}

TEST_F(Arrivals, AKeyThatArrivesOnTheFloorJumpsHomeAtOnce)
{
    const Engine::Ref<GridItemView> key = OpenLock();
    ASSERT_TRUE(key);
    auto& item = dynamic_cast<Switcher::LockObstacleKeyGridItem&>(key->Item());
    // Starts a second flight from the lock to the cell where the key already is, and sends the key
    // home with no step in between.
    item.OnSpawn.Raise({5, 0}, Switcher::ToGridCoord(item.Position), 20, true);
    item.OnFlyAway.Raise();
    Step(44); // the flight would have ended by now
    ASSERT_TRUE(key);
    // If the first flight still had its landing, the parts would be masked by the board again.
    for (const Engine::Drawable* part : key->Owner().AllInTree<Engine::Drawable>())
        EXPECT_EQ(part->Masking, Engine::Masking::None);
}

} // namespace Vorsk::Game::Testing
