#include "analytics/outside/CrashReportCoordinator.h"

#include "analytics/outside/CrashReportService.h"
#include "online/ISignInService.h"

#include <string>

namespace Vorsk::Shared
{

CrashReportCoordinator::CrashReportCoordinator(CrashReporting::ICrashReportService& crashReportService,
                                               const Online::ISignInService& signInService)
    : _crashReportService(crashReportService)
    , _signInService(signInService)
{
}

void CrashReportCoordinator::Start()
{
    if (_signInService.IsSignedIn())
        SetUserId();
    _signedIn = _signInService.OnNewSignIn.Connect([this](bool, bool) { SetUserId(); });
    _crashReportService.SetCustomKey("environment", "live");
}

void CrashReportCoordinator::SetUserId()
{
    _crashReportService.SetUserId(std::to_string(_signInService.UserId()));
}

} // namespace Vorsk::Shared
