/*
 * Puts the registrations of the game's services into one container builder: first the core
 * singles, then each subsystem through its own installer, and last the four groups of stored
 * records. The content path goes on to the levels, the store and the people.
 */
#include "app/services/GameServices.h"

#include "analytics/Registration.h"
#include "analytics/outside/Registration.h"
#include "app/records/StoredRecords.h"
#include "core/CurrentApplicationSessionData.h"
#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "core/LastKnownPlaySessionHandler.h"
#include "core/NotificationManager.h"
#include "core/NotificationScheduler.h"
#include "core/RetentionNotification.h"
#include "core/SharedEngineCallbacks.h"
#include "economy/Registration.h"
#include "economy/store/Registration.h"
#include "engine/base/Container.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Notifications.h"
#include "events/Registration.h"
#include "levels/Registration.h"
#include "online/Registration.h"
#include "online/StorageReloadHandler.h"
#include "people/Registration.h"

namespace Vorsk::Shared
{

void InstallGameServices(Engine::ContainerBuilder& builder, const std::filesystem::path& content)
{
    builder.Single<Core::PreferencesKeyValueStore>().As<Core::IKeyValueStore>();
    // Found by its interface, which is what the wallet's merging in InstallEconomyRecords asks the
    // scope for.
    builder.Single<Core::RealDateTimeProvider>().As<Core::IDateTimeProvider>();
    builder.Single<Core::LastKnownPlaySessionHandler>();
    builder.Single<Core::SharedEngineCallbacks>();
    builder.Single<Core::CurrentApplicationSessionData>();
    builder.Single<Core::NotificationManager>();
    builder.Single<Core::NotificationScheduler>();
    builder.Single<Core::RetentionNotification>();
    // The callback is only kept here and gets the finished scope, so it may stand above the
    // installers that follow.
    builder.OnBuilt([](Engine::Scope& scope)
                    { scope.Get<Core::RetentionNotification>(); }); // nobody else asks for it

    InstallAnalytics(builder);
    InstallOutsideServices(builder);
    Online::InstallOnline(builder);
    builder.Single<Online::StorageReloadHandler>();
    InstallLevels(builder, content);
    InstallEconomy(builder);
    InstallStore(builder, content);
    InstallPeople(builder, content);
    InstallWorldEvents(builder);
    // The factories of these records fetch the server's handler from the scope when they run, not
    // while they are being registered.
    InstallOnlineRecords(builder);
    InstallEconomyRecords(builder);
    InstallPeopleRecords(builder);
    InstallEventRecords(builder);
}

} // namespace Vorsk::Shared
