#include "game/views/CoinSwitcherSpawnHandle.h"

#include "core/Random.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Clip.h"
#include "game/views/AboveInterface.h"
#include "game/views/GridItemView.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "game/views/VorskParticle.h"
#include "switcher/simulation/SwitcherGoalsHandler.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <utility>

namespace Vorsk::Game
{

namespace
{

constexpr float shortestFlight = 0.8f; // seconds
constexpr float longestFlight = 1.2f;
constexpr float liftSeconds = 0.16f;
constexpr float lift = 1.24f;       // larger than on the board, since it is nearer
constexpr float landingSize = 1.1f; // as the icon
constexpr float arc = -0.9f;        // it dips before it rises

} // namespace

CoinSwitcherSpawnHandle::CoinSwitcherSpawnHandle(SwitcherGridView& board, VfxFactory& effects,
                                                 Audio::IAudioService& audio, Core::RandomSource& random,
                                                 AboveInterface& above, GoalPlace goalPlace)
    : _board(board)
    , _effects(effects)
    , _audio(audio)
    , _random(random)
    , _above(above)
    , _goalPlace(std::move(goalPlace))
{
}

void CoinSwitcherSpawnHandle::SpawnItemToBeCollected(const Switcher::GridItem& item,
                                                     const Engine::Object& picture)
{
    auto* goals = dynamic_cast<Switcher::SwitcherGoalsHandler*>(&_board.Simulation().GetGoalsHandler());
    if (!Switcher::IndirectCollection(item.Type) || !goals)
        return;
    goals->StartCollection(item.Type);

    Engine::Object& flying = _board.Stage().Instantiate(picture, *picture.Parent());
    flying.SetParent(_board.Stage().Root(), Engine::Keep::World); // takes its place in the world along
    flying.SetParent(_above.Owner(), Engine::Keep::Local);
    flying.SetActive(true);
    for (Engine::Drawable* part : flying.AllInTree<Engine::Drawable>())
        part->Masking = Engine::Masking::None;
    for (Engine::ClipPlayer* motion : flying.AllInTree<Engine::ClipPlayer>())
        motion->Play();
    const Engine::Ref<VorskParticle> trail = _effects.CreateParticleSystem(ParticleView::CollectTrail);
    if (trail)
    {
        trail->Owner().SetParent(flying, Engine::Keep::Local);
        trail->Owner().LocalPosition = {};
    }

    const float seconds =
        shortestFlight + (longestFlight - shortestFlight) * static_cast<float>(_random.Sample());
    const Engine::Vec3f size = flying.LocalScale;
    Engine::ScaleTo(flying, size * lift, liftSeconds);
    Engine::ScaleTo(flying, size * landingSize, seconds - liftSeconds)
        .After(liftSeconds)
        .Ease(Engine::Ease::InQuad);
    const Engine::Vec3f goal = _goalPlace(item.Type);
    Engine::JumpTo(flying, _above.Owner().World().Inverse().Point(goal), arc, 1, seconds)
        .Ease(Engine::Ease::InQuad)
        .OnComplete(
            [this, goals, type = item.Type, goal, trail, &flying]
            {
                if (trail)
                    _effects.ReturnParticleSystem(*trail);
                flying.Destroy();
                _effects.CreateAndForget(ParticleView::GoalHit, goal, _above.Owner());
                _audio.PlayEvent(Audio::AudioEvents::CoinCollect);
                goals->FinishCollection(type);
            });
}

} // namespace Vorsk::Game
