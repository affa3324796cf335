/*
 * Tests the traffic between the two boards in a whole level. The first group taps or swipes
 * power-ups on a drawn match-3 board, lets a fixed number of ticks pass and reads the harm from
 * the pet board's picture. The second group sends stones, butterflies, walnuts, moles and keys to
 * the match-3 board and reads that one. Pictures list the top row first, while cells count rows
 * from the bottom. Each row of a table of cases gets a level of its own.
 */
#include "switcher/items/LineBlastGridItem.h"
#include "switcher/items/MissileGridItem.h"
#include "switcher/petboard/Dummy.h"
#include "switcher/petboard/TestZandorLevel.h"

#include <gtest/gtest.h>

#include <string>

// What flies between the match-3 board and the pet board, at the game's own settings.
using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::Picture;
using Vorsk::Switcher::Testing::TestZandorLevel;
using Vorsk::Switcher::Testing::ZandorLevelFromPictures;

namespace
{

// A board of full rows without a match, with one item in column 4.
std::string BoardWith(char item, int height, int row)
{
    std::string picture;
    for (int y = height - 1; y >= 0; --y)
    {
        // Odd rows start two letters further on: row 0 reads R B G Y R and row 1 reads G Y R B G.
        // So, before the item is put in, no two neighbours share a color along a row or up a
        // column.
        for (int x = 0; x < 9; ++x)
            picture += std::string(1, x == 4 && y == row ? item : "RBGY"[(x + 2 * (y % 2)) % 4]) + ' ';
        picture += '\n';
    }
    return picture;
}

// Pieces fire nothing here, so that only the power-up does harm.
struct QuietLevel : TestZandorLevel
{
    QuietLevel(std::string_view board, std::string_view petBoard)
        : TestZandorLevel(WithShields(ZandorLevelFromPictures(board, petBoard)))
    {
        // The base constructor has already called PostStart, but the test has played no frame yet,
        // so spawning is off before its first tick.
        Level.PetBoard.GetProjectileManager().DisableProjectileSpawn();
    }

    // Has to be applied to the data before the base class builds the level from it; that is why it
    // wraps the constructor's argument.
    static LevelData WithShields(LevelData data)
    {
        data.Config->MetaSettings.Set(ShieldSettings{});
        return data;
    }

    // The start row 3 lies above the two rows of emptyPetBoard, so only the column tells where the
    // thrower stands. The ticks are the time of flight: with 17, the item is still missing after
    // 16 ticks and has landed after 18.
    void Throw(GridItemType type, int ticks, int petColumn, PetItemType thrower,
               ZandorItem* creator = nullptr)
    {
        const GridCoordinate from(petColumn, 3);
        Level.PetBoard.OnSpawnSwitcherItem(type, from, 0,
                                           GridItemSpawnFromPetData{creator, thrower, ticks, from});
    }

    bool HasIntent() { return Level.PetBoard.GetPetInputHandler().HasIntent(); }
};

// The box right before the pet stands in its way, so the pet stays in column 0 while items fly.
constexpr const char* emptyPetBoard = "@ x . . . . . . .\n. . . . . . . . .";

} // namespace

TEST(PowerUpsOnThePetBoard, PassNoCellOver)
{
    const struct
    {
        const char* Name;
        char Item;
        InGameBoosterTypes Booster;
    } cases[] = {{"ray", '|', InGameBoosterTypes::None}, {"rocket", 'R', InGameBoosterTypes::Vertical}};
    for (const auto& [name, item, booster] : cases)
        for (int petRow = 0; petRow < 4; ++petRow)
            for (int row = 0; row < 6; ++row)
            {
                std::string pet;
                for (int y = 3; y >= 0; --y)
                    pet += y == petRow ? ". . . . x . . . .\n" : ". . . . . . . . .\n";
                QuietLevel level(BoardWith(item, 6, row), pet);
                // The ray goes off by the tap itself. The rocket is a booster and has to be
                // activated first; the same tap then picks its place.
                if (booster != InGameBoosterTypes::None)
                    level.Level.Simulation.Boosters().InGameBoosterActivated(booster);
                level.Tap({4, row}, 100);
                const ZandorItem& box = *level.Level.PetGrid.Get(4, petRow)->PathItems[0];
                // A box starts at 20 and a strike takes 5, so 15 means struck exactly once. A shot
                // that skipped the cell would leave 20, and one that counted twice would leave 10.
                EXPECT_EQ(Testing::HealthOf<BoxPetItem>(box), 15)
                    << "a " << name << " from row " << row << " to row " << petRow;
            }
}

