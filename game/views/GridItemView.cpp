#include "game/views/GridItemView.h"

#include "core/AudioService.h"
#include "core/VorskHaptics.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/SharedViewContainer.h"
#include "game/views/SwitcherGridView.h"

namespace Vorsk::Game
{

void GridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool)
{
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

void GridItemView::Wobble()
{
    constexpr float seconds = 0.15f;
    constexpr int vibrato = 80;
    Engine::Object& visual = *ViewTransform;
    Engine::KillTweens(visual);
    Engine::ShakePosition(visual, {0.1f, 0.1f, 0}, seconds, vibrato)
        .OnKill([this] { ViewTransform->LocalPosition = _restingPlace; });
    Engine::ShakeRotation(visual, {0, 0, 5}, seconds, vibrato, 90, false)
        .OnKill([this] { ViewTransform->LocalRotation = {}; });
}

void GridItemView::SetLayer(const char* layer, Engine::Masking masking)
{
    for (Engine::Drawable* picture : Owner().AllInTree<Engine::Drawable>())
    {
        picture->SortingLayer = layer;
        picture->Masking = masking;
    }
}

} // namespace Vorsk::Game
