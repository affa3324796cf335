#include "online/OnlineEnvironment.h"

namespace Vorsk::Shared::Online
{

OnlineEnvironment LiveOnlineEnvironment(const OnlineSettings& settings)
{
    OnlineEnvironment live{.ProviderName = "L"};
    if (!settings.IngestionHost.empty())
    {
        live.DorvikEndpoint = "https://" + settings.IngestionHost;
        live.DorvikAuthToken = settings.IngestionToken;
    }
    if (!settings.BackendHost.empty())
    {
        const std::string backend = "https://" + settings.BackendHost;
        live.SignInUrl = backend + "/v2/login";
        live.BindUrl = backend + "/v2/bind";
        live.WebsocketURL = "wss://" + settings.BackendHost + "/v1/stream";
        live.DeviceIdUrl = backend + "/v2/device";
        live.ReleaseInfoUrl = backend + "/v2/releaseinfo";
    }
    return live;
}

} // namespace Vorsk::Shared::Online
