/*
 * Shows one cell of a curtain, and on the cell that counts also the badge with the missing number.
 * PostInitialize measures the whole curtain, which ShowCounter needs to place the badge and OnKill
 * to find the rail. Each collected piece flies from its cell to the badge, and the item is told
 * how long that takes. OnKill uses the latest arrival to keep a copy of the badge until the last
 * piece has landed, while the cloth is pulled up.
 */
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
// Multiplied by a random sample and added to flightSeconds, so that pieces from the same place
// need not arrive together.
constexpr float maximalDelay = 0.05f;
constexpr float startScale = 1.25f;
constexpr float scaleSeconds = 0.6f;

constexpr float openingSeconds = 0.35f;
constexpr float badgeSeconds = 0.25f; // in which it goes away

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
            // Stays 0 if OnCollectHit does not get to its end, so the item still has an answer.
            int milliseconds = 0;
            Engine::Guard([&] { milliseconds = OnCollectHit(from); });
            return milliseconds;
        }));
}

void CurtainGridItemView::PostInitialize()
{
    const Switcher::CellGrid& grid = GridView().Grid();
    // Starts from this cell and widens over every overlay with the same curtain index. Parts at
    // (2, 3), (3, 3), (2, 4) and (3, 4) give (2, 3) and (3, 4), so the badge hangs at (2.5, 3.5).
    _low = _high = _curtain->Position;
    for (int index = 0; index < grid.CellCount(); ++index)
        if (const auto* part = dynamic_cast<const Switcher::CurtainGridItem*>(grid.GetAtIndex(index).Overlay);
            part && part->Index == _curtain->Index)
        {
            _low = {std::min(_low.x, part->Position.x), std::min(_low.y, part->Position.y)};
            _high = {std::max(_high.x, part->Position.x), std::max(_high.y, part->Position.y)};
        }
}

void CurtainGridItemView::OnCounterSet(int amount)
{
    CounterText->Content = std::to_string(amount);
    // The first number brings the badge up without a punch. Only later changes make it jump.
    if (!Counter->IsActiveSelf())
        return ShowCounter();
    // A punch that still runs is ended first. Otherwise the new one would start from a scale in
    // between, and quick hits could leave the badge at a wrong size.
    Engine::FinishTweens(*Counter);
    Engine::PunchScale(*Counter, {0.15f, 0.15f, 0}, 0.25f, 4, 0.3f);
}

void CurtainGridItemView::ShowCounter()
{
    const Engine::Vec2f extent = _curtain->CurtainDimension;
    // Width adds 1 and height adds 2: an extent of (0, 0) takes entry 0, (2, 0) entry 1, (0, 2)
    // entry 2 and (2, 2) entry 3. Badges needs all four, since at() throws beyond its end.
    const CurtainBadge& badge = Badges.at((extent.x > 0 ? 1 : 0) + (extent.y > 0 ? 2 : 0));
    Badge->Picture = badge.Picture;
    CounterPiece->LocalPosition = badge.PiecePosition;
    CounterText->Owner().LocalPosition = badge.TextPosition;
    Counter->LocalScale = {badge.Scale, badge.Scale, 1};
    Counter->SetWorldPosition(GridView().TransformSwitcherCoordToWorld((_low + _high) * 0.5f));
    Counter->SetActive(true);
}

int CurtainGridItemView::OnCollectHit(Switcher::GridCoordinate from)
{
    FeelHit();
    const Engine::Vec3f start = GridView().TransformSwitcherCoordToWorld(from);
    const Engine::Vec3f end = Counter->WorldPosition();
    Engine::Object& piece = Stage().Instantiate(*CollectObject, Owner(), start);
    piece.SetParent(*GridView().ItemsTransform, Engine::Keep::World); // the curtain may open meanwhile
    piece.SetActive(true);
    const Engine::Vec3f scale = piece.LocalScale;
    piece.LocalScale = scale * startScale;
    Engine::ScaleTo(piece, scale, scaleSeconds);

    // The time grows with the distance: three units take 0.6 seconds, plus the random part.
    const float seconds = (end - start).Length() *
                          (flightSeconds + maximalDelay * static_cast<float>(Container().Random.Sample()));
    // The maximum is kept because a piece that starts later from nearby can land before one that
    // comes from afar.
    _lastArrival = std::max(_lastArrival, Clock().Now() + Engine::FrameClock::Seconds(seconds));
    // Both axes take the same time but ease differently. The piece leaves mostly upwards or
    // downwards and arrives mostly sideways, in a curve. As they end together, one of them is
    // enough to destroy the piece.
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
    if (Counter->IsActiveSelf())
    {
        // The last pieces may come from afar: the badge waits for them.
        CounterText->Content = "0";
        // Negative when the last piece has landed or none ever flew, hence the limit of 0 below.
        const auto wait = std::chrono::duration<float>(_lastArrival - Clock().Now());
        ShowEffect(ParticleView::GenericPositiveFeedbackEffect, Counter->WorldPosition());
        // A copy stays behind, because the badge itself is hidden at once. It hangs on the board's
        // items, so it does not go with this view.
        Engine::Object& badge = Stage().Instantiate(*Counter, *Counter->Parent());
        badge.SetParent(*GridView().ItemsTransform, Engine::Keep::World);
        Engine::ScaleTo(badge, 0, badgeSeconds)
            .After(std::max(wait.count(), 0.0f))
            .Ease(Engine::Ease::InBack)
            .OnComplete([&badge] { badge.Destroy(); });
    }
    Counter->SetActive(false);

    // All parts are pulled up to the same rail, so the curtain goes up as one. The view is gone before.
    Engine::Object& cloth = *ViewTransform;
    cloth.SetParent(*GridView().ItemsTransform, Engine::Keep::World);
    // Positions name the middles of cells, so half a unit more is the outer edge. With rows 3 to 4
    // the rail is at 4.5, or at 2.5 on a Zandor board, where the lower end is taken.
    const float rail = GridView().IsZandor() ? _low.y - 0.5f : _high.y + 0.5f;
    const Engine::Vec3f top =
        GridView().TransformSwitcherCoordToWorld(Engine::Vec2f{_curtain->Position.x, rail});
    Engine::MoveWorldYTo(cloth, top.y, openingSeconds).Ease(Engine::Ease::InQuad);
    Engine::ScaleYTo(cloth, 0, openingSeconds)
        .Ease(Engine::Ease::InQuad)
        .OnComplete([&cloth] { cloth.Destroy(); });
}

} // namespace Vorsk::Game
