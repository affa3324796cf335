#include "analytics/outside/Registration.h"

#include "analytics/TrackingService.h"
#include "analytics/events/PlayerLifecycle.h"
#include "analytics/outside/AppAnalyticsEventSender.h"
#include "analytics/outside/AttributionEventSender.h"
#include "analytics/outside/CrashReportCoordinator.h"
#include "analytics/outside/CrashReportService.h"
#include "analytics/outside/IAppAnalyticsSdk.h"
#include "engine/base/Container.h"
#include "online/ISignInService.h"

namespace Vorsk::Shared
{

void InstallOutsideServices(Engine::ContainerBuilder& builder)
{
    builder.Single<AttributionEventSender>();
    builder.Single<AppAnalyticsEventSender>();
    builder.Single<CrashReportCoordinator>();
    builder.OnBuilt(
        [](Engine::Scope& scope)
        {
            // Nobody else asks for them.
            scope.Get<AttributionEventSender>();
            scope.Get<AppAnalyticsEventSender>();
        });
}

} // namespace Vorsk::Shared
