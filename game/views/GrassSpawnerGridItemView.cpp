/*
 * Shows a grass spawner that loses a part with each hit and sends out an effect for each cell it
 * turns to grass. The item's health decides which parts remain, and the number of hits decides
 * which debris flies.
 */
#include "game/views/GrassSpawnerGridItemView.h"

#include "engine/stage/Object.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/items/GrassSpawnerGridItem.h"

#include <array>

namespace Vorsk::Game
{

namespace
{

// By the number of the hit.
constexpr std::array<ParticleView, Switcher::GrassSpawnerGridItem::MaxHealth> debris{
    ParticleView::GrassSpawnerTop, ParticleView::GrassSpawnerRight, ParticleView::GrassSpawnerLeft,
    ParticleView::GrassSpawnerCenterPlanks, ParticleView::GrassSpawnerRest};

} // namespace

void GrassSpawnerGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                          bool fromSim)
{
    BlockGridItemView::Initialize(item, container, fromSim);
    auto& spawner = dynamic_cast<Switcher::GrassSpawnerGridItem&>(item);
    // A spawner may start with less than full health, so its parts are matched to it before the
    // first hit.
    KeepParts(spawner.Health);
    Listen(spawner.OnHit, [this, &spawner] { OnHit(spawner.Health, spawner.HealthDiff()); });
    Listen(spawner.OnSpawnGrass, [this](Switcher::GridCoordinate cell)
           { ShowEffect(ParticleView::GrassTileSpawn, GridView().Layout().GetWorldPosition(cell)); });
}

void GrassSpawnerGridItemView::OnHit(int health, int hits)
{
    const bool isEnd = health < 1;
    FeelHit();
    PlaySound(isEnd ? Audio::AudioEvents::BlockerDestroy : Audio::AudioEvents::BlockerHit);
    // Hits count from 1 and the table from 0: the first hit takes entry 0. While health is left,
    // KeepParts both updates the parts and gives the place for the debris. The last hit uses the
    // middle of the view and leaves the parts alone.
    ShowEffect(debris.at(static_cast<std::size_t>(hits - 1)),
               isEnd ? ViewTransform->WorldPosition() : KeepParts(health));
    if (!isEnd)
        return Rattle();
    ShowEffect(ParticleView::GrassSpawnerDestroyed, ViewTransform->WorldPosition());
    LeaveVisual();
}

} // namespace Vorsk::Game