TEST(PowerUpsOnThePetBoard, BombsReachItFromTheLowestRows)
{
    constexpr const char* pet = "@ x x x x x x x .\n. x x s^x x x x x .";
    QuietLevel upper(BoardWith('O', 4, 3), pet);
    const std::string unharmed = upper.PetPicture();
    upper.Tap({4, 3}, 60);
    EXPECT_EQ(upper.PetPicture(), unharmed);
    QuietLevel lower(BoardWith('O', 4, 0), pet);
    lower.Tap({4, 0}, 60);
    // The blast from column 4 covers columns 2 to 6 in both rows, and each box there falls from 20
    // to 15. Column 3 is the exception: the shield in the lower row keeps both of its boxes at 20.
    // Columns 1 and 7 mark the edge of the blast.
    EXPECT_EQ(lower.PetPicture(), "  @  x20  x15  x20      x15  x15  x15  x20  .\n"
                                  "  .  x20  x15  s20^x20  x15  x15  x15  x20  .\n")
        << "a shield guards column 3";
}

TEST(PowerUpsOnThePetBoard, LineBlastsStrikeTheFirstItemInTheirColumn)
{
    const struct
    {
        const char* Rule;
        PetItemType Type;
        const char* End;
    } cases[] = {{"on the path", PetItemType::Totem, "2hit"},
                 {"above it", PetItemType::ParkActor, "2hit"},
                 {"a shield", PetItemType::None, "2shield"}};
    int plainTick = 0;
    for (const auto& [rule, type, end] : cases)
    {
        // None stands for the case whose obstacle is a shield. That one is drawn in the picture,
        // so no first dummy is made for it.
        const bool isShield = type == PetItemType::None;
        QuietLevel level(BoardWith('|', 1, 0),
                         isShield ? ". x . . . . . . .\n. . . . sR^ . . . ." : emptyPetBoard);
        std::string notes;
        const auto add = [&](PetItemType kind, GridCoordinate cell, const char* name)
        {
            // Both dummies write to the same string, and the checks below search it for the name
            // of each followed by 5.
            auto& item = level.Level.PetBoard.GetItemFactory().Make<Testing::Dummy>(kind, notes, name);
            level.Level.PetBoard.CreateItemInGrid(cell, item);
        };
        add(PetItemType::Totem, {4, 1}, "second");
        if (!isShield)
            add(type, {4, 0}, "first");

        auto& lineBlast = dynamic_cast<LineBlastGridItem&>(*level.Level.Grid.GetItem({4, 0}));
        std::string drawn;
        std::string ends;
        int tick = 0;
        // What this slot returns becomes the number of the ray: one letter is drawn after 'u' and
        // two after 'd', so the ray up is 1 and the ray down is 2. DestroySingleBlast hands the
        // same number back, which is why each expected end begins with 2.
        const auto draw = lineBlast.SpawnLineBlasts.Connect(
            [&](Engine::Vec2f, DirectionBlast& ray)
            {
                drawn += ray.GetDirection().y > 0 ? 'u' : 'd';
                return static_cast<int>(drawn.size());
            });
        const auto ended = lineBlast.DestroySingleBlast.Connect(
            [&](int index, bool hit)
            {
                ends += std::to_string(index) + (hit ? "hit" : "shield");
                tick = level.Level.TickCount();
            });
        level.Tap({4, 0}, 10);
        EXPECT_TRUE(level.HasIntent()) << "the pet's turn waits for the ray";
        level.Tick(60);
        EXPECT_EQ(notes.find("first5") != std::string::npos, !isShield) << rule;
        EXPECT_EQ(notes.find("second5"), std::string::npos) << rule;
        EXPECT_EQ(drawn, "ud");
        // Comparing the whole string also shows that just one end was reported; one for ray 1
        // would add a second entry.
        EXPECT_EQ(ends, end) << "reported for the ray that runs down the board";
        // The totem case sets the tick that the others are measured against, so it has to stay
        // first. The item above the path is reported 6 ticks later, the shield at the same tick as
        // the totem.
        if (plainTick == 0)
            plainTick = tick;
        EXPECT_EQ(tick - plainTick, type == PetItemType::ParkActor ? 6 : 0) << rule;
    }
}

