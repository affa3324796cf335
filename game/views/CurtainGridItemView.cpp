#include "game/views/CurtainGridItemView.h"

#include "core/Random.h"
#include "core/VorskHaptics.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Text.h"
#include "engine/stage/Tween.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/CurtainGridItem.h"

#include <string>

namespace Vorsk::Game
{

namespace
{

// For each unit of the way.
constexpr float flightSeconds = 0.2f;
constexpr float maximalDelay = 0.05f;
constexpr float startScale = 1.25f;
constexpr float scaleSeconds = 0.6f;

} // namespace

void CurtainGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                     bool fromSim)
{
    TileGridItemView::Initialize(item, container, fromSim);
    auto& curtain = dynamic_cast<Switcher::CurtainGridItem&>(item);
    _curtain = &curtain;
    Listen(curtain.OnKill, [this] { OnKill(); });
    Listen(curtain.OnCounterSet, [this](int amount) { OnCounterSet(amount); });
    Keep(curtain.CurtainCollectHit.Connect(
        [this](Switcher::GridColor, Switcher::GridCoordinate from)
        {
            int milliseconds = 0;
            Engine::Guard([&] { milliseconds = OnCollectHit(from); });
            return milliseconds;
        }));
}

Engine::Vec3f CurtainGridItemView::CounterPosition() const
{
    Engine::Vec2f center = _curtain->CenterPosition;
    if (GridView().IsZandor()) // it was found before the board was turned
        center = Engine::Vec2f{static_cast<float>(GridView().Grid().Width() - 1),
                               static_cast<float>(GridView().Grid().Height() - 1)} -
                 center;
    return GridView().TransformSwitcherCoordToWorld(center);
}

void CurtainGridItemView::OnCounterSet(int amount)
{
    const Engine::Vec2f extent = _curtain->CurtainDimension;
    const float scale = extent.x > 0 && extent.y > 0 ? WideScale : NarrowScale;
    CounterText->Content = std::to_string(amount);
    Counter->SetWorldPosition(CounterPosition());
    Counter->LocalScale = {scale, scale, 1};
    if (!Counter->IsActiveSelf())
        return Counter->SetActive(true);
    Engine::FinishTweens(*Counter);
    Engine::PunchScale(*Counter, {0.15f, 0.15f, 0}, 0.25f, 4, 0.3f);
}

int CurtainGridItemView::OnCollectHit(Switcher::GridCoordinate from)
{
    FeelHit();
    const Engine::Vec3f start = GridView().TransformSwitcherCoordToWorld(from.ToVector2());
    const Engine::Vec3f end = CounterPosition();
    Engine::Object& piece = Stage().Instantiate(*CollectObject, Owner(), start);
    piece.SetActive(true);
    const Engine::Vec3f scale = piece.LocalScale;
    piece.LocalScale = scale * startScale;
    Engine::ScaleTo(piece, scale, scaleSeconds);

    const float seconds = (end - start).Length() *
                          (flightSeconds + maximalDelay * static_cast<float>(Container().Random.Sample()));
    Engine::MoveWorldXTo(piece, end.x, seconds).Ease(Engine::Ease::InSine);
    Engine::MoveWorldYTo(piece, end.y, seconds)
        .Ease(Engine::Ease::OutSine)
        .OnComplete([&piece] { piece.Destroy(); });
    return static_cast<int>(seconds * 1000);
}

void CurtainGridItemView::OnKill()
{
    Container().Haptics.MediumHaptic();
    PlaySound(Audio::AudioEvents::CurtainDestroy);
    ShowEffect(ParticleView::CloudExplosionEffect, Owner().WorldPosition());
}

} // namespace Vorsk::Game
