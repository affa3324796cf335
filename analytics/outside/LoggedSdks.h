#pragma once

#include "analytics/outside/IAppAnalyticsSdk.h"
#include "analytics/outside/IAttributionSdk.h"
#include "analytics/outside/ICrashReportingSdk.h"

// For builds without the outside services: the log shows what they would get.
namespace Vorsk::Shared
{

class LoggedAttributionSdk final : public IAttributionSdk
{
public:
    void SetCustomerUserId(const std::string& id) override;
    void Initialize(const std::string& developerKey) override;
    void Start() override;
    void SendEvent(const std::string& name, const Values& values) override;
    std::string DeviceId() const override { return {}; }
};

class LoggedAppAnalyticsSdk final : public IAppAnalyticsSdk
{
public:
    void LogEvent(StandardEvent event, const Parameters& parameters) override;
};

} // namespace Vorsk::Shared

namespace Vorsk::CrashReporting
{

class LoggedCrashReportingSdk final : public ICrashReportingSdk
{
public:
    Engine::Task<bool> CheckDependenciesAsync() override { co_return true; }
    void ReportUncaughtExceptionsAsFatal() override {} // the log has them already
    void Log(std::string_view line) override;
    void SetCustomKey(const std::string& key, const std::string& value) override;
    void SetUserId(const std::string& id) override;
};

} // namespace Vorsk::CrashReporting
