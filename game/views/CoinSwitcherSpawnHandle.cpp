/*
 * Flies collected items to their goals and coins to the coin counter, and keeps the counts in step
 * with what has landed. An item's flight is opened with StartCollection, listed in _flights and
 * closed by Land, which calls FinishCollection, either when the time is up or when
 * HideAllActiveFlyingCoinElements cuts it short. Coins raise RewardsInProgress at the start and
 * lower it on landing, where they are added to the rewards. Setup has to come before a level's
 * flights, as it seeds their durations and clears what is left of earlier ones.
 */
#include "game/views/CoinSwitcherSpawnHandle.h"

#include "core/ApplicationStart.h"
#include "core/audio/AudioService.h"
#include "economy/CoinRewardCalculator.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Clip.h"
#include "game/views/AboveInterface.h"
#include "game/views/GridItemView.h"
#include "game/views/PetSimulation.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "switcher/petboard/ZandorSimulationSettings.h"
#include "switcher/simulation/SwitcherGoalsHandler.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/UISpriteLookup.h"

#include <algorithm>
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

constexpr float baselineDistance = 900; // for which a coin takes the time of its effect

// The trail hangs under the picture, so it is handed back first; otherwise it would be destroyed
// along with the picture. Either may be empty.
void TakeAway(const Engine::Ref<Engine::Object>& picture, const Engine::Ref<VorskParticle>& trail,
              VfxFactory& effects)
{
    if (trail)
        effects.ReturnParticleSystem(*trail);
    if (picture)
        picture->Destroy();
}

} // namespace

CoinSwitcherSpawnHandle::CoinSwitcherSpawnHandle(SwitcherGridView& board, VfxFactory& effects,
                                                 Shared::CanvasEffectPlayer& canvasEffects,
                                                 const Shared::UISpriteLookup& sprites,
                                                 CoinRewardCalculator& rewards, Audio::IAudioService& audio,
                                                 AboveInterface& above, const Core::ApplicationStart& start,
                                                 Targets targets)
    : _board(board)
    , _effects(effects)
    , _canvasEffects(canvasEffects)
    , _sprites(sprites)
    , _rewards(rewards)
    , _audio(audio)
    , _above(above)
    , _start(start)
    , _targets(std::move(targets))
{
}

void CoinSwitcherSpawnHandle::Setup(int seed)
{
    _random = Core::MersenneTwisterRandom(seed);
    // Goals are not told of these flights. A countdown still waiting for one finds no such number
    // in Land, since the numbering goes on across levels.
    for (const Flight& flight : std::exchange(_flights, {})) // of the level before
        TakeAway(flight.Picture, flight.Trail, _effects);
}

// Null when the simulation's handler is of another kind; SpawnItemToBeCollected then does nothing.
Switcher::SwitcherGoalsHandler* CoinSwitcherSpawnHandle::Goals() const
{
    return dynamic_cast<Switcher::SwitcherGoalsHandler*>(&_board.Simulation().GetGoalsHandler());
}

// The shortest flight plus a random share of 0.4 seconds: a sample of 0.5 gives 1 second.
float CoinSwitcherSpawnHandle::FlightSeconds()
{
    return shortestFlight + (longestFlight - shortestFlight) * static_cast<float>(_random.Sample());
}

// --- What was collected

void CoinSwitcherSpawnHandle::SpawnItemToBeCollected(const Switcher::GridItem& item,
                                                     const Engine::Object& picture)
{
    if (!Switcher::IndirectCollection(item.Type) || !Goals())
        return;
    if (_start.IsTesting)
        return Goals()->Decrement(item.Type, Switcher::GridColor::None);
    Goals()->StartCollection(item.Type);

    // The copy is made under the original's parent, so that it starts with the same place and
    // size. The first move keeps its pose in the world, and the second takes those numbers over as
    // local ones under _above.
    Engine::Object& flying = _board.Stage().Instantiate(picture, *picture.Parent());
    flying.SetParent(_board.Stage().Root(), Engine::Keep::World); // takes its place in the world along
    flying.SetParent(_above.Owner(), Engine::Keep::Local);
    flying.SetActive(true);
    // Lets the copy leave the board without a mask cutting it off on the way.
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

    const float seconds = FlightSeconds();
    const Engine::Vec3f size = flying.LocalScale;
    Engine::ScaleTo(flying, size * lift, liftSeconds);
    // Begins when the lift ends and stops together with the jump: in a flight of 1 second it
    // starts at 0.16 and lasts 0.84. Even the shortest flight leaves 0.64 for it.
    Engine::ScaleTo(flying, size * landingSize, seconds - liftSeconds)
        .After(liftSeconds)
        .Ease(Engine::Ease::InQuad);
    // The goal is given in the world, but the jump works in the space of _above.
    const Engine::Vec3f goal = _above.Owner().World().Inverse().Point(_targets.Goal(item.Type));
    Engine::JumpTo(flying, goal, arc, 1, seconds).Ease(Engine::Ease::InQuad);
    _flights.push_back({++_lastFlight, item.Type, flying, trail});
    // The simulation's clock, not the tween, decides when the item counts.
    _board.Simulation().Start(CountAsync(_lastFlight, seconds));
}

Engine::Task<> CoinSwitcherSpawnHandle::CountAsync(int flight, float seconds)
{
    co_await _board.Simulation().WaitFor(seconds);
    Land(flight, true);
}

