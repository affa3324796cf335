/*
 * Runs the life of one effect: it finds the layers that give light, counts the time since
 * activation, and at the end tells its listeners and goes back to the factory that set it up.
 */
#include "game/views/VorskParticle.h"

#include "engine/stage/Object.h"
#include "engine/stage/motion/Particles.h"
#include "engine/stage/motion/Trail.h"
#include "game/views/GridItemView.h"
#include "game/views/VfxFactory.h"

namespace Vorsk::Game
{

// Meant to run once for each effect, as the lights are appended: a second call would list them
// twice.
void VorskParticle::Setup(ParticleView view, VfxFactory& factory)
{
    ViewType = view;
    _factory = &factory;
    for (Engine::ParticleSystem* layer : Owner().AllInTree<Engine::ParticleSystem>())
    {
        if (layer->Effect.Blend == Engine::Blend::Add)
            _lights.emplace_back(*layer);
        if (UseSameSeed)
            layer->SetSeed(static_cast<std::uint32_t>(Owner().Id()));
    }
    for (Engine::Trail* trail : Owner().AllInTree<Engine::Trail>())
        if (trail->Blend == Engine::Blend::Add)
            _lights.emplace_back(*trail);
}

void VorskParticle::SetupPetParticle(int layer, int sortingOrder) const
{
    constexpr int inFront = 2;
    // Layers found earlier lie further in front: with a sorting order of 10 they get 12, 11, 10
    // and so on.
    int order = sortingOrder + inFront;
    for (Engine::ParticleSystem* system : Owner().AllInTree<Engine::ParticleSystem>())
    {
        system->Effect.CollidesWith = 1u << static_cast<unsigned>(layer);
        system->SortingOrder = order--;
    }
    SetSortingLayerId(PetBoardLayer);
}

void VorskParticle::SetSortingLayerId(const std::string& sortingLayerId) const
{
    for (Engine::Drawable* part : Owner().AllInTree<Engine::Drawable>())
        part->SortingLayer = sortingLayerId;
}

void VorskParticle::SetLight(float strength)
{
    for (const Engine::Ref<Engine::Drawable>& light : _lights)
        light->Tint.a = strength;
}

void VorskParticle::OnAnimate()
{
    _time += Clock().DeltaSeconds();
    if (Seconds == 0 || _time < Seconds)
        return;
    EffectDone.Raise();
    // The effect will be used again, and its next taker must not inherit these listeners.
    EffectDone.Clear();
    if (_factory)
        _factory->ReturnParticleSystem(*this);
}

} // namespace Vorsk::Game
