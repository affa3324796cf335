#pragma once

#include "app/Root.h"
#include "engine/stage/Content.h"
#include "tests/backend/GameServer.h"

#include <string>

namespace Vorsk::Shared
{

// For tests that are games: the server is there before them.
struct WithServer
{
    Tests::GameServer Server{Tests::GameServer::Security::Tls};
};

// Of a game that plays with this server, which has to be a secure one.
inline RootSettings SettingsFor(const Tests::GameServer& server)
{
    const std::string url = server.Url("");
    return {.Content = Engine::ContentFolder(),
            .Online = {.BackendHost = url.substr(url.find("//") + 2),
                       .StorePackageId = "our.game",
                       .InviteLink = "https://our.game"},
            .Seed = 11,
            .Network = {.TrustedCertificates = server.Certificate()}};
}

} // namespace Vorsk::Shared
