#include "game/views/PowerUpGridItemView.h"

#include "game/views/SwitcherGridView.h"
#include "switcher/items/MissileGridItem.h"
#include "switcher/items/PowerUpGridItem.h"

namespace Vorsk::Game
{

void PowerUpGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                     bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    Listen(dynamic_cast<Switcher::PowerUpGridItem&>(item).KillItem, [this] { Kill(); });
    if (auto* missile = dynamic_cast<Switcher::MissileGridItem*>(&item)) // its flight ends otherwise
        Listen(missile->Celebrate, [this](bool) { Kill(); });
}

void PowerUpGridItemView::Kill()
{
    GridView().Views.RemoveKeptAliveView(*this);
}

} // namespace Vorsk::Game
