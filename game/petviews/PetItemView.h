#pragma once

#include "core/audio/AudioEvents.h"
#include "engine/base/Curve.h"
#include "engine/stage/Color.h"
#include "engine/stage/Drawable.h"
#include "game/views/ModelView.h"
#include "game/views/ParticleView.h"
#include "game/views/SharedViewContainer.h"

#include <boost/describe/class.hpp>

#include <array>
#include <cstddef>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Engine
{
class Skeleton;
class TrackEntry;
} // namespace Engine

namespace Vorsk::Switcher
{
class ZandorItem;
struct GridCoordinate;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

class PetBoardView;
class PetViewUserInterface;
class VorskParticle;

// Particles of the pet board bounce off what stands in their own row.
int GetObjectLayerOfPetRow(float row);

// How one item of the pet board looks, and what it shows of its fate. It listens to its item and never
// changes it. The view's own object has the item's place; what bounces is the visual below it.
//
// Views stand on one another like their items. A view on top is a child of an anchor of the one below and is
// drawn five orders in front of it; when the lower one goes, it comes down.
class PetItemView : public ModelView
{
public:
    // --- Set by the template

    Engine::Ref<Engine::Object> ViewTransform;
    Engine::Ref<Engine::Object> Target;   // where it is hit; none is its place
    Engine::Ref<Engine::Object> UIAnchor; // where its health shows
    std::vector<Engine::Ref<Engine::Object>> StackAnchors;
    Engine::Ref<PetViewUserInterface> UserInterface; // none for what has no health to show
    Engine::Ref<Engine::Object> Shadow;
    Engine::Ref<Engine::Object> BoxCollider;
    Engine::Ref<Engine::Skeleton> Figure; // none for what consists of pictures
    // Looks to the left, from where a pet comes that is to be saved. Others come from the right.
    Engine::Ref<Engine::Object> Face;

    int SortOrderOffset = 0; // behind or before what stands in the same cell

    std::string HitEffect; // by name; empty shows none
    std::string KillEffect;
    Engine::Color HitGlowColor{8, 8, 5, 1};
    Engine::Curve GlowAnimationCurve{{{0, 0}, {0.3f, 1}, {1, 0}}};
    float HitBounceDuration = 0.15f;
    float HitBounceForce = 0.1f;
    float KillBounceDuration = 0.25f;
    float KillBounceForce = 0.75f;
    float BounceDurationIncrement = 0.025f; // from a view to those on top of it
    float BounceForceIncrement = 0.05f;
    float MaxBounceDuration = 0.25f;

    // --- The board's part

    void Construct(PetBoardView& board) { _board = &board; }
    // Once, when the view is made. Listeners connect here; the overriding method calls this one first.
    virtual void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container);
    void SetSortOrder(int value);
    int SortOrder() const { return _sortOrder; }
    // Where it comes down to when nothing is left under it.
    void SetRestingPlace(Engine::Vec3f place) { _restingPlace = place; }
    // How far it still is from there. Nothing for what stands on another.
    Engine::Vec3f Lag() const;

    Switcher::ZandorItem& Item() const { return *_item; }
    PetBoardView& Board() const { return *_board; }

    // --- Stacks

    // Puts a view on one of the anchors.
    virtual void Stack(PetItemView& view, std::size_t index);
    // The same for what it catches, maybe from the cell before.
    void PullUp(PetItemView& view);
    static constexpr float PullSeconds = 0.12f;
    // Leaves the stack, and hands down what stands on it.
    virtual void Unstack();
    // Hands down only what stands on one anchor, which keeps its order.
    void UnstackAtIndex(std::size_t index);
    PetItemView* ParentItem() const { return _parentItem.Get(); }
    // Shrinking away: nothing can stand on it any more.
    bool IsLeaving() const { return _isLeaving; }
    // Of a large item, the anchor over one of its cells.
    std::size_t GetAnchorIndex(Switcher::GridCoordinate cell) const;
    Engine::Object& StackAnchor(std::size_t index) const;

