/*
 * Puts two commands and two buttons on the console that work in whatever scene is open: a device
 * report, a list of event subscriptions, a bug report and the sound test scene. The constructor
 * registers them, and the registrations are kept in _commands. What takes longer runs as a
 * coroutine in _tasks, so the console's callback returns without waiting. A bug report makes a
 * card on the task board first and then attaches the log and a picture to it.
 */
#include "developer/SharedConsoleCommands.h"

#include "core/Debug.h"
#include "core/DeviceInfo.h"
#include "developer/console/ConsoleLogger.h"
#include "developer/console/GameConsoleView.h"
#include "developer/diagnostics/EventSubscriptionAnalyzer.h"
#include "developer/diagnostics/TaskBoard.h"
#include "engine/base/Application.h"
#include "engine/stage/Stage.h"
#include "scenes/SceneLoader.h"

#include <chrono>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

// The callbacks hold this, so the object has to stay in place while it is registered. The array
// has room for exactly these four, and another command needs a larger one in the header.
SharedConsoleCommands::SharedConsoleCommands(const Parties& parties)
    : _with(parties)
    , _commands{
          parties.Console.RegisterCommand("Device", {"What the game runs on"},
                                          [this] { return DeviceReport(); }),
          parties.Console.RegisterCommand(
              "Subscriptions", {"Who listens to the game's events, and to all controls if \"true\""},
              [this](bool withControls) { return Subscriptions(withControls); }),
          parties.Console.RegisterButton<SharedConsoleCommands>("ReportBug", {"Report a bug", true},
                                                                [this] { ReportBug(); }),
          parties.Console.RegisterButton<SharedConsoleCommands>(
              "Sounds", {"Sounds", true}, [this] { _tasks.Start(_with.Scenes.LoadSceneAsync("AudioTest")); })}
{
}

// Serves the Device command and is also the description of a bug's card.
std::string SharedConsoleCommands::DeviceReport() const
{
    return Core::GetDeviceInfoString(_with.Application, _with.Device, _with.Stage.Screen.Size);
}

// Inspects a fixed set of events of the stage, the screen and the scene loader. The root of the
// stage is passed only when controls are wanted; otherwise the null pointer leaves them out.
std::string SharedConsoleCommands::Subscriptions(bool withControls) const
{
    using namespace Developer::EventSubscriptionAnalyzer;
    Engine::Stage& stage = _with.Stage;
    return DumpDiagnostics({Inspect(stage, "Ticked", stage.Ticked),
                            Inspect(stage, "FixedTicked", stage.FixedTicked),
                            Inspect(stage.Screen, "Resized", stage.Screen.Resized),
                            Inspect(stage.Screen, "FocusChanged", stage.Screen.FocusChanged),
                            Inspect(_with.Scenes, "Started", _with.Scenes.Started())},
                           withControls ? &stage.Root() : nullptr);
}

void SharedConsoleCommands::ReportBug()
{
    _tasks.Start(ReportBugAsync());
}

Engine::Task<> SharedConsoleCommands::ReportBugAsync()
{
    // Copied before the first co_await, so the card shows the log as it was when the bug was
    // reported, without lines that the upload adds.
    const std::string log = _with.Log.Text();
    const std::optional<std::string> card = co_await _with.Board.CreateCardAsync(
        "Bug in " + _with.Scenes.Name() + ", version " + _with.Application.Version(), DeviceReport());
    // Without a card there is nothing to attach to, so the log is shown on the device instead.
    if (!card)
    {
        // RealClock is used because the TimeScale of the stage's other clock can be changed, which
        // would alter the wait.
        co_await _with.Stage.RealClock.DelayAsync(200ms); // the button closes the console first
        co_return _with.View.ShowLog();
    }
    // The picture's task is made before the log is sent and awaited after it, so the message below
    // is written only when both have ended without an exception.
    Engine::Task<> picture = _with.Board.UploadImageAttachmentAsync(*card, "screen.png");
    co_await _with.Board.UploadStringAttachmentAsync(*card, log, "log.txt");
    co_await std::move(picture);
    Debug::Log("Reported the bug on card " + *card);
}

} // namespace Vorsk::Shared