TEST(PowerUpsOnThePetBoard, MissilesFlyToWhatBlocksThePet)
{
    const struct
    {
        const char* Rule;
        const char* PetBoard;
        int Strikes;
        const char* After;
    } cases[] = {
        {"the first in its way", "@ . . . . . x . x\n. . . . . . . . .", 1, "x15"},
        {"into the shield over it", ". . . . . . sR^ . .\n@ . . . . . x . .\n. . . . . . . . .", 1, "x20"},
        {"or away", "@ . . . . . . . .\n. . . . . . . . .", 0, ""}};
    for (const auto& [rule, pet, strikes, after] : cases)
    {
        QuietLevel level(BoardWith('M', 1, 0), pet);
        auto& missile = dynamic_cast<MissileGridItem&>(*level.Level.Grid.GetItem({4, 0}));
        int struck = 0;
        // A strike on a shield counts too: the second case expects one strike although the box
        // keeps its 20.
        const auto strike = missile.PetMissileTargetHit.Connect([&] { ++struck; });
        level.Tap({4, 0}, 150);
        EXPECT_EQ(struck, strikes) << rule;
        EXPECT_NE(level.PetPicture().find(after), std::string::npos) << rule << level.PetPicture();
        // This asks about the intent only where a strike is expected; with Strikes at 0 the
        // condition is false whatever HasIntent answers.
        EXPECT_FALSE(strikes > 0 && level.HasIntent()) << rule;
    }
}

TEST(PowerUpsOnThePetBoard, AMissileMayWinTheLevelWithTheLastMove)
{
    // The box has 5 health, just what one strike takes, so the missile opens the way while the
    // only move is already spent.
    LevelData data = ZandorLevelFromPictures(BoardWith('M', 10, 9), "@ x=5 . . . . . . .\n. . . . . . . . .");
    data.Config->Moves = 1;
    TestZandorLevel level(std::move(data));
    level.Level.PetBoard.GetProjectileManager().DisableProjectileSpawn();
    level.Tap({4, 9}, 1000);
    // Both endings are noted in this string, so an exact match means that the level was won once
    // and not lost as well.
    EXPECT_EQ(level.Notes, "won ");
}

TEST(PowerUpsOnThePetBoard, AMissileCarriesALineBlastAlongThePetsRow)
{
    QuietLevel level("B R B R M - B R B", ". . . . . . . x .\n. . x . . . x . .\n. . . . . . . . .");
    // The swap joins the missile with the line blast. Both boxes in the pet's row fall to 15,
    // although one stands behind the other, and the box in the row above keeps its 20.
    level.Swipe({4, 0}, {5, 0});
    EXPECT_EQ(level.PetPicture(), "  .  .  .    .  .  .  .    x20  .\n"
                                  "  .  @  x15  .  .  .  x15  .    .\n"
                                  "  .  .  .    .  .  .  .    .    .\n");
    EXPECT_FALSE(level.HasIntent());
}

// --- From the pet board to the match-3 board

