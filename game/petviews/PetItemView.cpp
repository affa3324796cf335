#include "game/petviews/PetItemView.h"

#include "core/Debug.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Object.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Tween.h"
#include "engine/stage/motion/Clip.h"
#include "engine/stage/motion/Skeleton.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetViewUserInterface.h"
#include "game/views/GridItemView.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "game/views/VorskParticle.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/ZandorItem.h"
#include "switcher/petboard/ZandorSimulation.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>

namespace Vorsk::Game
{

namespace
{

constexpr int firstRowLayer = 8;
constexpr int stackStep = 5;
constexpr float fallSeconds = 0.25f;
constexpr std::chrono::milliseconds colliderPause{750};
constexpr float healthStaysSeconds = 0.5f;
constexpr char glowingMaterial[] = "Main";

} // namespace

int GetObjectLayerOfPetRow(float row)
{
    return firstRowLayer + std::clamp(static_cast<int>(row), 0, Switcher::PetGrid::MaxHeight - 1);
}

void PetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    _item = &item;
    _container = &container;
    _visualPlace = ViewTransform->LocalPosition;
    for (Engine::Drawable* picture : Owner().AllInTree<Engine::Drawable>())
        _pictures.emplace_back(*picture, picture->SortingOrder);
    if (BoxCollider)
        BoxCollider->Layer = GetObjectLayerOfPetRow(item.Position.y);
    if (UserInterface)
        UserInterface->Initialize(*_board->Interface,
                                  _board->Simulation().PetModeType() == Switcher::ZandorModeType::Lure);
}

void PetItemView::SetSortOrder(int value)
{
    _sortOrder = value;
    for (const auto& [picture, order] : _pictures)
        if (picture)
            picture->SortingOrder = value + SortOrderOffset + order;
}

Engine::Vec3f PetItemView::Lag() const
{
    return _parentItem ? Engine::Vec3f{} : Owner().LocalPosition - _restingPlace;
}

// --- Stacks

Engine::Object& PetItemView::StackAnchor(std::size_t index) const
{
    return *StackAnchors.at(index);
}

std::size_t PetItemView::GetAnchorIndex(Switcher::GridCoordinate cell) const
{
    const Switcher::GridCoordinate own = _item->GetCoordinate();
    const auto distance = static_cast<std::size_t>(std::abs(cell.X - own.X) + std::abs(cell.Y - own.Y));
    return std::min(distance, StackAnchors.size() - 1);
}

void PetItemView::Stack(PetItemView& view, std::size_t index)
{
    Engine::Object& object = view.Owner();
    Engine::KillTweens(object);
    view.ToggleShadow(false);
    object.LocalPosition = {};
    object.LocalScale = {1, 1, 1};
    view.SetSortOrder(_sortOrder + stackStep);
    object.SetParent(StackAnchor(index), Engine::Keep::Local);
    view._parentItem = *this;
    _stackedItems.at(index).emplace_back(view);
}

void PetItemView::PullUp(PetItemView& view)
{
    const Engine::Vec3f place = view.Owner().WorldPosition();
    Stack(view, 0);
    view.Owner().SetWorldPosition(place);
    view.Owner().LocalPosition.y = 0; // the anchor may be on its way up or down
    Engine::MoveTo(view.Owner(), {}, PullSeconds);
}

void PetItemView::Unstack()
{
    if (_parentItem)
        _parentItem->RemoveFromStack(*this);
    for (std::size_t index = 0; index < _stackedItems.size(); ++index)
        HandDown(index, true, true);
    _parentItem = {};
}

void PetItemView::UnstackAtIndex(std::size_t index)
{
    HandDown(index, false, true);
}

void PetItemView::HandDown(std::size_t index, bool lowersOrder, bool falls)
{
    for (const Engine::Ref<PetItemView>& view : std::exchange(_stackedItems.at(index), {}))
    {
        if (!view)
            continue;
        view->_parentItem = _parentItem;
        if (_parentItem)
        {
            const std::size_t place = std::min(index, _parentItem->StackAnchors.size() - 1);
            _parentItem->_stackedItems[place].push_back(view);
            view->Owner().SetParent(_parentItem->StackAnchor(place), Engine::Keep::World);
        }
        else
            view->Owner().SetParent(*_board->ItemsTransform, Engine::Keep::World);
        if (lowersOrder)
            view->SortOrderCorrection();
        if (!falls)
            continue;
        view->FallDown(_parentItem ? Engine::Vec3f{} : view->_restingPlace);
        view->ToggleShadow(!_parentItem);
    }
}

void PetItemView::RemoveFromStack(const PetItemView& view)
{
    for (auto& stack : _stackedItems)
        if (const auto found = std::ranges::find(stack, &view, &Engine::Ref<PetItemView>::Get);
            found != stack.end())
        {
            stack.erase(found);
            return;
        }
    Debug::LogError("Error trying to remove PetView from wrong parent " + view.Owner().Name);
}

void PetItemView::SortOrderCorrection()
{
    for (const auto& stack : _stackedItems)
        for (const Engine::Ref<PetItemView>& view : stack)
            if (view)
                view->SortOrderCorrection();
    SetSortOrder(_sortOrder - stackStep);
}

void PetItemView::FallDown(Engine::Vec3f place)
{
    if (BoxCollider)
        BoxCollider->SetActive(false);
    Engine::KillTweens(Owner());
    Engine::MoveTo(Owner(), place, fallSeconds).OnComplete([this] { Start(ResetColliderAsync()); });
}

// What bursts below it has flown off by then.
Engine::Task<> PetItemView::ResetColliderAsync()
{
    co_await Clock().DelayAsync(colliderPause);
    if (BoxCollider)
        BoxCollider->SetActive(true);
}

