#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Task.h"

#include <functional>
#include <string>
#include <string_view>
#include <thread>

namespace Engine
{
class IApplication;
class IDevice;
} // namespace Engine

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::CrashReporting
{

class ICrashReportingSdk;
class ICrashReportService;

// Gives every crash report the trail of errors that led to it, and with the first exception of a run what the
// player owns and plays on. It hears the log of the thread that makes it.
class CrashReportBehaviour
{
public:
    // `activeScene`: the name of the scene that is shown.
    CrashReportBehaviour(ICrashReportingSdk& sdk, const Core::IKeyValueStore& preferences,
                         const Engine::IDevice& device, const Engine::IApplication& application,
                         const Engine::IClock& clock, std::function<std::string()> activeScene);

    // What is logged before its end goes unheard.
    Engine::Task<> InitializeAsync(ICrashReportService& crashReportService);

private:
    void OnLogMessage(Engine::LogLevel level, std::string_view message);
    void LogState();

    ICrashReportingSdk& _sdk;
    const Core::IKeyValueStore& _preferences;
    const Engine::IDevice& _device;
    const Engine::IApplication& _application;
    std::function<std::string()> _activeScene;
    Engine::Stopwatch _sinceStartup;
    const std::thread::id _thread;
    bool _initialized = false;
    bool _hasLoggedStateThisSession = false;
    Engine::LogSink _log;
};

} // namespace Vorsk::CrashReporting
