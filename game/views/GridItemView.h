#pragma once

#include "core/audio/AudioEvents.h"
#include "engine/stage/SpriteRenderer.h"
#include "game/views/ModelView.h"
#include "game/views/ParticleView.h"
#include "game/views/SharedViewContainer.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Switcher
{
class GridItem;
}

namespace Vorsk::Game
{

class VorskParticle;

// The board's layers of pictures; those above the particles stand in Stage::SortingLayers by these names.
inline constexpr char PetBoardLayer[] = "PetBoard";             // behind the edge of the match-3 board
inline constexpr char BackgroundLayer[] = "SwitcherBackground"; // cells, their frame and what covers them
inline constexpr char ForegroundLayer[] = "SwitcherForeground"; // items
inline constexpr char OverlayLayer[] = "SwitcherOverlay";       // what lies over items
inline constexpr char ParticlesLayer[] = "SwitcherParticles";   // what flies above the board, never masked

// How one board item looks, and what it shows of its fate. It listens to its item and never changes it. The
// view's own object has the item's place on the board, which the host writes every frame; what squashes,
// wobbles and swells is the visual below it.
class GridItemView : public ModelView
{
public:
    Engine::Ref<Engine::Object> ViewTransform;
    // The main picture and its shadow, where a view has them. Hints brighten the picture.
    Engine::Ref<Engine::SpriteRenderer> Foreground;
    Engine::Ref<Engine::SpriteRenderer> Shadow;

    // A landing animates the visual, so a fall no longer stretches it.
    bool LandingJobActive = false;
    // The view moves by itself, and the host leaves it alone.
    bool DisableUpdate = false;

    // Once, when the view is made. `fromSim`: the item drops in from above. Listeners connect here; the
    // overriding method calls this one first.
    virtual void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim);
    // The view has its place. `hasOverlay`: something lies over the item.
    virtual void OnSpawn(bool /*hasOverlay*/) {}
    // All views of the starting board exist. Called once for each cell that the item covers.
    virtual void PostInitialize() {}

    virtual void OnTap() {}   // a finger comes down on the item
    virtual void OnTapUp() {} // ...and is lifted there

    // Shakes the visual for a moment, as obstacles do when they are touched.
    void Wobble();

    // A tutorial lifts the view above its dimmer, and puts it back.
    void OnTutorialHighlight() { Lift(); }
    void OnDisableTutorialHighlight() { PutBack(); }

    // Where a missile strikes it, in the world.
    virtual Engine::Vec3f MissileTargetPos() const;

    Switcher::GridItem& Item() const { return *_item; }
    SwitcherGridView& GridView() const;
    // The level tells times in ticks.
    float SecondsOf(int ticks) const;

protected:
    const SharedViewContainer& Container() const { return *_container; }
    // What the pet board has thrown has a view before it has a cell.
    bool IsOnBoard() const;

    // The sound belongs to this view.
    void PlaySound(Audio::AudioEvents event) const;
    void StopSound(Audio::AudioEvents event) const;
    // A hit is felt in the hand, but not with a pet on the board, where the hand would never rest.
    void FeelHit() const;

    // Plays an effect on the board, which outlives the view.
    void ShowEffect(ParticleView effect, Engine::Vec3f position) const;
    // An effect that plays on the view until it is returned, and ends with it.
    Engine::Ref<VorskParticle> Attach(ParticleView effect);
    void Return(Engine::Ref<VorskParticle>& effect) const;

    // As a wobble, but without leaving its place.
    void Rattle();

    // The visual shrinks away on the board. The view may go before, and needs it no more.
    void LeaveVisual() const;

    // Above the whole board, for a flight, and back among its own kind.
    void Lift() { SetLayer(ParticlesLayer, Engine::Masking::None); }
    void PutBack();

private:
    void SetLayer(const char* layer, Engine::Masking masking);

    Switcher::GridItem* _item = nullptr;
    const SharedViewContainer* _container = nullptr;
    Engine::Vec3f _restingPlace; // of the visual
};
BOOST_DESCRIBE_STRUCT(GridItemView, (), (ViewTransform, Foreground, Shadow))

} // namespace Vorsk::Game
