/*
 * Puts a marker on its place and, if asked, lets it walk there from the place of the stage before.
 * UpdateBar ends a running walk first, so that no two of them move the marker.
 */
#include "world/screens/EndOfContentBarView.h"

#include "engine/stage/Stage.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelRuntimeManager.h"
#include "levels/start/PlayButtonView.h"

#include <chrono>

namespace Vorsk::World
{

using namespace std::chrono_literals;

void EndOfContentBarView::UpdateBar(bool shouldAnimate)
{
    const std::int32_t stage = _progression->EndOfContentCurrentLevel();
    // The result is used as an index, so endPositions needs an entry for each value that
    // LevelsUntilPet can give.
    const auto placeOf = [](std::int32_t level)
    { return static_cast<std::size_t>(Shared::LevelRuntimeManager::LevelsUntilPet(level)); };
    _walk.End();
    PlaceAt(placeOf(shouldAnimate ? stage - 1 : stage));
    if (shouldAnimate)
        _walk.Start(WalkAsync(placeOf(stage)));
}

Engine::Task<> EndOfContentBarView::WalkAsync(std::size_t place)
{
    const bool isAtPet = place == 0;
    co_await Clock().DelayAsync(1s);
    const Engine::Tween walk = Engine::Sequence(*this)
                                   .Then(Engine::MoveTo(*bar, endPositions[place]->LocalPosition, 0.55f))
                                   .Then(Engine::ScaleTo(*bar, 1.8f, 0.25f))
                                   .Then(Engine::ScaleTo(*bar, 1, isAtPet ? 0.1f : 0.35f))
                                   .Play();
    if (!isAtPet)
        co_return;
    // 0.55 s of moving and 0.25 s of growing make 800 ms, so the button bounces when the marker is
    // largest.
    co_await Clock().DelayAsync(800ms);
    _playButton->PlayBounceAnimation();
}

} // namespace Vorsk::World