TEST(ThrownItems, LandInThePlaceOfDifferentPieces)
{
    // Three stones meet two pieces. The bomb in the corner is no piece, so it is not replaced.
    QuietLevel level("R x B # # # # # #\nO x x # # # # # #", emptyPetBoard);
    for (int i = 0; i < 3; ++i)
        level.Throw(GridItemType::Stone, 17, 0, PetItemType::Mole);
    level.Tick(16);
    EXPECT_EQ(level.Picture(), Picture("R x B # # # # # #\nO x x # # # # # #"));
    level.Tick(2);
    EXPECT_EQ(level.Picture(), Picture("s x s # # # # # #\nO x x # # # # # #")) << "the third found no piece";
}

TEST(ThrownItems, TurnToAnotherPieceWhenTheirsHasGone)
{
    QuietLevel level("R # B # # # # # #", emptyPetBoard);
    level.Throw(GridItemType::Stone, 17, 0, PetItemType::Mole);
    level.Tick(5);
    const auto& targets = level.Level.Simulation.GetSpecialItemRegisters().ButterflyActiveTargets;
    // Copied, because the register is live: the stone gives its cell up, and the set has to be
    // empty at the end.
    const GridCoordinate target = *targets.begin();
    // The piece goes after 5 of the 17 ticks, with the stone still in the air. The test does not
    // fix which of the two was aimed at, hence the two possible pictures below.
    level.Level.Simulation.RemoveItemInstant(target, false);
    level.Tick(20);
    EXPECT_EQ(level.Picture(), Picture(target.X == 0 ? ". # s # # # # # #" : "s # . # # # # # #"));
    EXPECT_TRUE(targets.empty());
}

TEST(Butterfly, SettlesOverAnItemAndTakesItsHit)
{
    QuietLevel level("R # # # # # # # #", emptyPetBoard);
    level.Throw(GridItemType::Butterfly, 15, 0, PetItemType::Larva);
    // A second butterfly for the only piece must not pile up: one hit has to leave the cell
    // without an overlay. The piece survives, as the overlay takes that hit.
    level.Throw(GridItemType::Butterfly, 15, 0, PetItemType::Larva);
    level.Tick(20);
    ASSERT_TRUE(level.Level.Grid.Get(0, 0)->Overlay);
    level.Level.Simulation.AddProcessRequest({0, 0}, nullptr, GridCoordinate(0, 0), GridItemOp::Damage, {});
    level.Tick(10);
    EXPECT_FALSE(level.Level.Grid.Get(0, 0)->Overlay);
    EXPECT_EQ(level.Picture(), Picture("R # # # # # # # #"));
}

TEST(Walnut, DropsIntoTheColumnThatFacesItsThrower)
{
    const struct
    {
        const char* Rule;
        const char* Before;
        const char* After;
    } cases[] = {{"into its own column", "x x x x x x R x x", "x x x x x x ? x x"},
                 {"into the next one", "x x x x x B x x x", "x x x x x ? x x x"},
                 {"or nowhere", "x x x x x x x x B", "x x x x x x x x B"}};
    for (const auto& [rule, before, after] : cases)
    {
        QuietLevel level(before, emptyPetBoard);
        // The boards face each other turned by half, so pet column 2 looks at board column 8 - 2 =
        // 6. Column 5 still serves as the next one, while a piece in column 8 is too far away.
        level.Throw(GridItemType::Walnut, 20, 2, PetItemType::ParkActor);
        level.Tick(21);
        EXPECT_EQ(level.Picture(), Picture(after)) << rule;
    }
}

TEST(SwitcherMole, IsKnockedOutByThreeHitsAndReturnsToItsHole)
{
    QuietLevel level("R # # # # # # # #", "@ x . . . _h . . .\n. . . . . . . . .");
    // The 12 handed over here comes back at the end as o12, the mole over its hole.
    level.Level.PetBoard.OnSpawnSwitcherItem(GridItemType::Mole, {0, 0}, 0, 12);
    for (int hits = 0; hits < 3; ++hits)
    {
        // Checked before each hit, so the mole is known to be still there after the first and the
        // second.
        EXPECT_EQ(level.Picture(), Picture("? # # # # # # # #"));
        level.Level.Simulation.AddProcessRequest({0, 0}, nullptr, GridCoordinate(0, 0),
                                                 GridItemOp::AdjacentDamage, {});
        level.Tick();
    }
    level.Tick(10);
    EXPECT_EQ(level.Picture(), Picture(". # # # # # # # #"));
    EXPECT_EQ(level.PetPicture(),
              "  @  x20  .  .  .  o12_h15  .  .  .\n  .  .    .  .  .  .        .  .  .\n");
}

