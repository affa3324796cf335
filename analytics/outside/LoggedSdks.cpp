#include "analytics/outside/LoggedSdks.h"

#include "core/Debug.h"
#include "engine/base/Record.h"

namespace Vorsk::Shared
{

void LoggedAttributionSdk::SetCustomerUserId(const std::string& id)
{
    Debug::Log("Attribution: the user is " + id);
}

void LoggedAttributionSdk::Initialize(const std::string&) {}

void LoggedAttributionSdk::Start()
{
    Debug::Log("Attribution: started");
}

void LoggedAttributionSdk::SendEvent(const std::string& name, const Values& values)
{
    std::string line = "Attribution: " + name;
    for (const auto& [key, value] : values)
        line += " " + key + "=" + value.value_or("");
    Debug::Log(line);
}

void LoggedAppAnalyticsSdk::LogEvent(StandardEvent event, const Parameters& parameters)
{
    std::string line = "App analytics: " + std::string(Engine::EnumName(event));
    for (const auto& [parameter, value] : parameters)
        line += " " + std::string(Engine::EnumName(parameter)) + "=" + TextOf(value).value_or("");
    Debug::Log(line);
}

} // namespace Vorsk::Shared

namespace Vorsk::CrashReporting
{

void LoggedCrashReportingSdk::Log(std::string_view line)
{
    Debug::Log("Crash reporting: " + std::string(line));
}

void LoggedCrashReportingSdk::SetCustomKey(const std::string& key, const std::string& value)
{
    Debug::Log("Crash reporting: " + key + " is " + value);
}

void LoggedCrashReportingSdk::SetUserId(const std::string& id)
{
    Debug::Log("Crash reporting: the user is " + id);
}

} // namespace Vorsk::CrashReporting
