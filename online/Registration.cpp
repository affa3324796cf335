#include "online/Registration.h"

#include "analytics/events/ISessionIdProvider.h"
#include "analytics/events/Meta.h"
#include "analytics/events/PlayerLifecycle.h"
#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "core/storage/PureJsonDataStore.h"
#include "engine/base/Application.h"
#include "engine/base/Container.h"
#include "engine/base/SecretStore.h"
#include "engine/net/HttpClient.h"
#include "engine/net/Network.h"
#include "engine/net/Websocket.h"
#include "online/BackOffController.h"
#include "online/ConnectionHandler.h"
#include "online/CookieManager.h"
#include "online/DeviceIdProvider.h"
#include "online/IRPCHandler.h"
#include "online/InboxManager.h"
#include "online/NotificationHandlerRegistry.h"
#include "online/OnlineEnvironment.h"
#include "online/PingSender.h"
#include "online/QueuedActionService.h"
#include "online/ReleaseMetaDataCache.h"
#include "online/ServerLoggerService.h"
#include "online/SignInManager.h"
#include "online/SignInPlayerTracking.h"
#include "online/SignInService.h"
#include "online/VersionUpdateService.h"
#include "online/WebsocketRequestHandler.h"

#include <memory>

namespace Vorsk::Shared::Online
{

void InstallOnline(Engine::ContainerBuilder& builder)
{
    builder.Single<OnlineEnvironment>(
        [](Engine::Scope& scope)
        { return std::make_unique<OnlineEnvironment>(LiveOnlineEnvironment(scope.Get<OnlineSettings>())); });
    builder.Single<Engine::HttpClient>().As<Engine::IHttpClient>();
    builder
        .Single<Engine::Websocket>(
            [](Engine::Scope& scope)
            {
                return std::make_unique<Engine::Websocket>(scope.Get<Engine::Network>(),
                                                           scope.Get<OnlineEnvironment>().WebsocketURL);
            })
        .As<Engine::IWebsocket>();

    builder.Single<SignInManager>().As<ISignInManager>();
    builder.OnBuilt([](Engine::Scope& scope) { scope.Get<ISignInManager>(); }); // before anybody connects

    builder.Single<WebsocketRequestHandler>().As<IRequestSender>();
    builder.Single<NotificationHandlerRegistry>();
    builder.Single<PingSender>();
    builder.Single<IRPCHandler>();
    builder.Single<BackOffController>();

    builder.Single<DeviceIdProvider>();
    builder.Single<CookieManager>();
    builder.Single<SignInPlayerTracking>();
    builder.OnBuilt([](Engine::Scope& scope)
                    { scope.Get<SignInPlayerTracking>(); }); // nobody else asks for it
    builder.Single<SignInService::Parties>();
    builder.Single<SignInService>().As<ISignInService, ICurrentUser>();
    builder.Single<ConnectionHandler>().As<IConnectionHandler>();

    builder.Single<InboxManager>().As<IInboxManager>();

    builder.Single<VersionUpdateService>().As<IVersionUpdateService>();
    builder.Single<ReleaseMetaDataCache>();
    builder.Single<QueuedActionService>();
    builder.Single<ServerLoggerService>();
}

} // namespace Vorsk::Shared::Online
