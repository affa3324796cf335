#pragma once

#include <string>

namespace Vorsk::Shared::Online
{

// What a build must be told to reach its backend. Without a backend host the game plays offline.
struct OnlineSettings
{
    std::string BackendHost = {};
    std::string IngestionHost = {}; // of the analytics
    std::string IngestionToken = {};
    std::string StorePackageId = {};
    std::string StorePage = {};  // for phones that don't know the default link
    std::string InviteLink = {}; // leads those whom a player invites to the game

    // Where players rate the game and update it. Empty when it is in no store.
    std::string StoreLink() const
    {
        if (StorePage.empty() && !StorePackageId.empty())
            return "market://details?id=" + StorePackageId;
        return StorePage;
    }
};

// Where the backend is reached.
struct OnlineEnvironment
{
    std::string ProviderName; // for the player's user data line
    std::string SignInUrl = {};
    std::string BindUrl = {};
    std::string WebsocketURL = {};
    std::string DeviceIdUrl = {};
    std::string ReleaseInfoUrl = {};
    std::string DorvikEndpoint = {}; // takes the analytics
    std::string DorvikAuthToken = {};
    bool CheckForCookie = true; // a sign-in needs the cookie of the load balancer

    bool IsOnline() const { return !WebsocketURL.empty(); }
};

OnlineEnvironment LiveOnlineEnvironment(const OnlineSettings& settings);

// The others have no addresses until somebody needs them.
inline OnlineEnvironment DevOnlineEnvironment()
{
    return {.ProviderName = "D"};
}
inline OnlineEnvironment LocalOnlineEnvironment()
{
    return {.ProviderName = "LOC", .CheckForCookie = false};
}
inline OnlineEnvironment StableOnlineEnvironment()
{
    return {.ProviderName = "S"};
}

} // namespace Vorsk::Shared::Online
