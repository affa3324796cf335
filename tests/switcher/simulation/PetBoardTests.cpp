#include "core/Random.h"
#include "switcher/BoardPicture.h"
#include "switcher/TestLevel.h"
#include "switcher/board/DefaultMatcher.h"
#include "switcher/items/ButterflyGridItem.h"
#include "switcher/items/GridItemFactory.h"
#include "switcher/items/IPetInteractionContext.h"
#include "switcher/items/LevelBoard.h"
#include "switcher/items/LineBlastGridItem.h"
#include "switcher/items/MissileGridItem.h"
#include "switcher/items/PetItemType.h"
#include "switcher/items/WalnutGridItem.h"
#include "switcher/simulation/IPetBoard.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

// What match-3 items do with the pet board, which is a list of items here.
namespace Vorsk::Switcher
{

class ZandorItem
{
public:
    GridCoordinate Cell;
    bool HangsAbove = false;
    bool IsShield = false;
    bool IsGone = false;
};

} // namespace Vorsk::Switcher

using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::LevelFromPicture;
using Vorsk::Switcher::Testing::Picture;

namespace
{

struct FakePetBoard final : IPetBoard, IPetInteractionContext
{
    void Tick(FixedTime) override {}
    void PieceRemoved(GridCoordinate, GridColor, bool) override {}
    void OnPlayerInput() override {}
    IPetInteractionContext& GetInteractionContext() override { return *this; }
    bool IsIdleIgnorePending() const override { return true; }
    void SetPetSortOrder(int) override {}

    int GetWidth() const override { return 9; }
    int GetHeight() const override { return 4; }
    int GetBoosterDamage() const override { return 5; }
    void DealDamageToCell(GridCoordinate cell, PetHit hit, GridItem&, std::function<void()> onDamage) override
    {
        if (!IsInsideGrid(cell))
            return;
        Notes += cell.ToString() + (hit.AffectAll ? "* " : " ");
        if (onDamage)
            onDamage();
    }
    PetCellContent GetCellContent(GridCoordinate cell) const override
    {
        PetCellContent content;
        for (const ZandorItem& item : Items)
            if (item.Cell == cell)
            {
                content.HasGroundItem |= !item.HangsAbove;
                content.HasAboveItem |= item.HangsAbove;
                content.HasShield |= item.IsShield;
            }
        return content;
    }
    ZandorItem* ShieldInColumn(GridCoordinate cell) const override
    {
        const auto shield = std::ranges::find_if(Items, [cell](const ZandorItem& item)
                                                 { return item.IsShield && item.Cell.X == cell.X; });
        return shield == Items.end() ? nullptr : const_cast<ZandorItem*>(&*shield);
    }
    void RegisterIntent(GridItem&) override { ++Intents; }
    void RemoveIntentItem(GridItem&) override { --Intents; }
    ZandorItem* GetMissileTarget(GridItemType) override
    {
        const auto target = std::ranges::find_if(Items, [](const ZandorItem& item)
                                                 { return !item.HangsAbove && !item.IsGone; });
        return target == Items.end() ? nullptr : &*target;
    }
    void ClearBookkeeping(ZandorItem&) override {}
    void DamageMissileTarget(ZandorItem& target) override
    {
        Notes += "missile" + target.Cell.ToString() + " ";
    }
    bool CanMissileHit(const ZandorItem& target) const override { return !target.IsGone; }
    bool IsShield(const ZandorItem& item) const override { return item.IsShield; }
    Engine::Vec2f GetPosition(const ZandorItem& item) const override { return item.Cell.ToVector2(); }
    void OpenLock(ZandorItem& lock) override { Notes += "open" + lock.Cell.ToString() + " "; }
    void ReturnMole(int health) override { Notes += "mole" + std::to_string(health) + " "; }

    std::vector<ZandorItem> Items;
    std::string Notes;
    int Intents = 0;
};

struct PetLevel
{
    explicit PetLevel(std::string_view picture, std::vector<ZandorItem> items = {})
        : Data(LevelFromPicture(picture))
        , Grid(BuildBoard(*Data.Grid, Factory))
    {
        PetBoard.Items = std::move(items);
        for (int index = 0; index < Grid.CellCount(); ++index)
            if (GridItem*& item = Grid.GetAtIndex(index).Item; item && item->Type == GridItemType::SafeSpace)
                item = nullptr;
    }

    void Tick(int count = 1)
    {
        for (int i = 0; i < count; ++i)
        {
            ++Time.TickCount;
            Simulation.Tick(Input, Time);
        }
    }

    void Throw(GridItemType type, int ticks, int petColumn = 0, PetItemType thrower = PetItemType::Mole,
               ZandorItem* creator = nullptr)
    {
        const GridCoordinate from(petColumn, 3);
        PetBoard.SpawnSwitcherItem.Raise(type, from, 0,
                                         GridItemSpawnFromPetData{creator, thrower, ticks, from});
    }

