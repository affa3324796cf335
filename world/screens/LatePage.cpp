/*
 * Keeps a page closed until its feature is unlocked, and checks this at the start and at each
 * update of the progression. Both use the same closure, which holds page and door by reference, so
 * these must outlive the connection.
 */
#include "world/screens/LatePage.h"

#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "ui/screen/LazyPrefab.h"
#include "world/screens/MetaScreenLockedView.h"

#include <utility>

namespace Vorsk::World
{

void LatePage::Start(Engine::Object& page, Shared::LazyPrefab& door, std::function<void()> open)
{
    const auto follow = [this, &page, &door, open = std::move(open)]
    {
        if (_isOpen)
            return;
        _isOpen = _features.HasUnlocked(_feature, false);
        page.SetActive(_isOpen);
        _tasks.End(); // the door may still be on its way
        // Repeated at each update while closed, which renews the number of levels on the door.
        if (!_isOpen)
            return _tasks.Start(CloseAsync(door));
        if (_door)
            _door->Owner().Destroy();
        open();
    };
    _progressed = _progression.OnLevelProgressionUpdated.Connect(follow);
    follow();
}

Engine::Task<> LatePage::CloseAsync(Shared::LazyPrefab& door)
{
    _door = co_await door.LoadAsync<MetaScreenLockedView>();
    _door->UpdateUnlocksAtText(_features.NumLevelsUntilUnlock(_feature));
}

} // namespace Vorsk::World
