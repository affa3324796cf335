#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Ref.h"
#include "game/views/ParticleView.h"

#include <map>
#include <vector>

namespace Engine
{
class Object;
class Template;
} // namespace Engine

namespace Vorsk::Game
{

class VorskParticle;

// Plays the short effects of a level. They are kept in a pool for each kind, so that play makes no new ones.
// An effect whose template is missing is not shown, and the answer is empty.
//
// Equal effects that begin together share their light: however many pieces burst at once, the board doesn't
// turn white.
class VfxFactory
{
public:
    // Idle effects sleep below the home.
    VfxFactory(Engine::Assets& assets, Engine::Object& home);

    // Plays once at a place in the world, and needs no further care. It moves with its parent.
    Engine::Ref<VorskParticle> CreateAndForget(ParticleView view, Engine::Vec3f position,
                                               Engine::Object& parent, Engine::Vec3f rotation = {});

    // Plays until it is returned. The taker places it.
    Engine::Ref<VorskParticle> CreateParticleSystem(ParticleView view);
    // An effect that is idle already stays so.
    void ReturnParticleSystem(VorskParticle& particle);

    // Belongs to its parent, in whose middle it plays, and never comes back here.
    Engine::Ref<VorskParticle> CreateNotPooledParticleSystem(ParticleView view, Engine::Object& parent);

    // Effects are drawn for cells that are one unit wide.
    float CellSize = 1;

    // Sees to it that so many are there.
    void PreWarm(ParticleView view, int count);
    // Begins anew: destroys all idle effects. Those that play come back when they end.
    void NukeAllEffects();

    // Effects made since the beginning, and how many of them wait for their turn.
    int CountAll(ParticleView view) const;
    int CountInactive(ParticleView view) const;
    int CountActive(ParticleView view) const { return CountAll(view) - CountInactive(view); }

private:
    static constexpr std::size_t MaximalIdle = 200;

    struct Pool
    {
        Engine::Asset<Engine::Template> Look;
        bool IsMissing = false;
        Engine::Ref<VorskParticle> FreshlyReleased; // taken first, while its memory is warm
        std::vector<Engine::Ref<VorskParticle>> Idle;
        std::vector<Engine::Ref<VorskParticle>> Fresh; // begun a moment ago
        int Made = 0;
    };

    // None when it has no template.
    VorskParticle* Make(ParticleView view, Pool& pool, Engine::Object& parent);
    static void ShareLight(Pool& pool, VorskParticle& newest);

    Engine::Assets& _assets;
    Engine::Object& _home;
    std::map<ParticleView, Pool> _pools;
};

} // namespace Vorsk::Game