    std::string Picture() const { return Testing::Draw(Grid); }
    int Count(char sign) const { return static_cast<int>(std::ranges::count(Picture(), sign)); }

    LevelData Data;
    FakePetBoard PetBoard;
    ItemStore Store;
    GridItemFactory Factory{Store};
    CellGrid Grid;
    Vorsk::Core::MersenneTwisterRandom Random{25};
    SwitcherSimulationSettings Settings{Testing::slowValues};
    SwitcherMoves Moves{20};
    SwitcherGoalsHandler Goals{{{GridItemType::Piece, GridColor::Red, 1000}}, Moves};
    DefaultMatcher Matcher;
    Engine::FrameClock Clock;
    UserInput Input;
    SwitcherSimulation Simulation{{Grid, *Data.SpawnerGrid, Factory, Random, Settings, Moves, Goals, Matcher,
                                   Clock, *Data.Config, *Data.TutorialConfig, &PetBoard}};
    FixedTime Time{.FixedDeltaTime = Settings.FixedDeltaTime};
};

} // namespace

TEST(ThrownItems, LandInThePlaceOfDifferentPieces)
{
    PetLevel level("R x B\nO x x");
    level.Throw(GridItemType::Stone, 17);
    level.Throw(GridItemType::Stone, 17);
    level.Throw(GridItemType::Stone, 17);
    level.Tick(16);
    EXPECT_EQ(level.Count('s'), 0);
    level.Tick(2);
    EXPECT_EQ(level.Picture(), Picture("s x s\nO x x")) << "the third stone found no piece";
}

TEST(ThrownItems, TurnToAnotherPieceWhenTheirsHasGone)
{
    PetLevel level("R # B");
    level.Throw(GridItemType::Stone, 17);
    level.Tick(5);
    const GridCoordinate target = *level.Simulation.GetSpecialItemRegisters().ButterflyActiveTargets.begin();
    level.Simulation.RemoveItemInstant(target, false);
    level.Tick(20);
    EXPECT_EQ(level.Picture(), Picture(target.X == 0 ? ". # s" : "s # ."));
    EXPECT_TRUE(level.Simulation.GetSpecialItemRegisters().ButterflyActiveTargets.empty());
}

TEST(Butterfly, SettlesOverAnItemAndTakesItsHit)
{
    PetLevel level("R # #");
    level.Throw(GridItemType::Butterfly, 15, 0, PetItemType::Larva);
    level.Throw(GridItemType::Butterfly, 15, 0, PetItemType::Larva);
    level.Tick(20);
    ASSERT_TRUE(level.Grid.Get(0, 0)->Overlay);
    level.Simulation.AddProcessRequest({0, 0}, nullptr, GridCoordinate(0, 0), GridItemOp::Damage, {});
    level.Tick(10);
    EXPECT_FALSE(level.Grid.Get(0, 0)->Overlay);
    EXPECT_EQ(level.Picture(), Picture("R # #"));
}

TEST(Walnut, DropsIntoTheColumnThatFacesItsThrower)
{
    const struct
    {
        const char* Rule;
        const char* Before;
        const char* After;
    } cases[] = {
        {"into its own column", "x R x x", "x ? x x"},
        {"into the next one", "B x x x", "? x x x"},
        {"or nowhere", "x x x B", "x x x B"},
    };
    for (const auto& [rule, before, after] : cases)
    {
        PetLevel level(before);
        level.Throw(GridItemType::Walnut, 20, 2, PetItemType::ParkActor);
        level.Tick(21);
        EXPECT_EQ(level.Picture(), Picture(after)) << rule;
    }
}

TEST(LockKey, OpensItsLockFromTheFloor)
{
    PetLevel level("R # #\nB # #\nG # #", {{{2, 0}}});
    level.Throw(GridItemType::LockObstacleKey, 20, 0, PetItemType::LockObstacle, &level.PetBoard.Items[0]);
    level.Tick(22);
    EXPECT_EQ(level.Picture(), Picture("? # #\nB # #\nG # #"));
    for (int i = 0; i < 2; ++i)
    {
        level.Simulation.AddProcessRequest({0, 0}, nullptr, GridCoordinate(0, 0), GridItemOp::Damage, {});
        EXPECT_EQ(level.PetBoard.Notes, "");
        level.Tick(30);
    }
    EXPECT_EQ(level.Picture(), Picture(". # #\n. # #\n. # #"));
    EXPECT_EQ(level.PetBoard.Notes, "open(2, 0) ");
}

TEST(LockKey, WithoutALockJustLeaves)
{
    PetLevel level("R");
    level.Grid.Get(0, 0)->Item = &level.Factory.Create(GridItemType::LockObstacleKey, GridColor::None, {});
    level.Simulation.AddProcessRequest({0, 0}, nullptr, GridCoordinate(0, 0), GridItemOp::ReachedFloor, {});
    level.Tick(30);
    EXPECT_EQ(level.Picture(), Picture("."));
    EXPECT_EQ(level.PetBoard.Notes, "");
}

