#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "game/views/ParticleView.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Engine
{
class Drawable;
}

namespace Vorsk::Game
{

class VfxFactory;

// The root of an effect. Played and forgotten, it goes back to its pool by itself when its time is up.
class VorskParticle : public Engine::Component
{
public:
    // For which the effect plays; 0 until somebody returns it.
    float Seconds = 1;
    // What its layers throw flies the same ways, so that a glow stays with its splinter.
    bool UseSameSeed = false;

    ParticleView ViewType = ParticleView::None;

    void Setup(ParticleView view, VfxFactory& factory);

    // On the pet board: among its items, and bouncing off what has this object layer.
    void SetupPetParticle(int layer, int sortingOrder) const;
    // It stays there when others play the effect: whoever moves one kind, moves it each time.
    void SetSortingLayerId(const std::string& sortingLayerId) const;

    // It has played to its end. Said once.
    Engine::Event<> EffectDone;

    // For how long it has been playing.
    float Age() const { return _time; }
    // From 0 to 1: what burns and shines of it is so much fainter.
    void SetLight(float strength);

    void OnActivate() override { _time = 0; }
    void OnAnimate() override;

private:
    VfxFactory* _factory = nullptr;
    float _time = 0;
    std::vector<Engine::Ref<Engine::Drawable>> _lights;
};
BOOST_DESCRIBE_STRUCT(VorskParticle, (), (Seconds, UseSameSeed))

} // namespace Vorsk::Game
