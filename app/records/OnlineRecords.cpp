#include "app/records/StoredRecords.h"
#include "core/storage/PureJsonDataStore.h"
#include "core/storage/StorageRegistration.h"
#include "online/Cookie.h"
#include "online/IInboxManager.h"
#include "online/IRPCHandler.h"
#include "online/PlayerIdListStorages.h"
#include "online/QueuedActionService.h"
#include "online/ReleaseMetadata.h"
#include "online/SignInSource.h"

#include <memory>
#include <vector>

namespace Vorsk::Shared
{

using Engine::ContainerBuilder;
using Engine::Scope;

void InstallOnlineRecords(ContainerBuilder& builder)
{
    using namespace Online;
    RegisterLocalStorage<SignInData>(builder, "sign_in_data");
    RegisterLocalStorage<std::vector<MessageId>>(builder, "seen_message_list");
    RegisterLocalStorage<std::vector<ReleaseMetadata>>(builder, "CachedVersionDataList");
    RegisterLocalStorage<std::vector<QueuedAction>>(builder, "QueuedSharedActions");

    // Lists of players are one type of record, so these two are found by their own classes.
    builder
        .Single<ExtraLifeOnlineOffline>(
            [](Scope& scope)
            {
                return std::make_unique<ExtraLifeOnlineOffline>(
                    GetStorageServices(scope), scope.Get<IRPCHandler>().FriendService.GatheredLivesLoad,
                    scope.Get<IRPCHandler>().FriendService.GatheredLivesSave, "ExtraLifePlayerIdList");
            })
        .AsSelf()
        .As<IMutableStorage<>>();
    builder
        .Single<SaveTargetOnlineOffline>(
            [](Scope& scope)
            {
                return std::make_unique<SaveTargetOnlineOffline>(
                    GetStorageServices(scope), scope.Get<IRPCHandler>().SaveLureService.SaveTargets,
                    "SaveTargets");
            })
        .AsSelf()
        .As<IImmutableStorage<>>();

    // In a file of its own.
    builder
        .Single<PureJsonDataStore<Cookie>>(
            [](Scope& scope) {
                return std::make_unique<PureJsonDataStore<Cookie>>(scope.Get<Engine::Worker>(),
                                                                   "gclb-cookie");
            })
        .As<IPureJsonDataStore<Cookie>>();
}

} // namespace Vorsk::Shared
