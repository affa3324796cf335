#pragma once

#include "engine/base/Task.h"

#include <string>
#include <string_view>

namespace Vorsk::CrashReporting
{

// The outside service that collects crashes, with what is known about each. For the main thread only.
class ICrashReportingSdk
{
public:
    virtual ~ICrashReportingSdk() = default;

    // Whether the device has what it needs, after repairing what it can.
    virtual Engine::Task<bool> CheckDependenciesAsync() = 0;
    virtual void ReportUncaughtExceptionsAsFatal() = 0;

    // Goes along with the next crash.
    virtual void Log(std::string_view line) = 0;
    virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
    virtual void SetUserId(const std::string& id) = 0;
};

} // namespace Vorsk::CrashReporting
