/*
 * Tells the container how to build the analytics: first the event classes, then the service that
 * takes their events, the session classes, the test group and the tutorial steps.
 */
#include "analytics/Registration.h"

#include "analytics/AbTestingHandler.h"
#include "analytics/SessionIdProvider.h"
#include "analytics/SessionInfoTracker.h"
#include "analytics/TrackingService.h"
#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/AbTestTracking.h"
#include "analytics/events/Onboarding.h"
#include "analytics/events/PlayerLifecycle.h"
#include "analytics/events/Registration.h"
#include "core/KeyValueStore.h"
#include "core/SharedEngineCallbacks.h"
#include "engine/base/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/Container.h"
#include "engine/base/Device.h"
#include "engine/base/Notifications.h"
#include "engine/net/Network.h"
#include "online/IRPCHandler.h"
#include "online/ISignInService.h"
#include "online/OnlineEnvironment.h"

namespace Vorsk::Shared
{

void InstallAnalytics(Engine::ContainerBuilder& builder)
{
    Dorvik::Events::InstallEvents(builder);
    // One registration for both interfaces, so that whoever listens through
    // IEventDispatcherHandler hears of the events that were submitted through IEventProducer.
    builder.Single<TrackingService>().As<Dorvik::Client::IEventProducer, IEventDispatcherHandler>();
    builder.Single<SessionIdProvider>().AsSelf().As<Dorvik::Client::ISessionIdProvider>();
    // Its constructor already reports a session, so the first one goes out when this object is
    // built.
    builder.Single<SessionInfoTracker>();
    builder.Single<AbTestingHandler>();
    builder.Single<TutorialFunnelManager>();
}

} // namespace Vorsk::Shared
