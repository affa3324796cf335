#include "events/Registration.h"

#include "analytics/events/Meta.h"
#include "analytics/events/WorldEvent.h"
#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "core/NotificationScheduler.h"
#include "core/SharedEngineCallbacks.h"
#include "economy/ICurrencyInventory.h"
#include "engine/base/Container.h"
#include "engine/base/FrameClock.h"
#include "events/CollectionManager.h"
#include "events/DuelEventManager.h"
#include "events/EndOfContentManager.h"
#include "events/EventPrizes.h"
#include "events/GrandShow.h"
#include "events/OnlineEventManager.h"
#include "events/PetWhereabouts.h"
#include "events/RaceManagers.h"
#include "events/StartReminders.h"
#include "events/WorldEventManager.h"
#include "events/WorldMissionManager.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/LevelRuntimeManager.h"
#include "online/IInboxManager.h"
#include "online/IRPCHandler.h"
#include "online/QueuedActionService.h"
#include "online/ReleaseMetaDataCache.h"
#include "online/VersionUpdateService.h"
#include "people/AlertManager.h"
#include "people/ExtraLifeManager.h"
#include "people/IUserProfileManager.h"
#include "people/PetLureLog.h"
#include "people/PetNews.h"
#include "people/SaveLureManager.h"
#include "people/UserStatsManager.h"

namespace Vorsk::Shared
{

void InstallWorldEvents(Engine::ContainerBuilder& builder)
{
    builder.Single<WorldEventManager>();
    builder.Single<WorldMissionManager>();
    builder.Single<NurtureYard>();
    builder.Single<LevelContests>();
    builder.Single<CollectionManager::Parties>();
    builder.Single<CollectionManager>();
    builder.Single<EventPrizes>();
    builder.Single<OnlineEventManager::Parties>();
    builder.Single<OnlineEventManager>().AsSelf().As<IOnlineEventManager, IEndOfContentEvent>();
    // It finds the level that a killed game has won, also when somebody signs in before home opens.
    builder.OnBuilt([](Engine::Scope& scope) { scope.Get<CollectionManager>().PayWaitingLevel(); });
    // The end of an event may be known before home opens, too.
    builder.OnBuilt([](Engine::Scope& scope) { scope.Get<EventPrizes>(); });
    builder.Single<StartReminders>();
    builder.OnBuilt([](Engine::Scope& scope) { scope.Get<StartReminders>(); });
    builder.Single<AgilityRaceManager>();
    builder.Single<EnduranceRaceManager>();
    builder.Single<DuelEventManager::Parties>();
    builder.Single<DuelEventManager>();
    builder.Single<EndOfContentManager::Parties>();
    builder.Single<EndOfContentManager>().AsSelf().As<IEndOfContentTargets>();
    builder.Single<GrandShow::Parties>();
    builder.Single<GrandShow>();
    builder.Single<PetWhereabouts>();
}

} // namespace Vorsk::Shared
