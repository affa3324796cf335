#pragma once

#include "engine/base/Task.h"

#include <string>
#include <utility>
#include <vector>

namespace Vorsk::CrashReporting
{

class ICrashReportingSdk;

// What the game tells those who look into its crashes.
class ICrashReportService
{
public:
    virtual ~ICrashReportService() = default;

    virtual Engine::Task<> InitializeAsync() = 0;
    virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
    virtual void SetUserId(const std::string& id) = 0;
};

// One place that gets it.
class ICrashReporter
{
public:
    virtual ~ICrashReporter() = default;

    virtual Engine::Task<> StartAsync() = 0;
    virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
    virtual void SetUserId(const std::string& id) = 0;
};

// Does nothing on a device that lacks what the outside service needs.
class SdkCrashReporter final : public ICrashReporter
{
public:
    explicit SdkCrashReporter(ICrashReportingSdk& sdk)
        : _sdk(sdk)
    {
    }

    Engine::Task<> StartAsync() override;
    void SetCustomKey(const std::string& key, const std::string& value) override;
    void SetUserId(const std::string& id) override;

private:
    ICrashReportingSdk& _sdk;
    bool _isInitialized = false;
};

// Keeps what it is told until its reporters have started.
class CrashReportService final : public ICrashReportService
{
public:
    explicit CrashReportService(std::vector<ICrashReporter*> reporters);

    // Later calls do nothing.
    Engine::Task<> InitializeAsync() override;
    void SetCustomKey(const std::string& key, const std::string& value) override;
    void SetUserId(const std::string& id) override;

private:
    std::vector<ICrashReporter*> _reporters;
    bool _hasBegun = false;
    bool _isInitialized = false;
    std::vector<std::pair<std::string, std::string>> _pendingCustomKeys;
    std::string _pendingUserId;
};

// For runs that only test levels.
class NoOpCrashReportService final : public ICrashReportService
{
public:
    Engine::Task<> InitializeAsync() override { co_return; }
    void SetCustomKey(const std::string&, const std::string&) override {}
    void SetUserId(const std::string&) override {}
};

} // namespace Vorsk::CrashReporting
