/*
 * Registers the nine groups of events with the container, so that other classes can take them as
 * constructor arguments.
 */
#include "analytics/events/Registration.h"

#include "analytics/events/AbTestTracking.h"
#include "analytics/events/GamePlay.h"
#include "analytics/events/Meta.h"
#include "analytics/events/Onboarding.h"
#include "analytics/events/PlayerLifecycle.h"
#include "analytics/events/PluginTracking.h"
#include "analytics/events/Shared.h"
#include "analytics/events/TestTracking.h"
#include "analytics/events/WorldEvent.h"
#include "engine/base/Container.h"

namespace Vorsk::Dorvik::Events
{

void InstallEvents(Engine::ContainerBuilder& builder)
{
    builder.Single<TestTracking>();
    builder.Single<Meta>();
    builder.Single<GamePlay>();
    // AttributionEventSender takes this group by reference in its constructor, to report where an
    // installation came from.
    builder.Single<PlayerLifecycle>();
    builder.Single<WorldEvent>();
    builder.Single<AbTestTracking>();
    builder.Single<Shared>();
    builder.Single<Onboarding>();
    // A new group needs its include above and a line here.
    builder.Single<PluginTracking>();
}

} // namespace Vorsk::Dorvik::Events