void CoinSwitcherSpawnHandle::Land(int flight, bool isSeen)
{
    // A flight that was cut short is no longer listed, so its late countdown ends here and the
    // goal is not finished twice.
    const auto landed = std::ranges::find(_flights, flight, &Flight::Number);
    if (landed == _flights.end())
        return;
    const Flight ended = *landed;
    _flights.erase(landed);
    TakeAway(ended.Picture, ended.Trail, _effects);
    if (isSeen)
    {
        const auto hit =
            _effects.CreateAndForget(ParticleView::GoalHit, _targets.Goal(ended.Type), _above.Owner());
        if (hit)
            hit->Owner().LocalScale = {_effects.CellSize, _effects.CellSize, 1}; // as on the board
        _audio.PlayEvent(Audio::AudioEvents::CoinCollect);
    }
    Goals()->FinishCollection(ended.Type);
}

void CoinSwitcherSpawnHandle::HideAllActiveFlyingCoinElements()
{
    // Each Land takes the front entry out, so the loop comes to an end. These items make no hit
    // effect and no sound, but they still count towards the goal.
    while (!_flights.empty())
        Land(_flights.front().Number, false);
    for (const Engine::Ref<Engine::Object>& coin : std::exchange(_coins, {}))
        if (coin)
            coin->Destroy(); // it is still in progress, and counts with the reward
}

// --- Coins

void CoinSwitcherSpawnHandle::SpawnCoinToBeCollected(const Switcher::GridItem& item)
{
    const auto* effect = _canvasEffects.GetParticleData(Shared::CanvasParticleType::InGameCoin);
    if (!item.IsPowerUp() || !_board.Simulation().EndSequence().IsRunning() || !effect || _start.IsTesting)
        return;
    _audio.PlayEvent(Audio::AudioEvents::CoinsFly);
    const Engine::Vec3f cell = _board.TransformSwitcherCoordToWorld(Engine::Vec2f(item.Position));
    const Engine::Vec2f start =
        Engine::Canvas::FromScreen(_board.Stage().Screen, _board.Camera->ToScreen(cell));
    const Engine::Vec3f end = _targets.Coins();
    // A copy, so that the shared effect keeps its own duration. A way of 450 halves the time, and
    // one of 1800 doubles it.
    Shared::CanvasMovingParticleData flight = *effect;
    flight.movementData.front().movementDuration *=
        (Engine::Vec2f{end.x, end.y} - start).Length() / baselineDistance;
    for (int coin = 0; coin < _rewards.GetRewardForType(item.Type); ++coin)
    {
        // Raised before the flight starts and lowered on landing, so that the number covers the
        // coins still in the air. A reward of 3 raises it by 3.
        ++_rewards.RewardsInProgress;
        // The callback runs at the end of the flight, when the locals here are gone, so it holds
        // end and landing by value.
        _canvasEffects.Start(_canvasEffects.SpawnAndMoveParticle(
            flight, {start.x, start.y, 0}, end, "",
            [this, end, landing = flight.endEffectFront]
            {
                if (landing)
                    _canvasEffects.SpawnAndForget(landing, end, Shared::CanvasParticleRenderOrder::Front);
                --_rewards.RewardsInProgress;
                _rewards.IncrementAndBounceCoinText(1);
            },
            false));
    }
}

Engine::Object& CoinSwitcherSpawnHandle::SetupFlyingItem(Engine::Vec3f position)
{
    const Engine::Vec2f start =
        Engine::Canvas::FromScreen(_board.Stage().Screen, _board.Camera->ToScreen(position));
    Shared::CanvasParticle& element = _canvasEffects.SpawnParticle(
        _canvasEffects.GetParticleData(Shared::CanvasParticleType::InGameCoin)->mainEffect,
        {start.x, start.y, 0}, Shared::CanvasParticleRenderOrder::Front);
    // In pet mode the coin's picture is replaced by a piece in the reward colour; without a pet
    // simulation the coin stays a coin.
    const auto* pets = FindPetSimulation(_board.Simulation());
    if (_isPetModeActive && pets)
        element.image->Picture = _sprites.UICouisinPiece.at(
            {Switcher::GridItemType::Piece,
             Switcher::ZandorSimulationSettings::GetRewardColor(pets->PetModeType())});
    return element.Owner();
}

// Unlike SpawnCoinToBeCollected, this does not ask for a running end sequence, and it moves the
// coins with its own tweens. They are therefore kept in _coins, where
// HideAllActiveFlyingCoinElements finds them.
void CoinSwitcherSpawnHandle::SpawnCoinToBeCollectedCelebration(const Switcher::GridItem& item,
                                                                Engine::Vec3f position)
{
    if (!item.IsPowerUp())
        return;
    for (int coin = 0; coin < _rewards.GetRewardForType(item.Type); ++coin)
    {
        ++_rewards.RewardsInProgress;
        Engine::Object& flying = SetupFlyingItem(position);
        _coins.emplace_back(flying);
        Engine::MoveWorldTo(flying, _targets.Coins(), FlightSeconds())
            .Ease(Engine::Ease::InQuad)
            .OnComplete(
                [this, &flying]
                {
                    --_rewards.RewardsInProgress;
                    _rewards.IncrementCollection();
                    // Taken off the list before the object goes, so that a later clean-up does not
                    // meet a coin that has landed.
                    std::erase(_coins, Engine::Ref<Engine::Object>(flying));
                    flying.Destroy();
                });
    }
}

} // namespace Vorsk::Game
