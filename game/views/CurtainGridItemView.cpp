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

#include <algorithm>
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

void CurtainGridItemView::OnCounterSet(int amount)
{
    CounterText->Content = std::to_string(amount);
    if (!Counter->IsActiveSelf())
        return ShowCounter();
    Engine::FinishTweens(*Counter);
    Engine::PunchScale(*Counter, {0.15f, 0.15f, 0}, 0.25f, 4, 0.3f);
}

void CurtainGridItemView::ShowCounter()
{
    const Engine::Vec2f extent = _curtain->CurtainDimension;
    const CurtainBadge& badge = Badges.at((extent.x > 0 ? 1 : 0) + (extent.y > 0 ? 2 : 0));
    Badge->Picture = badge.Picture;
    CounterPiece->LocalPosition = badge.PiecePosition;
    CounterText->Owner().LocalPosition = badge.TextPosition;
    Counter->LocalScale = {badge.Scale, badge.Scale, 1};
    Counter->SetWorldPosition(GridView().TransformSwitcherCoordToWorld(FindMiddle()));
    Counter->SetActive(true);
}

// Of the whole curtain as it hangs now: a board with pets has been turned, and sometimes mirrored, since its
// level was read.
Engine::Vec2f CurtainGridItemView::FindMiddle() const
{
    const Switcher::CellGrid& grid = GridView().Grid();
    Engine::Vec2f low = _curtain->Position;
    Engine::Vec2f high = low;
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const auto* part = dynamic_cast<const Switcher::CurtainGridItem*>(grid.GetAtIndex(index).Overlay);
        if (!part || part->Index != _curtain->Index)
            continue;
        low = {std::min(low.x, part->Position.x), std::min(low.y, part->Position.y)};
        high = {std::max(high.x, part->Position.x), std::max(high.y, part->Position.y)};
    }
    return (low + high) * 0.5f;
}

int CurtainGridItemView::OnCollectHit(Switcher::GridCoordinate from)
{
    FeelHit();
    const Engine::Vec3f start = GridView().TransformSwitcherCoordToWorld(from.ToVector2());
    const Engine::Vec3f end = Counter->WorldPosition();
    Engine::Object& piece = Stage().Instantiate(*CollectObject, Owner(), start);
    piece.SetParent(*GridView().ItemsTransform, Engine::Keep::World); // the curtain may open meanwhile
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
