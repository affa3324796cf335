#include "engine/stage/window/Window.h"

#include "engine/base/Device.h"
#include "engine/base/Guard.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/Stage.h"

#include <SDL.h>

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <string_view>
#include <thread>
#include <utility>

namespace Engine
{

namespace
{

using SteadyClock = std::chrono::steady_clock;

// After a longer pause the game goes on where it was.
constexpr FrameClock::Duration longestFrame = std::chrono::nanoseconds(std::chrono::seconds(1)) / 3;

// Pictures that are read take a moment. So long the screen keeps the frame before, rather than show half a
// popup.
constexpr FrameClock::Duration longestHold = std::chrono::seconds(1);

constexpr std::int64_t mouseFinger = -1;
constexpr std::int64_t nobody = -2;

[[noreturn]] void Fail(const std::string& what)
{
    throw std::runtime_error(what + ": " + SDL_GetError());
}

// Where there is no screen, SDL draws unseen without a word.
bool IsUnseenUnasked()
{
    const char* wanted = SDL_GetHint(SDL_HINT_VIDEODRIVER);
    return (!wanted || !*wanted) && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";
}

int ModifiersOf(int keys)
{
    return ((keys & KMOD_SHIFT) != 0 ? int(KeyModifier::Shift) : 0) |
           ((keys & (KMOD_CTRL | KMOD_GUI)) != 0 ? int(KeyModifier::Command) : 0);
}

Vec2f SizeToOpen(const WindowSettings& settings)
{
    constexpr float part = 0.85f; // leaves room for the title and, as the window is centred, for a panel
    SDL_Rect desktop;
    if (!settings.FitsDesktop || SDL_GetDisplayUsableBounds(0, &desktop) != 0)
        return settings.Size;
    return settings.Size * std::min(1.f, part * float(desktop.h) / settings.Size.y);
}

// How many frames ago the window showed what the next one is drawn over; 0 when its system doesn't tell.
int AgeOfBuffer()
{
    EGLint age = 0;
    const EGLDisplay display = eglGetCurrentDisplay();
    if (display == EGL_NO_DISPLAY ||
        !eglQuerySurface(display, eglGetCurrentSurface(EGL_DRAW), EGL_BUFFER_AGE_EXT, &age))
        return 0;
    return age;
}

std::string ReadClipboard()
{
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void WriteClipboard(const std::string& text)
{
    SDL_SetClipboardText(text.c_str());
}

} // namespace

struct Window::Platform
{
    WindowSettings Settings;
    SDL_Window* Window = nullptr;
    SDL_GLContext Context = nullptr;
    bool IsOpen = true;
    bool IsInFront = true; // of other apps
    bool IsFocused = true; // among the windows
    bool HasFocus = true;
    bool IsUncovered = false; // what was drawn there is lost
    bool HasBegun = false;
    bool HasShownAll = false;
    SteadyClock::time_point LastFrame = SteadyClock::now();
    SteadyClock::time_point LastWholeFrame;
    SteadyClock::time_point NextFrame; // not earlier
    std::vector<std::int64_t> Fingers; // who is down as which finger of the game
    bool IsTyping = false;
    Vec2f TypingPlace;

    explicit Platform(const WindowSettings& settings);
    ~Platform();
    Platform(const Platform&) = delete;
    Platform& operator=(const Platform&) = delete;

