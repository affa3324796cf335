/*
 * Runs the console on the screen: it reads keys and touches, hands a typed line or a pressed
 * button to GameConsole and writes lines and results into the log. OnInput looks for the toggle
 * first and handles typing only while the console is shown. Showing and hiding both go through
 * ToggleVisibility, which flips one flag. Construct must come before the first toggle by key or
 * tap, which already uses the clock and the console.
 */
#include "developer/console/GameConsoleView.h"

#include "core/Debug.h"
#include "engine/base/Application.h"
#include "engine/base/Clock.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Image.h"

#include <algorithm>
#include <exception>

namespace Vorsk::Console
{

using namespace std::chrono_literals;

namespace
{

constexpr auto quickToggle = 500ms;
// The first press counts as 0 and each quick one after it adds 1, so this is reached at the
// eleventh press.
constexpr int togglesToQuit = 10;
constexpr auto bugButton = "Vorsk.Shared.SharedConsoleCommands.ReportBug";

void DestroyAll(std::vector<Engine::Ref<Engine::Object>>& objects)
{
    for (const auto& object : objects)
        object->Destroy();
    objects.clear();
}

} // namespace

void GameConsoleView::Construct(GameConsole& console, const Engine::IClock& clock,
                                Engine::IApplication& application)
{
    _console = &console;
    _clock = &clock;
    _application = &application;
}

void GameConsoleView::OnCreate()
{
    for (const auto& model : {_logEntry, _foldableEntry, _consoleButton})
        model->SetActive(false);
    _connections.push_back(_input->Submitted.Connect([this] { HandleReturnKey(); }));
    _connections.push_back(_toggleButton->AddListener([this] { ShowButtons(!_uiVisible); }));
    _connections.push_back(_closeButton->AddListener([this] { ToggleVisibility(); }));
    ShowButtons(false);
    // _isVisible starts as true, so this hides the console, and it returns before BuildButtons
    // would need _console.
    ToggleVisibility();
}

// --- Showing and hiding

void GameConsoleView::ShowButtons(bool isShown)
{
    _uiVisible = isShown;
    _toggleButton->SetButtonLabel(isShown ? "Hide UI" : "Show UI");
    _textConsole->SetActive(!isShown);
    _uiConsole->SetActive(isShown);
    if (isShown)
        BuildButtons();
}

void GameConsoleView::BuildButtons()
{
    // The page is rebuilt from nothing, so buttons registered since the last time appear. The
    // click handlers go before the buttons they listen to.
    _buttonClicks.clear();
    DestroyAll(_buttons);
    GameConsole::Infos buttons = _console->GetButtons();
    std::ranges::sort(buttons, {}, [](const auto& button) { return button->DisplayName; });
    for (const auto& info : buttons)
    {
        Engine::Object& button = Stage().Instantiate(*_consoleButton, *_consoleUiContainer);
        button.SetActive(true);
        _buttons.push_back(button);
        auto& view = button.Get<Shared::ButtonView>();
        view.SetButtonLabel(info->DisplayName);
        _buttonClicks.push_back(view.AddListener(
            [this, name = info->Name, closes = info->CloseConsoleAfterExecution]
            {
                _console->ExecuteButton(name);
                if (closes)
                    ToggleVisibility();
            }));
    }
}

void GameConsoleView::ToggleVisibility()
{
    // The flag changes first, so whoever listens to OnToggled already reads the new state from
    // IsShown.
    _isVisible = !_isVisible;
    _root->SetActive(_isVisible);
    _onToggled.Raise();
    _input->Leave();
    if (!_isVisible)
        return;
    Start(FocusAsync());
    BuildButtons();
}

void GameConsoleView::ShowLog()
{
    ShowButtons(false);
    if (!_isVisible)
        ToggleVisibility();
}

// The key that shows the console types nothing into it.
Engine::Task<> GameConsoleView::FocusAsync()
{
    co_await Stage().RealClock.NextFrame();
    if (_isVisible)
        _input->Focus();
}

bool GameConsoleView::IsThreeFingerTap()
{
    // The window runs from the first finger: fingers at 0, 0.1 and 0.25 seconds make a tap, but
    // one at 0.35 finds the set emptied and starts a new window.
    if (_firstFingerTapStartTime && Clock().Now() - *_firstFingerTapStartTime >
                                        Engine::FrameClock::Seconds(ThreeFingerTapDetectionDuration))
    {
        _firstFingerTapStartTime.reset();
        _uniqueFingerIds.clear();
    }
    // Only the start of a touch counts, so the three fingers need not be down together.
    for (const Engine::Touch& touch : Stage().Input.Touches())
        if (touch.Phase == Engine::TouchPhase::Began)
        {
            if (!_firstFingerTapStartTime)
                _firstFingerTapStartTime = Clock().Now();
            _uniqueFingerIds.insert(touch.Finger);
        }
    if (_uniqueFingerIds.size() < 3)
        return false;
    for (const int finger : _uniqueFingerIds)
        Stage().Input.Cancel(finger); // they press nothing that lies beneath
    _firstFingerTapStartTime.reset();
    _uniqueFingerIds.clear();
    return true;
}

void GameConsoleView::OnToggleKey()
{
    const std::chrono::nanoseconds now = _clock->Monotonic();
    const bool isQuick = _lastToggleTime && now - *_lastToggleTime < quickToggle;
    _toggleCount = isQuick ? _toggleCount + 1 : 0;
    _lastToggleTime = now;
    ToggleVisibility();
    if (_toggleCount != togglesToQuit)
        return;
    // From -50 it takes 60 more quick presses to reach 10 again, so the presses that follow don't
    // soon report once more. A pause sets the count to 0 as usual.
    _toggleCount = -50;
    // Counted from a hidden console, the eleventh press leaves it open, so it is closed before the
    // report.
    if (_isVisible)
        ToggleVisibility();
    _console->ExecuteButton(bugButton);
    Start(QuitAsync());
}

Engine::Task<> GameConsoleView::QuitAsync()
{
    co_await Clock().DelayAsync(1s);
    _application->Quit();
}

void GameConsoleView::OnInput()
{
    const Engine::Input& input = Stage().Input;
    if (std::ranges::any_of(_toggleKeyCodes, [&](int key) { return input.WentDown(key); }) ||
        IsThreeFingerTap())
        OnToggleKey();
    if (!_isVisible)
        return;
    if (_input->HasFocus())
        HandleKeys();
    FollowKeyboard();
}

// --- The line

void GameConsoleView::SetLine(const std::string& line)
{
    _input->SetContent(line);
    _input->SetCaret(_input->MaximalLength);
}

void GameConsoleView::HandleKeys()
{
    for (const Engine::Keystroke& keystroke : Stage().Input.Keystrokes())
        if (keystroke.Key == SDLK_TAB)
            SetLine(_console->GetNextAutoComplete(_input->Content()) + " ");
        else if (keystroke.Key == SDLK_UP)
            SetLine(_console->GetPreviousCommand());
        else if (keystroke.Key == SDLK_DOWN)
            SetLine(_console->GetNextCommand());
}

void GameConsoleView::FollowKeyboard()
{
    // Stores the new state and yields the old, so the line is sent only in the frame where true
    // turns to false.
    const bool hadKeyboard = std::exchange(_hadKeyboard, IsKeyboardShown());
    if (hadKeyboard && !_hadKeyboard)
        HandleReturnKey();
}

void GameConsoleView::HandleReturnKey()
{
    // Both Submitted and the closing keyboard lead here. Should both come for one line, the second
    // finds it emptied and runs nothing.
    if (const std::string line = _input->Content(); !line.empty())
    {
        ProcessInput(line);
        _input->SetContent("");
    }
    if (_isVisible)
        _input->Focus();
}

void GameConsoleView::ProcessInput(const std::string& line)
{
    try
    {
        // The line is logged before it runs, so it stands above its result. If the command throws,
        // the exception is logged and the step that closes the console is skipped.
        AddEntry(line, Engine::White);
        if (const std::optional<std::string> result = _console->ExecuteCommand(line))
            AddEntry(*result, Engine::White);
        if (const auto command = _console->GetCommand(line); command && command->CloseConsoleAfterExecution)
            ToggleVisibility();
    }
    catch (const std::exception&)
    {
        Debug::LogException(std::current_exception());
    }
}

// --- The log

Engine::Object& GameConsoleView::AddLine(const Engine::Object& model, const std::string& text,
                                         Engine::Color color)
{
    // With a limit of 100, the 101st line empties the log and becomes its first, so the stripes
    // begin with the even colour again.
    if (static_cast<int>(_lines.size()) >= _maxLogEntries)
        Clear();
    Engine::Object& line = Stage().Instantiate(model, _consoleLog->Content->Owner());
    line.Get<Engine::Image>().Tint = _lines.size() % 2 != 0 ? _logEntryOdd : _logEntryEven;
    auto& label = line.GetInTree<Engine::Text>();
    label.Content = text;
    label.Tint = color;
    line.SetActive(true);
    _lines.push_back(line);
    _hasNews = true;
    return line;
}

void GameConsoleView::AddEntry(const std::string& text, Engine::Color color)
{
    AddLine(*_logEntry, text, color);
}

void GameConsoleView::AddFoldableEntry(const std::string& text, const std::string& details,
                                       Engine::Color color)
{
    Engine::Object& line = AddLine(*_foldableEntry, text, color);
    Engine::Object& content = *line.FindPath("Details");
    content.Get<Engine::Text>().Content = details;
    content.SetActive(false);
    _folds.push_back(line.Get<Engine::Button>().Clicked.Connect(
        [&content] { content.SetActive(!content.IsActiveSelf()); }));
}

void GameConsoleView::Clear()
{
    // The fold handlers hold references to the details, so they go before the lines that contain
    // them.
    _folds.clear();
    DestroyAll(_lines);
}

// The newest line is in sight.
void GameConsoleView::OnLateUpdate()
{
    // The flag is read last, so news that comes while the log is out of sight waits until the log
    // is shown.
    if (_isVisible && !_uiVisible && std::exchange(_hasNews, false))
        _consoleLog->SetPosition({0, 0});
}

} // namespace Vorsk::Console
