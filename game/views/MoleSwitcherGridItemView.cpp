/*
 * Answers each hit on a mole item with a cracking effect where the mole stands, and lets the
 * picture go once no health is left. The health is read from the item when the hit arrives, not
 * when the view is set up.
 */
#include "game/views/MoleSwitcherGridItemView.h"

#include "engine/stage/Object.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/items/MoleSwitcherGridItem.h"

namespace Vorsk::Game
{

void MoleSwitcherGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                          bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    auto& mole = dynamic_cast<Switcher::MoleSwitcherGridItem&>(item);
    Listen(mole.OnHit, [this, &mole] { OnHit(mole.Health); });
}

void MoleSwitcherGridItemView::OnHit(int health)
{
    // Without a cell there is nothing to show, so the kept view is removed at once.
    if (!IsOnBoard()) // it has found no place
        return GridView().Views.RemoveKeptAliveView(*this);
    FeelHit();
    ShowEffect(ParticleView::WalnutCrackedExplosionEffect, Owner().WorldPosition());
    if (health < 1)
        LeaveVisual();
}

} // namespace Vorsk::Game