    void UseContext(SDL_GLContext context);
    Vec2f Pixels() const;
    void FitScreen(Stage& stage);
    void Handle(const SDL_Event& event, Stage& stage, Renderer& renderer);
    void ServeTyping(Stage& stage);
    void HandleFinger(std::int64_t id, TouchPhase phase, Vec2f position, Input& input);
    void LiftAll(Input& input);
    void SetFocus(bool hasFocus, Stage& stage);
    void WaitForFrame();
    bool Show(Stage& stage, Renderer& renderer, bool mayStay) const;
};

Window::Platform::Platform(const WindowSettings& settings)
    : Settings(settings)
{
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1"); // a swipe from the edge would end the game
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1"); // tells the age of its buffers
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "Portrait PortraitUpsideDown");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"); // phones sleep when nobody plays
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        Fail("There is no screen");
    if (IsUnseenUnasked())
    {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("There is no screen");
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    const Vec2f size = SizeToOpen(settings);
    Window =
        SDL_CreateWindow(settings.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x),
                         int(size.y), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    Context = Window ? SDL_GL_CreateContext(Window) : nullptr;
    if (!Context)
    {
        SDL_DestroyWindow(Window);
        Fail("A window with OpenGL ES 3 cannot be opened");
    }
    UseContext(Context);
}

Window::Platform::~Platform()
{
    SDL_GL_DeleteContext(Context);
    SDL_DestroyWindow(Window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::Platform::UseContext(SDL_GLContext context)
{
    Context = context;
    SDL_GL_SetSwapInterval(Settings.WaitsForScreen ? 1 : 0);
}

Vec2f Window::Platform::Pixels() const
{
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(Window, &width, &height);
    return {float(std::max(width, 1)), float(std::max(height, 1))};
}

void Window::Platform::FitScreen(Stage& stage)
{
    Screen& screen = stage.Screen;
    const Vec2f size = Pixels();
    const ScreenMargins covered = Settings.Device ? Settings.Device->CoveredMargins(size) : ScreenMargins();
    const Vec2f safeMax = size - covered.Max;
    if (screen.Size == size && screen.SafeMin == covered.Min && screen.SafeMax == safeMax)
        return;
    screen.Size = size;
    screen.SafeMin = covered.Min;
    screen.SafeMax = safeMax;
    LiftAll(stage.Input); // something else lies under them now
    screen.Resized.Raise();
}

void Window::Platform::ServeTyping(Stage& stage)
{
    Input& input = stage.Input;
    if (!input.Clipboard.Reader)
    {
        input.Clipboard.Reader = ReadClipboard;
        input.Clipboard.Writer = WriteClipboard;
    }
    const bool isActive = SDL_IsTextInputActive() == SDL_TRUE;
    if (IsTyping && !isActive)
        input.KeyboardClosed.Raise();
    IsTyping = input.TypesInto != 0;
    if (IsTyping != isActive)
        IsTyping ? SDL_StartTextInput() : SDL_StopTextInput();
    if (!IsTyping || input.TypingPlace == TypingPlace)
        return;
    TypingPlace = input.TypingPlace;
    int width = 0;
    int height = 0;
    SDL_GetWindowSize(Window, &width, &height);
    const SDL_Rect area{int(TypingPlace.x / stage.Screen.Size.x * float(width)),
                        int((1 - TypingPlace.y / stage.Screen.Size.y) * float(height)), 1, 1};
    SDL_SetTextInputRect(&area);
}

void Window::Platform::HandleFinger(std::int64_t id, TouchPhase phase, Vec2f position, Input& input)
{
    auto place = std::ranges::find(Fingers, id);
    if (place == Fingers.end())
    {
        if (phase == TouchPhase::Moved && id == mouseFinger)
            input.Move(0, position);
        if (phase != TouchPhase::Began)
            return;
        place = std::ranges::find(Fingers, nobody);
        if (place == Fingers.end())
            place = Fingers.insert(place, id);
        *place = id;
    }
    const int finger = int(place - Fingers.begin());
    if (phase == TouchPhase::Began)
        input.Press(finger, position);
    else if (phase == TouchPhase::Moved)
        input.Move(finger, position);
    else
    {
        *place = nobody;
        input.Lift(finger, position);
    }
}

// Whoever leaves the game may lift a finger unseen. Of one that is up already the game may not have heard.
void Window::Platform::LiftAll(Input& input)
{
    for (std::size_t finger = 0; finger < Fingers.size(); ++finger)
        input.Cancel(int(finger));
    Fingers.clear();
}

void Window::Platform::SetFocus(bool hasFocus, Stage& stage)
{
    if (hasFocus == HasFocus)
        return;
    HasFocus = hasFocus;
    if (!hasFocus)
        LiftAll(stage.Input);
    LastFrame = SteadyClock::now();
    stage.Screen.FocusChanged.Raise(hasFocus);
}

void Window::Platform::Handle(const SDL_Event& event, Stage& stage, Renderer& renderer)
{
    int width = 1;
    int height = 1;
    SDL_GetWindowSize(Window, &width, &height);
    const auto place = [&](float x, float y) // parts of the window from its upper left corner
    {
        return Vec2f{x * stage.Screen.Size.x, (1 - y) * stage.Screen.Size.y};
    };
    const auto mouse = [&](int x, int y) { return place(float(x) / float(width), float(y) / float(height)); };
    const auto touch = [&](TouchPhase phase)
    { HandleFinger(event.tfinger.fingerId, phase, place(event.tfinger.x, event.tfinger.y), stage.Input); };

    // Without a window manager nobody else gives the focus back that another window has taken.
    if (!HasFocus && (event.type == SDL_FINGERDOWN || event.type == SDL_MOUSEBUTTONDOWN))
        SDL_SetWindowInputFocus(Window);

    switch (event.type)
    {
    case SDL_QUIT:
        IsOpen = false;
        break;
    case SDL_FINGERDOWN:
        touch(TouchPhase::Began);
        break;
    case SDL_FINGERMOTION:
        touch(TouchPhase::Moved);
        break;
    case SDL_FINGERUP:
        touch(TouchPhase::Ended);
        break;
    case SDL_MOUSEMOTION:
        HandleFinger(mouseFinger, TouchPhase::Moved, mouse(event.motion.x, event.motion.y), stage.Input);
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
            HandleFinger(mouseFinger,
                         event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended,
                         mouse(event.button.x, event.button.y), stage.Input);
        break;
    case SDL_KEYDOWN:
        stage.Input.PressKey(event.key.keysym.sym, ModifiersOf(event.key.keysym.mod));
        break;
    case SDL_TEXTINPUT:
        stage.Input.Type(event.text.text);
        break;
    case SDL_TEXTEDITING:
        stage.Input.Compose(event.edit.text);
        break;
    case SDL_TEXTEDITING_EXT:
        stage.Input.Compose(event.editExt.text);
        SDL_free(event.editExt.text);
        break;
    case SDL_RENDER_DEVICE_RESET: // a phone has taken the old context away meanwhile, and made another
        UseContext(SDL_GL_GetCurrentContext());
        renderer.StartAfresh();
        HasShownAll = false; // pictures are read again, and the game goes on when the player sees them
        break;
    case SDL_APP_WILLENTERBACKGROUND: // a phone that is locked may leave the window its focus
    case SDL_APP_DIDENTERFOREGROUND:
        IsInFront = event.type == SDL_APP_DIDENTERFOREGROUND;
        SetFocus(IsFocused && IsInFront, stage);
        break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED ||
            event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
        {
            IsFocused = event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED;
            SetFocus(IsFocused && IsInFront, stage);
        }
        else if (event.window.event == SDL_WINDOWEVENT_EXPOSED)
        {
            IsUncovered = true;
            renderer.Forget();
        }
        break;
    default:
        break;
    }
}

void Window::Platform::WaitForFrame()
{
    if (HasBegun && !HasShownAll)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    else if (Settings.FramesPerSecond > 0)
    {
        // A faster screen, or none at all, doesn't set the pace. One of the same rate does, so the game is
        // ready a little earlier. It catches up on what it oversleeps, but not on slow frames.
        constexpr std::chrono::milliseconds overslept{2};
        NextFrame = std::max(NextFrame, LastFrame - overslept) +
                    std::chrono::nanoseconds(std::chrono::seconds(1)) / (Settings.FramesPerSecond + 1);
        std::this_thread::sleep_until(NextFrame);
    }
}

// False when some of the window has still to be drawn. A frame that may stay is then not replaced.
bool Window::Platform::Show(Stage& stage, Renderer& renderer, bool mayStay) const
{
    renderer.Draw(stage, mayStay, AgeOfBuffer());
    SDL_PumpEvents(); // the window may have grown meanwhile, and have empty edges
    const bool isWhole = renderer.LastFrame().Holes == 0 && Pixels() == stage.Screen.Size;
    if (isWhole || !mayStay)
        SDL_GL_SwapWindow(Window);
    return isWhole;
}

Window::Window(const WindowSettings& settings)
    : _platform(std::make_unique<Platform>(settings))
{
}

Window::~Window() = default;

void Window::Quit()
{
    _platform->IsOpen = false;
}

void Window::Run(Stage& stage, Renderer& renderer)
{
    while (RunFrame(stage, renderer))
    {
    }
    Guard([&] { _platform->SetFocus(false, stage); }); // who closes the game leaves it
}

bool Window::RunFrame(Stage& stage, Renderer& renderer)
{
    Platform& platform = *_platform;
    if (platform.HasFocus)
        platform.WaitForFrame(); // before it hears the touches, which are answered at once
    Guard([&] { platform.FitScreen(stage); });
    for (SDL_Event event; SDL_PollEvent(&event) != 0;)
        Guard([&] { platform.Handle(event, stage, renderer); });
    if (!platform.HasFocus)
    {
        if (platform.IsUncovered)
            platform.IsUncovered = !platform.Show(stage, renderer, false);
        SDL_WaitEventTimeout(nullptr, 100);
        return platform.IsOpen;
    }

    // The game begins with its first picture, which is shown when it is whole.
    const bool isWaiting = std::exchange(platform.HasBegun, true) && !platform.HasShownAll;
    const SteadyClock::time_point now = SteadyClock::now();
    if (!isWaiting)
        stage.Step(platform.HasShownAll
                       ? std::min<FrameClock::Duration>(now - platform.LastFrame, longestFrame)
                       : FrameClock::Duration());
    platform.LastFrame = now;

    Guard([&] { platform.ServeTyping(stage); });

    const bool mayStay = !platform.HasShownAll || now - platform.LastWholeFrame <= longestHold;
    if (platform.Show(stage, renderer, mayStay))
    {
        platform.HasShownAll = true;
        platform.LastWholeFrame = now;
    }
    return platform.IsOpen;
}

} // namespace Engine
