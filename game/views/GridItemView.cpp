/*
 * Gives the views of board items their common behaviour: sounds, haptics, effects, shakes and
 * changes of layer. Initialize stores the item and the shared container, and nearly everything
 * else reaches the board and its services through these two, so it has to run first. The view's
 * own object carries the place on the board, while shakes and the final shrinking act on the
 * visual below it.
 */
#include "game/views/GridItemView.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/SharedViewContainer.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "game/views/VorskParticle.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/simulation/SwitcherSimulation.h"

namespace Vorsk::Game
{

namespace
{

constexpr float wobbleSeconds = 0.15f;
constexpr int wobbleVibrato = 80;

} // namespace

void GridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool)
{
    // Both are kept as plain pointers and must outlive the view. The resting place is read now,
    // before any shake can have moved the visual.
    _item = &item;
    _container = &container;
    _restingPlace = ViewTransform->LocalPosition;
}

Engine::Vec3f GridItemView::MissileTargetPos() const
{
    return Owner().WorldPosition();
}

SwitcherGridView& GridItemView::GridView() const
{
    return _container->GridView;
}

bool GridItemView::IsOnBoard() const
{
    // The cell at the item's position may hold something else, so finding a cell is not enough: it
    // must name this very item, as its item or as its overlay.
    const Switcher::GridCell* cell = GridView().Grid().Get(Switcher::ToGridCoord(_item->Position));
    return cell && (cell->Item == _item || cell->Overlay == _item);
}

float GridItemView::SecondsOf(int ticks) const
{
    // With a fixed step of 0.02 seconds, for instance, 15 ticks make 0.3 seconds.
    return static_cast<float>(ticks) * GridView().Simulation().GetSettings().FixedDeltaTime;
}

void GridItemView::PlaySound(Audio::AudioEvents event) const
{
    _container->Audio.PlayEvent(event, Owner().Id());
}

void GridItemView::StopSound(Audio::AudioEvents event) const
{
    _container->Audio.StopEvent(event, Owner().Id());
}

void GridItemView::FeelHit() const
{
    if (!GridView().IsZandor())
        _container->Haptics.LightHaptic();
}

void GridItemView::ShowEffect(ParticleView effect, Engine::Vec3f position) const
{
    _container->VfxFactory.CreateAndForget(effect, position, *GridView().ItemsTransform);
}

Engine::Ref<VorskParticle> GridItemView::Attach(ParticleView effect)
{
    // The factory may give no effect, and then the caller gets an empty reference.
    Engine::Ref<VorskParticle> particle = _container->VfxFactory.CreateParticleSystem(effect);
    if (particle)
    {
        particle->Owner().SetParent(Owner(), Engine::Keep::Local);
        particle->Owner().LocalPosition = {};
        particle->Owner().LocalRotation = {};
    }
    return particle;
}

void GridItemView::Return(Engine::Ref<VorskParticle>& effect) const
{
    // One that has ended by itself may belong to another view by now.
    if (effect && effect->Owner().IsBelow(Owner()))
        _container->VfxFactory.ReturnParticleSystem(*effect);
    // Emptied in either case, so a second call with the same reference does nothing.
    effect = {};
}

void GridItemView::Wobble()
{
    // Rattle comes first because it finishes the tweens on the visual. Called later, it would end
    // the position shake that has just begun.
    Rattle();
    // The reset hangs on OnKill, so a shake that is cut short doesn't leave the visual beside its
    // place.
    Engine::ShakePosition(*ViewTransform, {0.1f, 0.1f, 0}, wobbleSeconds, wobbleVibrato)
        .OnKill([this] { ViewTransform->LocalPosition = _restingPlace; });
}

void GridItemView::Rattle()
{
    // An earlier shake is brought to its end first, so that two never add up on the same visual.
    Engine::FinishTweens(*ViewTransform);
    Engine::ShakeRotation(*ViewTransform, {0, 0, 5}, wobbleSeconds, wobbleVibrato, 90, false)
        .OnKill([this] { ViewTransform->LocalRotation = {}; });
}

void GridItemView::LeaveVisual() const
{
    Engine::Object& visual = *ViewTransform;
    Engine::KillTweens(visual); // before it has another place
    visual.SetParent(*GridView().ItemsTransform, Engine::Keep::World);
    // The callback holds the visual and not the view, which may be gone when the shrinking ends.
    ShrinkAway(visual).OnComplete([&visual] { visual.Destroy(); });
}

void GridItemView::PutBack()
{
    SetLayer(_item->HasItemAttribute(Switcher::GridItemType::Overlay) ? OverlayLayer : ForegroundLayer,
             Engine::Masking::Inside);
}

void GridItemView::SetLayer(const char* layer, Engine::Masking masking)
{
    // Goes through the whole tree, so shadows, health states and attached effects change layer
    // along with the main picture.
    for (Engine::Drawable* picture : Owner().AllInTree<Engine::Drawable>())
    {
        picture->SortingLayer = layer;
        picture->Masking = masking;
    }
}

} // namespace Vorsk::Game
