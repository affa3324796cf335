/*
 * Loads and shows the ladder on a click of the bar, at the player's current level. One task in
 * _ladder covers both loading and showing, so Close can end either.
 */
#include "world/unlocks/ForeshadowLadderController.h"

#include "levels/ILevelProgressionManager.h"
#include "ui/screen/LazyPrefab.h"
#include "world/unlocks/ForeshadowBarView.h"
#include "world/unlocks/ForeshadowLadderView.h"

namespace Vorsk::World
{

ForeshadowLadderController::ForeshadowLadderController(ForeshadowBarView& bar,
                                                       Shared::LazyPrefabLoader& screens,
                                                       const Shared::ILevelProgressionManager& progression)
    : _bar(bar)
    , _screens(screens)
    , _progression(progression)
{
}

void ForeshadowLadderController::Start()
{
    _clicked = _bar.OnClicked.Connect(
        [this]
        {
            // Further clicks do nothing while the ladder is loading or being shown.
            if (_ladder.IsEmpty())
                _ladder.Start(OpenForeshadowLadder());
        });
}

Engine::Task<> ForeshadowLadderController::OpenForeshadowLadder()
{
    _opened = co_await _screens.LoadAsync<ForeshadowLadderView>();
    co_await _opened->Show(_progression.CurrentLevel(), false);
}

void ForeshadowLadderController::Close()
{
    // The task ends first, or a ladder still loading could appear after Close. _opened is empty
    // until a first load is done, hence the check before hiding.
    _ladder.End();
    if (_opened && _opened->IsLive())
        _opened->Hide();
}

} // namespace Vorsk::World
