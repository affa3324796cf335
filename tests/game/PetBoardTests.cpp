#include "LongRun.h"
#include "core/Random.h"
#include "engine/base/Record.h"
#include "game/GameTest.h"
#include "game/PlacedItems.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetItemView.h"
#include "switcher/petboard/MultiZandorItem.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/ZandorSimulation.h"

#include <array>
#include <set>
#include <string>
#include <string_view>

namespace Vorsk::Game::Testing
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::PetItemType;
using Switcher::ZandorItem;

constexpr char piecesBelow[] = R"(
    B G Y R B G Y R B
    G Y R B G Y R B G
    R B G Y R B G Y R
    Y R B G Y R B G Y
    B G Y R B G Y R B
    G Y R B G Y R B G)";

Switcher::LevelData PetLevel(std::string_view pets,
                             Switcher::ZandorModeType mode = Switcher::ZandorModeType::Save)
{
    Switcher::LevelData level = Switcher::Testing::LevelFromPicture(piecesBelow);
    level.Config->ZandorMode = true;
    level.Config->PetModeType = mode;
    level.Config->Moves = 50;
    level.PetGrid = Switcher::Testing::PetGridFromPicture(pets);
    return level;
}

} // namespace

class PetBoards : public GameTest
{
protected:
    PetBoardView& Pets() { return *flow.Stage.Root().FindInTree<PetBoardView>(); }
    Switcher::ZandorSimulation& PetSimulation() { return Pets().Simulation(); }
    const Switcher::PetGrid& Grid() { return PetSimulation().GetPetGrid(); }
    PetItemView& ViewAt(int x, int y, int slot = 0)
    {
        return *Pets().GetPetItemView(*Grid().Get(x, y)->PathItems[static_cast<std::size_t>(slot)]);
    }

    // As after a match in the first column.
    void PlayTurn()
    {
        PetSimulation().OnPlayerInput();
        PetSimulation().PieceRemoved({8, 0}, Switcher::GridColor::Red, true);
    }

    // Until nothing moves on either board.
    void Rest()
    {
        Step(6);
        int frames = 0;
        for (int quiet = 0; quiet < 20; ++quiet)
        {
            Step();
            ASSERT_LT(++frames, 1800) << "It never comes to rest.";
            if (!Simulation().IdleState().IsGridIdle() || !PetSimulation().IsIdle())
                quiet = 0;
        }
        Step(150); // what goes has gone
    }

    // Empty when every item of the pet board has its one view, and no view is left over.
    std::string FindFaultOfPetViews()
    {
        std::set<const ZandorItem*> items;
        for (int x = 0; x < Grid().Width(); ++x)
            for (int y = 0; y < Grid().Height(); ++y)
            {
                const Switcher::PetCell& cell = *Grid().Get(x, y);
                items.insert({cell.Above, cell.Below, cell.Pet});
                items.insert(cell.PathItems.begin(), cell.PathItems.end());
            }
        std::set<const ZandorItem*> shown;
        for (const PetItemView* view : Pets().ItemsTransform->AllInTree<PetItemView>())
            if (!shown.insert(&view->Item()).second)
                return view->Owner().Name + " has two views.";
        for (const ZandorItem* item : items)
        {
            if (!item || item->Type == PetItemType::BarrelSpawner ||
                item->Type == PetItemType::SnowballSpawner)
                continue;
            const auto* part = dynamic_cast<const Switcher::MultiZandorItem*>(item);
            const ZandorItem& whole = part ? part->Root() : *item;
            const std::string name(Engine::EnumName(item->Type));
            const PetItemView* view = Pets().GetPetItemView(*item);
            if (!view)
                return name + " has no view.";
            shown.erase(&whole);
            const Engine::Vec3f place = Board().Layout().GetPetGridWorldPosition(whole.Position);
            if (!view->ParentItem() && std::abs(view->Owner().WorldPosition().x - place.x) > 0.01f)
                return name + " is shown beside its place.";
        }
        return shown.empty() ? "" : std::string(Engine::EnumName((*shown.begin())->Type)) + " is left over.";
    }
};