    void ToggleShadow(bool isShown) const;

    // --- What it shows

    // Only what stops the pet now is awake and looks at it.
    virtual void SetAwake(bool isAwake);
    void Bounce(float force, float duration);
    // Of all that stands on it, higher and longer with each level.
    void PropagateBounce(float force, float duration, bool isClamped);
    // Where a missile strikes it, in the world.
    Engine::Vec3f MissileTargetPos() const;

    void OnLateUpdate() override;

protected:
    const SharedViewContainer& Container() const { return *_container; }
    void PlaySound(Audio::AudioEvents event) const;
    void FeelHit() const;
    float SecondsOf(int ticks) const;
    Engine::Vec3f PlaceOf(Switcher::GridCoordinate cell) const;

    // Reacts to the hits of an item that counts its health.
    template <class T>
    void Follow(T& item)
    {
        Listen(item.OnHit, [this, &item](int damage) { OnHit(damage, item.Health, item.MaxHealth); });
        Listen(item.OnKill, [this] { OnKill(); });
    }

    // Plays an animation to its end, then loops the other.
    void PlayThen(const std::string& animation, const std::string& idle) const;

    // Plays an animation in so many ticks, whatever it takes by itself.
    std::shared_ptr<Engine::TrackEntry> PlayIn(int ticks, const std::string& animation) const;

    // Above the match-3 board, onto which it falls.
    void Lift();

    // Plays an effect on the pet board, which outlives the view.
    Engine::Ref<VorskParticle> ShowEffect(ParticleView effect, Engine::Vec3f position) const;
    Engine::Ref<VorskParticle> ShowEffect(ParticleView effect) const;
    // The same for debris, which lies down in the item's row, or flies where the item has been lifted.
    void ShowDebris(ParticleView effect) const;

    // Health, effect, flash and bounce.
    virtual void OnHit(int damage, int health, int maxHealth);
    void Glow();
    void BounceFromHit();

    // A sound, what stands on it jumps, and debris flies.
    void Burst();
    // The end of most items: only the debris is left.
    virtual void OnKill();
    void Vanish();
    // Takes the view from the board. The health stays for a moment, and the view for so many seconds.
    void Remove(float seconds = 0);

    // `lowersOrder`: what comes down moves behind what stood below it. `falls`: it doesn't stay in the air.
    void HandDown(std::size_t index, bool lowersOrder, bool falls);

private:
    void RemoveFromStack(const PetItemView& view);
    void SortOrderCorrection();
    void FallDown(Engine::Vec3f place);
    Engine::Task<> ResetColliderAsync();

    Switcher::ZandorItem* _item = nullptr;
    const SharedViewContainer* _container = nullptr;
    PetBoardView* _board = nullptr;
    std::array<std::vector<Engine::Ref<PetItemView>>, 4> _stackedItems; // by anchor, in their order
    Engine::Ref<PetItemView> _parentItem;                               // on which it stands
    Engine::Vec3f _restingPlace;
    Engine::Vec3f _visualPlace;
    int _sortOrder = 0;
    std::vector<std::pair<Engine::Ref<Engine::Drawable>, int>> _pictures; // with their order in the view
    bool _isAwake = false;
    bool _isLifted = false;
    bool _isLeaving = false;
};
BOOST_DESCRIBE_STRUCT(PetItemView, (),
                      (ViewTransform, Target, UIAnchor, StackAnchors, UserInterface, Shadow, BoxCollider,
                       Figure, Face, SortOrderOffset, HitEffect, KillEffect, HitGlowColor, GlowAnimationCurve,
                       HitBounceDuration, HitBounceForce, KillBounceDuration, KillBounceForce,
                       BounceDurationIncrement, BounceForceIncrement, MaxBounceDuration))

} // namespace Vorsk::Game
