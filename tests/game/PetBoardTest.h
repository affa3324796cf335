/*
 * Gives tests a level with a pet board, ways to act on it and a check that its items and views
 * agree. A test opens a level, plays a turn or strikes an item, calls Rest until both boards are
 * still, and then asks for a fault. That order matters, because views lag behind their items while
 * something moves. The helpers look the board up anew on each call, so they follow the level
 * opened last.
 */
#pragma once

#include "engine/base/Record.h"
#include "game/GameTest.h"
#include "game/PlacedItems.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetItemView.h"
#include "game/themes/GameThemeManager.h"
#include "switcher/petboard/MultiZandorItem.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/ZandorSimulation.h"

#include <cmath>
#include <set>
#include <string>

namespace Vorsk::Game::Testing
{

// Levels with a pet board, and what stands on it.
class PetBoards : public GameTest
{
protected:
    using GameTest::GameTest;

    PetBoardView& Pets() { return *flow.Stage.Root().FindInTree<PetBoardView>(); }
    Switcher::ZandorSimulation& PetSimulation() { return Pets().Simulation(); }
    const Switcher::PetGrid& Grid() { return PetSimulation().GetPetGrid(); }
    // The slot picks one of several path items in the same cell. The item must exist and have a
    // view, as the result is dereferenced.
    PetItemView& ViewAt(int x, int y, int slot = 0)
    {
        return *Pets().GetPetItemView(*Grid().Get(x, y)->PathItems[static_cast<std::size_t>(slot)]);
    }

    void OpenInScene(const Switcher::LevelData& level)
    {
        Open(level);
        auto& themes = *flow.Stage.Root().FindInTree<GameThemeManager>();
        // The setup runs over several frames, so the task is kept and the stage stepped until it
        // is done.
        const Engine::Task<> setUp = themes.SetupTheme(*level.Config, nullptr, {}, true, false);
        while (!setUp.IsDone())
            Step();
    }

    // As after a match in the first column.
    void PlayTurn()
    {
        // The input comes first, so that the removed piece falls into the turn it opens.
        PetSimulation().OnPlayerInput();
        PetSimulation().PieceRemoved({8, 0}, Switcher::GridColor::Red, true);
    }

    // Sends the damage straight to the item at its own coordinate, without a match on the grid.
    void Strike(Switcher::ZandorItem& item, int damage)
    {
        PetSimulation().Send(item, {.Op = Switcher::PetItemOp::Damage,
                                    .InteractingCoordinate = item.GetCoordinate(),
                                    .Data = damage});
    }

    bool IsHome() { return PetSimulation().GetPlayerPetManager().PetInGoal; }

    // Until nothing moves on either board, or the level is won.
    void Rest()
    {
        Step(6);
        int frames = 0;
        // Wants quiet frames in a row. A busy frame sets the count back, and as the loop then adds
        // one, 19 more quiet frames are enough.
        for (int quiet = 0; quiet < 20 && !IsHome(); ++quiet)
        {
            Step();
            // 1800 frames are 30 seconds. The assertion leaves this method but not the test that
            // called it.
            ASSERT_LT(++frames, 1800) << "It never comes to rest.";
            if (!Simulation().IdleState().IsGridIdle() || !PetSimulation().IsIdle())
                quiet = 0;
        }
        Step(150); // what goes has gone
    }

    // Empty when every item of the pet board has its one view, and no view is left over.
    std::string FindFaultOfPetViews()
    {
        std::set<const Switcher::ZandorItem*> items;
        for (int x = 0; x < Grid().Width(); ++x)
            for (int y = 0; y < Grid().Height(); ++y)
            {
                const Switcher::PetCell& cell = *Grid().Get(x, y);
                // Empty places add a null pointer, which is skipped further down.
                items.insert({cell.Above, cell.Below, cell.Pet});
                items.insert(cell.PathItems.begin(), cell.PathItems.end());
            }
        std::set<const Switcher::ZandorItem*> shown;
        // Hidden views are ignored. A second active view of the same item fails to enter the set
        // and is reported at once.
        for (const PetItemView* view : Pets().ItemsTransform->AllInTree<PetItemView>())
            if (view->ViewTransform->IsActive() && !shown.insert(&view->Item()).second)
                return view->Owner().Name + " has two views.";
        for (const Switcher::ZandorItem* item : items)
        {
            // The spawners are expected to have no view.
            if (!item || item->Type == Switcher::PetItemType::BarrelSpawner ||
                item->Type == Switcher::PetItemType::SnowballSpawner)
                continue;
            // A large item has a part in each cell it covers, but they share the view of their
            // root. Each part must lead to that view, while place and leftovers are judged by the
            // root.
            const auto* part = dynamic_cast<const Switcher::MultiZandorItem*>(item);
            const Switcher::ZandorItem& whole = part ? part->Root() : *item;
            const std::string name(Engine::EnumName(item->Type));
            const PetItemView* view = Pets().GetPetItemView(*item);
            if (!view)
                return name + " has no view.";
            // Erasing the same root again for its next part changes nothing.
            shown.erase(&whole);
            const Engine::Vec3f place = Board().Layout().GetPetGridWorldPosition(whole.Position);
            // Compares the column alone, so a view that is off in height passes.
            const float miss = view->Owner().WorldPosition().x - place.x;
            if (std::abs(miss) > 0.12f) // mushrooms sway and sink
                return name + " in column " + std::to_string(whole.GetCoordinate().X) + " is shown " +
                       std::to_string(miss) + " beside its place.";
        }
        return shown.empty() ? "" : std::string(Engine::EnumName((*shown.begin())->Type)) + " is left over.";
    }
};

} // namespace Vorsk::Game::Testing
