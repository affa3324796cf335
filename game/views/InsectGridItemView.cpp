#include "game/views/ButterflyGridItemView.h"

#include "core/Random.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/CoinSwitcherSpawnHandle.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/ButterflyGridItem.h"

namespace Vorsk::Game
{

void ButterflyGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                       bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    Listen(dynamic_cast<Switcher::ButterflyGridItem&>(item).OnHit, [this] { FlyAway(); });
}

void ButterflyGridItemView::FlyAway()
{
    FeelHit();
    PlaySound(Audio::AudioEvents::BlockerButterfly);
    ShowEffect(ParticleView::GenericPositiveFeedbackEffect, Owner().WorldPosition());
    if (GridView().IsZandor())
        return FlyOffBoard();
    Container().CoinSpawner.SpawnItemToBeCollected(Item(), *ViewTransform);
    GridView().Views.RemoveKeptAliveView(*this);
}

// To the nearer side and upwards.
void ButterflyGridItemView::FlyOffBoard()
{
    constexpr float shortestFlight = 0.6f; // seconds
    constexpr float longestFlight = 1.2f;
    Core::RandomSource& random = Container().Random;

    DisableUpdate = true;
    SetLayer(ParticlesLayer, Engine::Masking::None);
    Wings->Play();
    const int width = GridView().Grid().Width();
    const bool isOnRight = Item().Position.x > static_cast<float>(width / 2);
    const Engine::Vec2f end = GridView().Layout().GetLocalPosition(
        Engine::Vec2f{static_cast<float>(isOnRight ? width + 1 : -1),
                      Item().Position.y + 2 + static_cast<float>(Core::PickIndex(random, 3))});
    const float seconds =
        shortestFlight + (longestFlight - shortestFlight) * static_cast<float>(random.Sample());
    Engine::MoveTo(Owner(), {end.x, end.y, 0}, seconds)
        .Ease(Engine::Ease::InSine)
        .OnComplete([this] { GridView().Views.RemoveKeptAliveView(*this); });
}

} // namespace Vorsk::Game