TEST_F(PetBoards, TheFirstRescueLeadsHome)
{
    Open(4);
    Rest();
    Show("rescue-0");
    EXPECT_EQ(FindFaultOfPetViews(), "") << Switcher::Testing::Draw(Grid());
    for (int move = 1; move <= 5 && !PetSimulation().GetPlayerPetManager().PetInGoal; ++move)
    {
        const auto swaps = Switcher::FindPossibleSwaps(Simulation().Grid());
        Swipe(swaps.front().first, swaps.front().second);
        Step(30);
        Show("rescue-" + std::to_string(move));
        Rest();
    }
}

// Every kind acts, is hit and destroyed.
TEST_F(PetBoards, EveryItemPlaysItsPart)
{
    struct Part
    {
        const char* Name;
        const char* Pets;
        int Turns = 3;
        Switcher::ZandorModeType Mode = Switcher::ZandorModeType::Save;
    };
    for (const Part& part :
         {Part{"crates", ". . . . . . . . .\n@ . xRxG x=5 xBxY . x=6 . ."},
          {"big-crate", ". . . . . . . . .\n@ . XXx=5 XX . . . . ."},
          {"lock", ". . . . . . . . .\n@ . . k . . . . ."},
          {"shield", ". . . . . . . . .\n@ . sR^x . . sB^ . . ."},
          {"sticky-trap", ". . . . . . . . .\n@ . ._t . . . . . ."},
          {"snake-basket", ". . . . . . . . .\n@ . SG . . . SR . ."},
          {"totem", ". . . . . . . . .\n@ . T . TR . TB . ."},
          {"mushroom", ". . . . . . . . .\n@ . m . . . x . .", 6},
          {"big-mushroom", ". . . . . . . . .\n@ . MM MM . . . . ."},
          {"barrel", ". . . . . . . . .\n. . b . . . . . .\n@ . x . b . . . .\n. . . . . . . . .", 4},
          {"snowball", ". . . . . . . . .\n. . w . . . . . .\n@ . x . w . . . .\n. . . . . . . . .", 4},
          {"wall", ". . . W . . . . .\n. . . . . . . . .\n@ . . . . x . . .\n. . . . . . . . .", 7},
          {"mole", ". . . . . . . . .\n@ x . o_h . ._h . . .", 5},
          {"larva", ". . . . . . . . .\n@ . . L L . x . .", 4},
          {"lamp", ". . . . . . . . .\n@ . . l=5^ . . . . ."},
          {"park-actor", ". . . . . . . . .\n@ x . p^ . . x . .", 7},
          {"crate-claw", ". . . . . . . . .\n@ x . . . . . . c^", 6},
          {"pet-claw", ". . . . . . . . .\n@ . . x . C^ . . .", 5},
          {"lured", ". . . . . . . . .\n. . x . S . . . @", 3, Switcher::ZandorModeType::Lure}})
    {
        SCOPED_TRACE(part.Name);
        Open(PetLevel(part.Pets, part.Mode));
        Step(20);
        int picture = 0;
        const auto show = [&] { Show(std::string("pets-") + part.Name + "-" + std::to_string(picture++)); };
        show();
        for (int turn = 0; turn < part.Turns; ++turn)
        {
            PlayTurn();
            Step(12);
            show();
            Step(30);
            show();
            Rest();
            EXPECT_EQ(FindFaultOfPetViews(), "") << "turn " << turn;
        }
        for (int hit = 0; hit < 30; ++hit)
        {
            ZandorItem* target = nullptr;
            for (ZandorItem* item : PetSimulation().GetPetItemManager().ItemCache().GetItems())
                if (item->Type != PetItemType::Pet && item->CanBeHit() &&
                    item->Type != PetItemType::ClawSpawner)
                    target = item;
            if (!target)
                break;
            PetSimulation().Send(*target, {.Op = Switcher::PetItemOp::Damage,
                                           .InteractingCoordinate = target->GetCoordinate(),
                                           .Data = 8});
            Step(5);
            if (hit < 6)
                show();
            Rest();
            EXPECT_EQ(FindFaultOfPetViews(), "") << "hit " << hit;
        }
    }
}

} // namespace Vorsk::Game::Testing
