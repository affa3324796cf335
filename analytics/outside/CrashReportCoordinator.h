#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"

namespace Vorsk::CrashReporting
{
class ICrashReportService;
}

namespace Vorsk::Shared
{

namespace Online
{
class ISignInService;
}

// Tells the crash reports who plays.
class CrashReportCoordinator final : public Engine::IStartable
{
public:
    CrashReportCoordinator(CrashReporting::ICrashReportService& crashReportService,
                           const Online::ISignInService& signInService);

    void Start() override;

private:
    void SetUserId();

    CrashReporting::ICrashReportService& _crashReportService;
    const Online::ISignInService& _signInService;
    Engine::Connection _signedIn;
};

} // namespace Vorsk::Shared