TEST(Mole, ReturnsToThePetBoardWithItsHealth)
{
    PetLevel level("R");
    level.PetBoard.SpawnSwitcherItem.Raise(GridItemType::Mole, {0, 0}, 0, 12);
    EXPECT_EQ(level.Picture(), Picture("?"));
    for (int i = 0; i < 3; ++i)
    {
        level.Simulation.AddProcessRequest({0, 0}, nullptr, GridCoordinate(0, 0), GridItemOp::AdjacentDamage,
                                           {});
        level.Tick();
    }
    level.Tick(10);
    EXPECT_EQ(level.Picture(), Picture("."));
    EXPECT_EQ(level.PetBoard.Notes, "mole12 ");
}

TEST(Bomb, ReachesThePetBoardBelowTheBottomRow)
{
    PetLevel level("R B R B O B R B R\nB R B R # R B R B\nB R B R # R B R B", {{{3, 2}, true, true}});
    level.Input.Tap({4, 2});
    level.Tick(10);
    EXPECT_EQ(level.PetBoard.Notes, "") << "too far up";
    PetLevel lower("B R B R O R B R B", {{{3, 2}, true, true}});
    lower.Input.Tap({4, 0});
    lower.Tick(10);
    EXPECT_EQ(lower.PetBoard.Notes, "(4, 0) (5, 0) (4, 1) (5, 1) (6, 1) (2, 1) (6, 0) (2, 0) ")
        << "a shield guards column 3";
}

TEST(LineBlast, StrikesTheFirstPetItemInItsColumn)
{
    const struct
    {
        const char* Rule;
        ZandorItem Item;
        bool IsHit;
    } cases[] = {
        {"on the path", {{4, 1}}, true},
        {"above it", {{4, 1}, true}, true},
        {"a shield", {{4, 1}, true, true}, false},
    };
    int plainTick = 0;
    for (const auto& [rule, item, isHit] : cases)
    {
        PetLevel level("B R B R | R B R B", {item, {{4, 3}}});
        auto& lineBlast = dynamic_cast<LineBlastGridItem&>(*level.Grid.GetItem({4, 0}));
        std::string drawn;
        std::string ends;
        int tick = 0;
        const auto draw = lineBlast.SpawnLineBlasts.Connect(
            [&](Engine::Vec2f, DirectionBlast& ray)
            {
                drawn += ray.GetDirection().y > 0 ? 'u' : 'd';
                return static_cast<int>(drawn.size());
            });
        const auto end = lineBlast.DestroySingleBlast.Connect(
            [&](int index, bool hit)
            {
                ends += std::to_string(index) + (hit ? "hit" : "shield");
                tick = level.Time.TickCount;
            });
        level.Input.Tap({4, 0});
        level.Tick(60);
        EXPECT_EQ(level.PetBoard.Notes, "(4, 1)* ") << rule;
        EXPECT_EQ(drawn, "ud");
        EXPECT_EQ(ends, isHit ? "2hit" : "2shield") << "reported for the ray that runs down the board";
        EXPECT_EQ(level.PetBoard.Intents, 0);
        if (plainTick == 0)
            plainTick = tick;
        EXPECT_EQ(tick - plainTick, item.HangsAbove && !item.IsShield ? 6 : 0) << rule;
    }
}

TEST(Missile, FliesToThePetBoard)
{
    const struct
    {
        const char* Rule;
        std::vector<ZandorItem> Items;
        const char* Notes;
    } cases[] = {
        {"to what blocks the pet", {{{6, 1}}}, "missile(6, 1) "},
        {"into the shield over it", {{{6, 1}}, {{6, 3}, true, true}}, ""},
        {"or away, and the pet does not wait for it", {}, ""},
    };
    for (const auto& [rule, items, notes] : cases)
    {
        PetLevel level("B R B R M R B R B", items);
        auto& missile = dynamic_cast<MissileGridItem&>(*level.Grid.GetItem({4, 0}));
        int strikes = 0;
        const auto strike = missile.PetMissileTargetHit.Connect([&] { ++strikes; });
        level.Input.Tap({4, 0});
        level.Tick();
        EXPECT_EQ(level.PetBoard.Intents, 1);
        level.Tick(100);
        EXPECT_EQ(level.PetBoard.Notes, notes) << rule;
        EXPECT_EQ(strikes, items.empty() ? 0 : 1) << rule;
        EXPECT_EQ(level.PetBoard.Intents, 0) << rule;
    }
}

TEST(Missile, CarriesALineBlastAlongThePetsRow)
{
    PetLevel level("B R B R M - B R B", {{{2, 1}}, {{6, 1}}, {{7, 2}}});
    level.Input.Swipe({4, 0}, {5, 0});
    level.Tick(150);
    EXPECT_EQ(level.PetBoard.Notes, "missile(2, 1) (6, 1) ");
    EXPECT_EQ(level.PetBoard.Intents, 0);
}
