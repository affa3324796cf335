/*
 * Adds the developers' tools to a game that is already built but not yet started. The console page
 * is built on the stage's root, outside the scenes, and gets a service scope whose parent is the
 * game's own. That scope is ticked with the stage, and its console and level testing are then lent
 * to the "Game" and "World" scenes as those are put together. The tools therefore have to be made
 * before the first scene opens and to live as long as scenes use them.
 */
#include "developer/DeveloperTools.h"

#include "app/Root.h"
#include "developer/SharedConsoleCommands.h"
#include "developer/bots/ServerConsole.h"
#include "developer/cheats/SwitcherCheatHandle.h"
#include "developer/cheats/SwitcherCheatUIMenu.h"
#include "developer/cheats/SwitcherCheats.h"
#include "developer/console/ConsoleInputLock.h"
#include "developer/console/ConsoleLogger.h"
#include "developer/console/GameConsoleCommands.h"
#include "developer/console/GameConsoleView.h"
#include "developer/diagnostics/AudioServiceEditor.h"
#include "developer/diagnostics/DevKeybindManager.h"
#include "developer/diagnostics/GizmoDrawer.h"
#include "developer/levels/BoosterLevelsListPanel.h"
#include "developer/levels/LevelTesting.h"
#include "developer/levels/LevelsListOpener.h"
#include "developer/levels/TestingUILevelButton.h"
#include "developer/levels/TestingUILevelsList.h"
#include "engine/base/Application.h"
#include "engine/base/Device.h"
#include "engine/net/IHttpClient.h"
#include "engine/stage/Content.h"
#include "game/hud/GameScreenView.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/LevelRuntimeManager.h"
#include "levels/start/LevelContextConfigurator.h"
#include "levels/start/PlayPopupController.h"
#include "people/IUserProfileManager.h"
#include "scenes/loading/LoadingScreen.h"

#include <memory>
#include <utility>

namespace Vorsk::Developer
{

// A sibling of the game's content folder: /opt/game/content gives /opt/game/developer-content. The
// path must not end in a slash, or parent_path() would take off only that.
std::filesystem::path ContentFolder()
{
    return Engine::ContentFolder().parent_path() / "developer-content";
}

// BuildConsole calls this before it builds the console's template, so that the components which
// the template may use are known by then.
void AddDeveloperPages(Engine::ComponentRegistry& components)
{
    components.Add<AudioServiceEditor>();
    components.Add<BoosterLevelsListPanel>();
    components.Add<Console::GameConsoleView>();
    components.Add<GizmoDrawer>();
    components.Add<PreGameBoosterItemTestingView>();
    components.Add<ServerConsole>();
    components.Add<SwitcherCheatUIMenu>();
    components.Add<TestingUILevelButton>();
    components.Add<TestingUILevelsList>();
}

namespace
{

// The template is read through the game's assets, so the game's content folder has to be one that
// holds developer/Console. Main passes ContentFolder() for that.
Engine::Object& BuildConsole(Shared::Root& root)
{
    AddDeveloperPages(root.Components());
    auto& assets = root.Services().Get<Engine::Assets>();
    return root.Stage().Build(assets.Get<Engine::Template>("developer/Console")->Root(), root.Stage().Root());
}

} // namespace

// The order of the members matters: Install runs for _services and asks for Console(), which needs
// _console, and the factory of the task board reads _board and _takePicture. _ticked comes last
// because its callback uses _services.
DeveloperTools::DeveloperTools(Shared::Root& root, Shared::Utils::TaskBoardSettings board,
                               Shared::Utils::TaskBoard::TakePicture takePicture)
    : _root(root)
    , _board(std::move(board))
    , _takePicture(std::move(takePicture))
    , _console(BuildConsole(root))
    , _services([this](Engine::ContainerBuilder& builder) { Install(builder); }, &root.Services())
    , _ticked(root.Stage().Ticked.Connect([this] { _services.Tick(); }))
{
    // The page gets its services before it wakes, so that its components can ask for them while
    // waking. The services start after that, and the scenes are extended last, with instances
    // taken from them.
    _console.SetServices(_services);
    root.Stage().Wake(_console);
    _services.Start();
    AddToScenes();
}

DeveloperTools::~DeveloperTools()
{
    // The stage holds the page and this class only refers to it, so it has to be taken down by
    // hand. This happens before the members are destroyed.
    _console.Destroy();
}

Console::GameConsoleView& DeveloperTools::Console() const
{
    return _console.Get<Console::GameConsoleView>();
}

// Runs while _services is being constructed, so it may use the members declared before it but not
// _services itself.
void DeveloperTools::Install(Engine::ContainerBuilder& builder)
{
    builder.Instance(Console());
    builder.Single<Console::GameConsole>();
    builder.Single<Console::GameConsoleCommands>();
    builder.Single<Console::ConsoleLogger>();
    builder.Single<LevelTesting>();
    builder.Single<DevKeybindManager>();
    // Needs a factory of its own because the settings and the picture function are members here
    // and not services.
    builder.Single<Shared::Utils::TaskBoard>(
        [this](Engine::Scope& scope)
        {
            return std::make_unique<Shared::Utils::TaskBoard>(_board, scope.Get<Engine::IHttpClient>(),
                                                              scope.Get<Engine::Stage>(), _takePicture);
        });
    builder.Single<Shared::SharedConsoleCommands::Parties>();
    builder.Single<Shared::SharedConsoleCommands>();
    // Asking for the two builds them at once. SharedConsoleCommands registers its commands in its
    // constructor, so without this they would be absent until something else asked for it.
    builder.OnBuilt(
        [](Engine::Scope& scope)
        {
            scope.Get<Console::GameConsoleCommands>();
            scope.Get<Shared::SharedConsoleCommands>();
        });
}

// Instances come from _services and are the same in each scene, so what they remember passes from
// one scene to the next. Singles belong to the scope of the scene that is being built.
void DeveloperTools::AddToScenes()
{
    auto& console = _services.Get<Console::GameConsole>();
    auto& testing = _services.Get<LevelTesting>();
    Shared::SceneLoader& scenes = _root.Scenes();
    // The game's code finds the level testing and the cheat handle under its own interfaces and
    // needs no header of the tools.
    scenes.Extend("Game",
                  [this, &testing](Engine::ContainerBuilder& builder)
                  {
                      builder.Instance(testing).As<Game::ILevelTesting>();
                      builder.Instance(Console());
                      builder.Single<SwitcherCheatHandle>().As<Game::ISwitcherCheatHandle>();
                      builder.Single<SwitcherCheats>();
                      builder.Single<Console::ConsoleInputLock>();
                  });
    // Capturing these references by reference binds to the services themselves and not to the
    // local names, so the lambda stays usable after this method returns.
    scenes.Extend("World",
                  [&console, &testing](Engine::ContainerBuilder& builder)
                  {
                      builder.Instance(console);
                      builder.Instance(testing);
                      builder.Single<TestingUILevelsList::Parties>();
                      builder.Single<LevelsListOpener>();
                  });
    scenes.Add("AudioTest", [](Engine::Scope& app) { return std::make_unique<AudioTestScene>(app); });
}

} // namespace Vorsk::Developer
