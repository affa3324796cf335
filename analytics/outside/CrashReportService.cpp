#include "analytics/outside/CrashReportService.h"

#include "analytics/outside/ICrashReportingSdk.h"
#include "core/Debug.h"

namespace Vorsk::CrashReporting
{

Engine::Task<> SdkCrashReporter::StartAsync()
{
    Debug::Log("Crash reporting starts.");
    if (!co_await _sdk.CheckDependenciesAsync())
    {
        Debug::LogError("Crash reporting is not available.");
        co_return;
    }
    _sdk.ReportUncaughtExceptionsAsFatal();
    _isInitialized = true;
    Debug::Log("Crash reporting is ready.");
}

void SdkCrashReporter::SetCustomKey(const std::string& key, const std::string& value)
{
    if (_isInitialized)
        _sdk.SetCustomKey(key, value);
}

void SdkCrashReporter::SetUserId(const std::string& id)
{
    if (_isInitialized)
        _sdk.SetUserId(id);
}

CrashReportService::CrashReportService(std::vector<ICrashReporter*> reporters)
    : _reporters(std::move(reporters))
{
}

Engine::Task<> CrashReportService::InitializeAsync()
{
    if (std::exchange(_hasBegun, true))
        co_return;
    for (ICrashReporter* reporter : _reporters)
        co_await reporter->StartAsync();
    _isInitialized = true;
    for (const auto& [key, value] : std::exchange(_pendingCustomKeys, {}))
        SetCustomKey(key, value);
    if (!_pendingUserId.empty())
        SetUserId(std::exchange(_pendingUserId, {}));
}

void CrashReportService::SetCustomKey(const std::string& key, const std::string& value)
{
    if (!_isInitialized)
        _pendingCustomKeys.emplace_back(key, value);
    else
        for (ICrashReporter* reporter : _reporters)
            reporter->SetCustomKey(key, value);
}

void CrashReportService::SetUserId(const std::string& id)
{
    if (!_isInitialized)
        _pendingUserId = id;
    else
        for (ICrashReporter* reporter : _reporters)
            reporter->SetUserId(id);
}

} // namespace Vorsk::CrashReporting
