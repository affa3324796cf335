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

#include <set>
#include <string>

namespace Vorsk::Game::Testing
{

namespace
{

using Switcher::PetItemType;
using Switcher::ZandorItem;

} // namespace

class PetBoards : public GameTest
{
protected:
    PetBoardView& Pets() { return *flow.Stage.Root().FindInTree<PetBoardView>(); }
    Switcher::ZandorSimulation& PetSimulation() { return Pets().Simulation(); }
    const Switcher::PetGrid& Grid() { return PetSimulation().GetPetGrid(); }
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
        EXPECT_EQ(FindFaultOfPetViews(), "");
    }
}

} // namespace Vorsk::Game::Testing
