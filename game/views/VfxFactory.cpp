/*
 * Hands out effects from a pool for each kind and takes them back when they end. An effect is made
 * below the home, set up once, switched on for each use, and on its return switched off and put
 * below the home again. Each start also shares out the light among the equal effects that began a
 * moment before.
 */
#include "game/views/VfxFactory.h"

#include "core/Debug.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Template.h"
#include "game/views/VorskParticle.h"

#include <algorithm>
#include <string>
#include <utility>

namespace Vorsk::Game
{

namespace
{

constexpr float togetherSeconds = 0.1f;
// With eight fresh effects each shines at 4 / 8 = 0.5; with three the share is capped at 1.
constexpr float fullLights = 4; // more effects than these share what these would give

} // namespace

VfxFactory::VfxFactory(Engine::Assets& assets, Engine::Object& home)
    : _assets(assets)
    , _home(home)
{
}

Engine::Ref<VorskParticle> VfxFactory::CreateAndForget(ParticleView view, Engine::Vec3f position,
                                                       Engine::Object& parent, Engine::Vec3f rotation)
{
    Engine::Ref<VorskParticle> particle = CreateParticleSystem(view);
    if (particle)
    {
        Engine::Object& object = particle->Owner();
        object.SetWorldPosition(position);
        // Set while the effect is still below the home. Keep::World then carries the size over, so
        // the scale of the new parent doesn't change it.
        object.LocalScale = {CellSize, CellSize, 1};
        object.SetParent(parent, Engine::Keep::World);
        object.SetWorldRotation(rotation);
    }
    return particle;
}

Engine::Ref<VorskParticle> VfxFactory::CreateParticleSystem(ParticleView view)
{
    if (view == ParticleView::None)
        return {};
    Pool& pool = _pools[view];
    Engine::Ref<VorskParticle> particle = std::exchange(pool.FreshlyReleased, {});
    if (!particle && !pool.Idle.empty())
    {
        particle = pool.Idle.back();
        pool.Idle.pop_back();
    }
    // An idle entry whose effect is gone leads here too, and is replaced by a new one.
    if (!particle)
        if (VorskParticle* made = Make(view, pool, _home))
        {
            made->Setup(view, *this);
            ++pool.Made;
            particle = made;
        }
    if (particle)
    {
        // The last user may have left another scale on a pooled effect.
        particle->Owner().LocalScale = {1, 1, 1};
        particle->Owner().SetActive(true);
        ShareLight(pool, *particle);
    }
    return particle;
}

void VfxFactory::ShareLight(Pool& pool, VorskParticle& newest)
{
    // Effects dropped from this list keep the strength they were last given until they are taken
    // again.
    std::erase_if(pool.Fresh, [](const Engine::Ref<VorskParticle>& effect)
                  { return !effect || !effect->Owner().IsActiveSelf() || effect->Age() > togetherSeconds; });
    pool.Fresh.emplace_back(newest);
    const float share = std::min(fullLights / static_cast<float>(pool.Fresh.size()), 1.0f);
    for (const Engine::Ref<VorskParticle>& effect : pool.Fresh)
        effect->SetLight(share);
}

Engine::Ref<VorskParticle> VfxFactory::CreateNotPooledParticleSystem(ParticleView view,
                                                                     Engine::Object& parent)
{
    // Setup is left out, so the effect knows no factory and OnAnimate can't put it into the pool.
    return Make(view, _pools[view], parent);
}

VorskParticle* VfxFactory::Make(ParticleView view, Pool& pool, Engine::Object& parent)
{
    // A failed load is remembered, so it is logged once and not tried again on each request.
    // NukeAllEffects doesn't reset this.
    if (pool.IsMissing)
        return nullptr;
    try
    {
        if (!pool.Look)
            pool.Look = _assets.Get<Engine::Template>("game/effects/" + std::string(NameOf(view)));
    }
    catch (...)
    {
        Debug::LogException(std::current_exception());
        pool.IsMissing = true;
        return nullptr;
    }
    return &_home.Stage().Instantiate(pool.Look, parent).Get<VorskParticle>();
}

void VfxFactory::ReturnParticleSystem(VorskParticle& particle)
{
    Engine::Object& object = particle.Owner();
    // A second return would put the same effect into the pool twice, and two takers would then
    // share it.
    if (!object.IsActiveSelf() || object.IsDestroyed())
        return;
    object.SetParent(_home, Engine::Keep::World);
    object.SetActive(false);
    Pool& pool = _pools[particle.ViewType];
    if (!pool.FreshlyReleased)
        pool.FreshlyReleased = particle;
    else if (pool.Idle.size() + 1 < MaximalIdle)
        pool.Idle.emplace_back(particle);
    else
        object.Destroy();
}

void VfxFactory::PreWarm(ParticleView view, int count)
{
    // All are taken before the first goes back; otherwise one effect would be handed out again and
    // again. With three idle and a count of five, two are made.
    std::vector<Engine::Ref<VorskParticle>> taken;
    for (int i = 0; i < count; ++i)
        taken.push_back(CreateParticleSystem(view));
    for (const Engine::Ref<VorskParticle>& particle : taken)
        if (particle)
            ReturnParticleSystem(*particle);
}

void VfxFactory::NukeAllEffects()
{
    for (auto& [view, pool] : _pools)
    {
        // The slot may be empty, and then an empty entry is pushed, which the loop skips.
        pool.Idle.push_back(std::exchange(pool.FreshlyReleased, {}));
        for (const Engine::Ref<VorskParticle>& particle : pool.Idle)
            if (particle)
                particle->Owner().Destroy();
        pool.Idle.clear();
        pool.Made = 0;
    }
}

int VfxFactory::CountAll(ParticleView view) const
{
    const auto pool = _pools.find(view);
    return pool == _pools.end() ? 0 : pool->second.Made;
}

int VfxFactory::CountInactive(ParticleView view) const
{
    const auto pool = _pools.find(view);
    return pool == _pools.end()
               ? 0
               : static_cast<int>(pool->second.Idle.size()) + (pool->second.FreshlyReleased ? 1 : 0);
}

} // namespace Vorsk::Game
