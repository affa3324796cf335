/*
 * Creates the level list from its template at the first opening and shows the same one again
 * later; the console's button and Start both end in Open.
 */
#include "developer/levels/LevelsListOpener.h"

#include "developer/levels/LevelTesting.h"
#include "developer/levels/TestingUILevelsList.h"
#include "engine/stage/Stage.h"

namespace Vorsk::Developer
{

LevelsListOpener::LevelsListOpener(Console::GameConsole& console, Engine::Assets& assets,
                                   Engine::Object& world, const LevelTesting& testing)
    : _assets(assets)
    , _world(world)
    , _testing(testing)
    , _button(console.RegisterButton<LevelsListOpener>("Open", {"Levels", true}, [this] { Open(); }))
{
}

void LevelsListOpener::Start()
{
    // ReturnsHome sets this flag again after a level from the list; Hide clears it.
    if (_testing.TestingUILevelsListActive)
        Open();
}

void LevelsListOpener::Open()
{
    // Hide only deactivates the list, so its buttons needn't be made again.
    if (_list)
        return _list->Owner().SetActive(true);
    Engine::Object& list =
        _world.Stage().Instantiate(_assets.Get<Engine::Template>("developer/LevelsList"), _world);
    _list = list.Get<TestingUILevelsList>();
    _list->Start(_list->FillAsync());
}

} // namespace Vorsk::Developer
