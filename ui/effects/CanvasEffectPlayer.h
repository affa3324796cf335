#pragma once

#include "core/Random.h"
#include "engine/base/Completion.h"
#include "engine/base/Task.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "ui/effects/CanvasEffectData.h"
#include "ui/effects/CanvasParticle.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// Sends coins to their counter, and plays bursts over the interface: kit/CanvasEffectPlayer. Places are those
// of the world.
class CanvasEffectPlayer : public Engine::Component
{
public:
    CanvasVFXDictionary _vfxDictionary;
    Engine::Ref<Engine::Canvas> _canvasFront;
    Engine::Ref<Engine::Canvas> _canvasBack;
    Engine::Ref<Engine::Object> _priority; // lies above what else the canvas shows
    Engine::Ref<Shared::RewardSequenceFitter> rewardSequenceFitter;

    using Callback = std::function<void()>;

    bool IsCanvasAvailable() const { return bool(_canvasFront); }
    Shared::RewardSequenceFitter& RewardSequenceFitter() const { return *rewardSequenceFitter; }
    Engine::Object& GetFrontCanvas() const { return _canvasFront->Owner(); }
    // None when there is no such effect.
    const CanvasMovingParticleData* GetParticleData(CanvasParticleType particleType) const;

    CanvasParticle& SpawnParticle(const ParticleTemplate& particle, Engine::Vec3f startPosition,
                                  CanvasParticleRenderOrder order);
    CanvasParticle& SpawnParticleByAnchor(const ParticleTemplate& particle, Engine::Vec3f startPosition,
                                          CanvasParticleRenderOrder order)
    {
        return SpawnParticle(particle, startPosition, order); // anchors don't move it
    }
    CanvasParticle& SpawnTakeover(const ParticleTemplate& particle);
    // Goes by itself when its particles have gone.
    void SpawnAndForget(const ParticleTemplate& particle, Engine::Vec3f startPosition,
                        CanvasParticleRenderOrder order);
    // Both of its halves, as far as it has them. Raises an error when there is no such effect.
    void SpawnAndForget(CanvasParticleType particleType, Engine::Vec3f startPosition,
                        CanvasParticleRenderOrder frontOrder, CanvasParticleRenderOrder backOrder);

    // Flights end for those who await them first, then for the callback, and take their particle along.
    Engine::Task<> SpawnAndMoveParticle(const CanvasMovingParticleData& particleData,
                                        Engine::Vec3f startPosition, Engine::Vec3f endPosition,
                                        const std::string& text, Callback callback, bool priority);
    // Follows a target that moves.
    Engine::Task<> SpawnAndMoveParticle(const CanvasMovingParticleData& particleData,
                                        Engine::Vec3f startPosition, Engine::Rect& targetRect,
                                        const std::string& text, Callback callback);
    Engine::Task<> MoveParticle(CanvasParticle& particle, const CanvasMovingParticleData& particleData,
                                std::vector<Waypoint> wayPoints, Callback callback);

    // Ends all flights, and from here on every new one at once.
    void DisableAllActiveEffects();

    void Construct(Core::RandomSource& random) { _random = &random; }
    void OnUpdate() override;

private:
    struct ActiveEffectData;

    float Between(Engine::Vec2f range) const;
    CanvasParticle& Spawn(const ParticleTemplate& particle, Engine::Object& layer);
    CanvasParticle& SpawnFlying(const CanvasMovingParticleData& data, Engine::Object& layer,
                                Engine::Vec3f start, Engine::Vec3f end, const std::string& text);
    std::shared_ptr<ActiveEffectData> Prepare(CanvasParticle& particle, const CanvasMovingParticleData& data,
                                              std::vector<Waypoint> wayPoints, Callback callback) const;
    Engine::Task<> FlyAsync(std::shared_ptr<ActiveEffectData> effect);
    Engine::Task<> ForgetAsync(Engine::Ref<CanvasParticle> particle);
    static Engine::Task<> WaitAsync(std::shared_ptr<ActiveEffectData> effect);
    // Whether it has arrived.
    static bool Move(ActiveEffectData& effect, float deltaTime);
    static void End(ActiveEffectData& effect);

    Core::RandomSource* _random = nullptr;
    bool _abort = false;
    std::vector<std::shared_ptr<ActiveEffectData>> _activeEffects;
};
BOOST_DESCRIBE_STRUCT(CanvasEffectPlayer, (),
                      (_vfxDictionary, _canvasFront, _canvasBack, _priority, rewardSequenceFitter))

} // namespace Vorsk::Shared
