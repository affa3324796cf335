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
    Listen(dynamic_cast<Switcher::MoleSwitcherGridItem&>(item).OnHit, [this] { OnHit(); });
}

void MoleSwitcherGridItemView::OnHit()
{
    if (!IsOnBoard()) // it has found no place
        return GridView().Views.RemoveKeptAliveView(*this);
    FeelHit();
    ShowEffect(ParticleView::WalnutCrackedExplosionEffect, Owner().WorldPosition());
}

} // namespace Vorsk::Game
