#include "game/views/CoinSwitcherSpawnHandle.h"

#include "core/Random.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Clip.h"
#include "game/views/GridItemView.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/simulation/SwitcherGoalsHandler.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <utility>

namespace Vorsk::Game
{

namespace
{

constexpr float shortestFlight = 0.8f; // seconds
constexpr float longestFlight = 1.2f;
constexpr float lift = 1.1f; // larger than on the board, since it is nearer
constexpr float landingSize = 0.6f;
constexpr int aboveAll = 50;

} // namespace

CoinSwitcherSpawnHandle::CoinSwitcherSpawnHandle(SwitcherGridView& board, Core::RandomSource& random,
                                                 GoalPlace goalPlace)
    : _board(board)
    , _random(random)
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
    flying.SetParent(*_board.ItemsTransform, Engine::Keep::World);
    flying.SetActive(true);
    for (Engine::Drawable* part : flying.AllInTree<Engine::Drawable>())
    {
        part->SortingLayer = ParticlesLayer;
        part->SortingOrder += aboveAll;
        part->Masking = Engine::Masking::None;
    }
    for (Engine::ClipPlayer* motion : flying.AllInTree<Engine::ClipPlayer>())
        motion->Play();

    const float seconds =
        shortestFlight + (longestFlight - shortestFlight) * static_cast<float>(_random.Sample());
    flying.LocalScale = flying.LocalScale * lift;
    Engine::ScaleTo(flying, flying.LocalScale * landingSize, seconds).Ease(Engine::Ease::InQuad);
    Engine::MoveWorldTo(flying, _goalPlace(item.Type), seconds)
        .Ease(Engine::Ease::InQuad)
        .OnComplete(
            [goals, type = item.Type, &flying]
            {
                flying.Destroy();
                goals->FinishCollection(type);
            });
}

} // namespace Vorsk::Game
