#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/motion/Clip.h"
#include "people/pets/PetAnimator.h"
#include "people/pets/PetColorPattern.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

enum class PedestalColor : std::int32_t
{
    None = 0,
    Red = 1,
    Blue = 2
};
BOOST_DESCRIBE_ENUM(PedestalColor, None, Red, Blue)

// A pet in the world: people/pets/Cat and people/pets/Dog. It looks to the right; its place is the ground
// between its feet.
class PetView : public Engine::Component
{
public:
    Engine::Ref<PetAnimator> Animator;
    Engine::Ref<Shared::PetColorPattern> ColorPattern;
    Engine::Ref<Engine::Object> Visual; // the figure with all that belongs to its body
    Engine::Ref<Engine::SpriteRenderer> RedPedestal;
    Engine::Ref<Engine::SpriteRenderer> BluePedestal;
    Engine::Ref<Engine::ClipPlayer> Clips;
    Engine::Asset<Engine::Clip> ShowPedestal;
    Engine::Asset<Engine::Clip> HidePedestal;
    // What the pet's board does to it. Whoever does it switches them on and off.
    Engine::Ref<Engine::Object> Frozen;
    Engine::Ref<Engine::Object> Stunned;
    Engine::Ref<Engine::Object> BarrelHit;
    Engine::Ref<Engine::SpriteRenderer> FleeEffect;

    PetAnimator& GetAnimator() const { return *Animator; }
    Shared::PetColorPattern& PetColorPattern() const { return *ColorPattern; }
    Engine::Object& PetVisual() const { return *Visual; }
    Engine::Object& PetFrozen() const { return *Frozen; }
    Engine::Object& PetStunned() const { return *Stunned; }
    Engine::Object& PetBarrelHit() const { return *BarrelHit; }

    // Steps onto a pedestal. While one is showing, any colour takes it away again.
    Engine::Task<> ActivePedestal(PedestalColor color);

private:
    int _order = -1; // in which the pet was drawn before it stood on a pedestal
    bool _isOnPedestal = false;
};
BOOST_DESCRIBE_STRUCT(PetView, (),
                      (Animator, ColorPattern, Visual, RedPedestal, BluePedestal, Clips, ShowPedestal,
                       HidePedestal, Frozen, Stunned, BarrelHit, FleeEffect))

} // namespace Vorsk::Shared