void PetItemView::ToggleShadow(bool isShown) const
{
    if (Shadow)
        Shadow->SetActive(isShown);
}

// --- What it shows

void PetItemView::SetAwake(bool isAwake)
{
    auto* clips = Owner().Find<Engine::ClipPlayer>();
    if (_isAwake == isAwake || !clips)
        return;
    _isAwake = isAwake;
    clips->Play(isAwake ? "Wake" : "Sleep");
}

void PetItemView::Bounce(float force, float duration)
{
    Engine::KillTweens(*ViewTransform);
    Engine::JumpTo(*ViewTransform, _visualPlace, force, 1, duration).Ease(Engine::Ease::OutQuad);
}

void PetItemView::PropagateBounce(float force, float duration, bool isClamped)
{
    const float next = isClamped ? std::min(duration + BounceDurationIncrement, MaxBounceDuration) : duration;
    for (const auto& stack : _stackedItems)
        for (const Engine::Ref<PetItemView>& view : stack)
            if (view)
            {
                view->Bounce(force, duration);
                view->PropagateBounce(force + BounceForceIncrement, next, isClamped);
            }
}

Engine::Vec3f PetItemView::MissileTargetPos() const
{
    return Target ? Target->WorldPosition() : Owner().WorldPosition();
}

void PetItemView::OnLateUpdate()
{
    if (UserInterface && _board)
        UserInterface->UpdatePosition(UIAnchor->WorldPosition(), *_board->Board->Camera);
}

void PetItemView::PlaySound(Audio::AudioEvents event) const
{
    _container->Audio.PlayEvent(event);
}

void PetItemView::FeelHit() const
{
    _container->Haptics.LightHaptic();
}

float PetItemView::SecondsOf(int ticks) const
{
    return static_cast<float>(ticks) * _container->GridView.Simulation().GetSettings().FixedDeltaTime;
}

Engine::Vec3f PetItemView::PlaceOf(Switcher::GridCoordinate cell) const
{
    return _container->GridView.Layout().GetPetGridLocalPosition(cell.ToVector2());
}

void PetItemView::PlayThen(const std::string& animation, const std::string& idle) const
{
    Figure->Play(animation, false);
    Figure->Queue(idle, true);
}

std::shared_ptr<Engine::TrackEntry> PetItemView::PlayIn(int ticks, const std::string& animation) const
{
    std::shared_ptr<Engine::TrackEntry> entry = Figure->Play(animation, false);
    entry->TimeScale = entry->Duration / SecondsOf(ticks);
    return entry;
}

void PetItemView::Lift()
{
    _isLifted = true;
    for (const auto& [picture, order] : _pictures)
        if (picture)
            picture->SortingLayer = ParticlesLayer;
}

Engine::Ref<VorskParticle> PetItemView::ShowEffect(ParticleView effect, Engine::Vec3f position) const
{
    return _container->VfxFactory.CreateAndForget(effect, position, *_board->ItemsTransform);
}

Engine::Ref<VorskParticle> PetItemView::ShowEffect(ParticleView effect) const
{
    return ShowEffect(effect, MissileTargetPos());
}

void PetItemView::ShowDebris(ParticleView effect) const
{
    const Engine::Ref<VorskParticle> debris = ShowEffect(effect);
    if (!debris)
        return;
    debris->SetupPetParticle(GetObjectLayerOfPetRow(_item->Position.y), _sortOrder);
    if (_isLifted)
        debris->SetSortingLayerId(ParticlesLayer);
}

void PetItemView::OnHit(int damage, int health, int maxHealth)
{
    FeelHit();
    if (UserInterface)
        UserInterface->OnHit(damage, health, maxHealth);
    if (!HitEffect.empty())
        ShowEffect(ParticleViewOf(HitEffect));
    Glow();
    BounceFromHit();
}

void PetItemView::Glow()
{
    constexpr float pictureGlow = 0.25f; // more would turn bright ones white
    const auto light = [this](float strength)
    {
        if (Figure)
            Figure->SetMaterialColor(glowingMaterial, {1 + (HitGlowColor.r - 1) * strength,
                                                       1 + (HitGlowColor.g - 1) * strength,
                                                       1 + (HitGlowColor.b - 1) * strength, 1});
        else
            for (Engine::SpriteRenderer* picture : ViewTransform->AllInTree<Engine::SpriteRenderer>())
                picture->Multiplier = 1 + pictureGlow * strength;
    };
    Engine::Tweens::Of(*this)
        .Add(*this, HitBounceDuration,
             [this, light](float progress) { light(GlowAnimationCurve.At(progress)); })
        .Ease(Engine::Ease::Linear)
        .OnComplete([light] { light(0); });
}

void PetItemView::BounceFromHit()
{
    Bounce(HitBounceForce, HitBounceDuration);
    PropagateBounce(HitBounceForce + BounceForceIncrement, HitBounceDuration + BounceDurationIncrement, true);
}

void PetItemView::Burst()
{
    FeelHit();
    PlaySound(Audio::AudioEvents::ZandorItemDestroyed);
    PropagateBounce(KillBounceForce, KillBounceDuration, false);
    if (BoxCollider)
        BoxCollider->SetActive(false);
    if (!KillEffect.empty())
        ShowDebris(ParticleViewOf(KillEffect));
}

void PetItemView::OnKill()
{
    Burst();
    Vanish();
}

void PetItemView::Vanish()
{
    ShrinkAway(*ViewTransform);
    Remove(ShrinkingSeconds);
}

void PetItemView::Remove(float seconds)
{
    if (UserInterface)
        UserInterface->Owner().Destroy(healthStaysSeconds);
    _isLeaving = true;
    Unstack();
    if (seconds > 0)
        Owner().Destroy(seconds);
    else
        Owner().Destroy();
}

} // namespace Vorsk::Game
