#pragma once

#include "developer/console/GameConsole.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Color.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/InputField.h"
#include "engine/stage/interface/ScrollView.h"
#include "ui/controls/ButtonView.h"

#include <SDL_keycode.h>
#include <boost/describe/class.hpp>

#include <chrono>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Engine
{
class IApplication;
struct IClock;
} // namespace Engine

namespace Vorsk::Console
{

// The console on the screen: a line to type in above the log, or a page of buttons in their place. A key or a
// tap with three fingers shows and hides it. Whoever does so ten times more without a pause reports a bug and
// leaves the game.
class GameConsoleView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> _root; // inactive while the console is hidden
    Engine::Ref<Engine::Object> _textConsole;
    Engine::Ref<Engine::Object> _uiConsole;
    Engine::Ref<Engine::InputField> _input;
    Engine::Ref<Engine::ScrollView> _consoleLog;
    Engine::Ref<Engine::Object> _consoleUiContainer;
    Engine::Ref<Shared::ButtonView> _toggleButton; // to the buttons and back
    Engine::Ref<Shared::ButtonView> _closeButton;
    // Models, of which the log and the page of buttons get copies.
    Engine::Ref<Engine::Object> _logEntry;
    Engine::Ref<Engine::Object> _foldableEntry;
    Engine::Ref<Engine::Object> _consoleButton;
    Engine::Color _logEntryEven;
    Engine::Color _logEntryOdd;
    std::vector<int> _toggleKeyCodes{SDLK_ESCAPE, SDLK_BACKQUOTE, SDLK_F1};
    int _maxLogEntries = 100;

    // At every showing and hiding.
    const Engine::Event<>& OnToggled() const { return _onToggled; }
    void ToggleVisibility();
    bool IsShown() const { return _isVisible; }
    void ShowLog(); // to tell what has failed

    // A full log begins anew.
    void AddEntry(const std::string& text, Engine::Color color);
    // A touch on it unfolds the details.
    void AddFoldableEntry(const std::string& text, const std::string& details, Engine::Color color);
    void Clear();

    // Whether the device shows a keyboard of its own. Once it closes, the line is complete.
    std::function<bool()> IsKeyboardShown = [] { return false; };

    void Construct(GameConsole& console, const Engine::IClock& clock, Engine::IApplication& application);
    void OnCreate() override;
    void OnInput() override;
    void OnLateUpdate() override;

private:
    static constexpr float ThreeFingerTapDetectionDuration = 0.3f; // in seconds

    void ShowButtons(bool isShown);
    void BuildButtons();
    Engine::Object& AddLine(const Engine::Object& model, const std::string& text, Engine::Color color);

    bool IsThreeFingerTap();
    void OnToggleKey();
    Engine::Task<> QuitAsync();
    Engine::Task<> FocusAsync();

    void HandleKeys();
    void FollowKeyboard();
    void HandleReturnKey();
    void ProcessInput(const std::string& line);
    void SetLine(const std::string& line);

    GameConsole* _console = nullptr;
    const Engine::IClock* _clock = nullptr;
    Engine::IApplication* _application = nullptr;

    bool _isVisible = true;
    bool _uiVisible = false;
    bool _hasNews = false;
    bool _hadKeyboard = false;
    std::set<int> _uniqueFingerIds;
    std::optional<Engine::FrameClock::Duration> _firstFingerTapStartTime;
    std::optional<std::chrono::nanoseconds> _lastToggleTime;
    int _toggleCount = 0;

    Engine::Event<> _onToggled;
    std::vector<Engine::Connection> _connections;
    std::vector<Engine::Connection> _buttonClicks;
    std::vector<Engine::Connection> _folds;
    std::vector<Engine::Ref<Engine::Object>> _buttons;
    std::vector<Engine::Ref<Engine::Object>> _lines;
};
BOOST_DESCRIBE_STRUCT(GameConsoleView, (),
                      (_root, _textConsole, _uiConsole, _input, _consoleLog, _consoleUiContainer,
                       _toggleButton, _closeButton, _logEntry, _foldableEntry, _consoleButton, _logEntryEven,
                       _logEntryOdd, _toggleKeyCodes, _maxLogEntries))

} // namespace Vorsk::Console