TEST(LockKey, WithoutALockJustLeaves)
{
    QuietLevel level("R # # # # # # # #", emptyPetBoard);
    level.Level.Simulation.ReplaceItem({0, 0}, GridItemType::LockObstacleKey, {}, {});
    // The key was put in by hand and does not fall, so the test has to report the floor to it.
    level.Level.Simulation.AddProcessRequest({0, 0}, nullptr, GridCoordinate(0, 0), GridItemOp::ReachedFloor,
                                             {});
    level.Tick(30);
    EXPECT_EQ(level.Picture(), Picture(". # # # # # # # #"));
}

TEST(LockKey, OpensItsLockFromTheFloor)
{
    QuietLevel level("# # # # R # # # #\n# # # # B # # # #\n# # # # G # # # #",
                     "@ . . . k . . . .\n. . . . . . . . .");
    level.Tick(60);
    EXPECT_EQ(level.Picture(), Picture("# # # # ? # # # #\n# # # # B # # # #\n# # # # G # # # #"));
    // Each round takes the lowest piece away, and the key sinks from row 2 to row 1 and then to
    // row 0. The lock is looked at before each removal, so it has to hold while the key is in rows
    // 2 and 1.
    for (int i = 0; i < 2; ++i)
    {
        EXPECT_EQ(level.PetPicture(), "  .  .  .  @  k  .  .  .  .\n  .  .  .  .  .  .  .  .  .\n");
        level.Level.Simulation.RemoveItemInstant({4, 0}, false);
        level.Tick(60);
    }
    EXPECT_EQ(level.Picture(), Picture("# # # # . # # # #\n# # # # . # # # #\n# # # # . # # # #"));
    level.Tick(40);
    EXPECT_TRUE(level.Level.Goals.IsLevelCompleted());
}

TEST(LockKey, OpensItsLockFromTheFloorThatItWasSetDownOn)
{
    QuietLevel level("# # # # R # # # #", "@ . . . k . . . .\n. . . . . . . . .");
    // Nothing is removed here. The key takes the place of the only piece, in row 0, and has to
    // open the lock without ever falling.
    level.Tick(200);
    EXPECT_TRUE(level.Level.Goals.IsLevelCompleted()) << level.Picture();
}

TEST(LockKey, TurnsToAPieceThatStays)
{
    QuietLevel level("# # # # R B G # #\n# # # # G Y R # #", "@ . . . k . . . .\n. . . . . . . . .");
    SwitcherSimulation& simulation = level.Level.Simulation;
    level.Tick(12);
    // Its own cell is taken, and in the next column a power-up is about to appear.
    simulation.ReplaceItem({4, 1}, GridItemType::Box, {}, {});
    simulation.ReplaceItem({4, 0}, GridItemType::Box, {}, {});
    simulation.ReplaceItem({5, 0}, GridItemType::Box, {}, {});
    // The cell is empty from here on but stays reserved for the 60 ticks until the bomb is made in
    // it, and the key must not settle there meanwhile.
    simulation.Start(simulation.RemoveItemAsync({5, 1}, {.ReserveCell = true}));
    level.Tick(60);
    simulation.CreateAndFetchItem({5, 1}, GridItemType::Bomb);
    level.Tick(10);
    // With column 4 full of boxes and (5, 1) kept for the bomb, the key ends in column 6, where it
    // replaces the G and leaves the R below.
    EXPECT_EQ(level.Picture(), Picture("# # # # x O ? # #\n# # # # x x R # #"));
}
