#pragma once

#include "engine/base/Task.h"

#include <functional>
#include <string>

namespace Engine
{
class IHttpClient;
}

namespace Vorsk::Switcher
{

struct GameRound;

// Sends rounds to the backend.
// Nothing in the game uses this.
class GameRoundStatisticsApi
{
public:
    using AuthTokenProvider = std::function<std::string()>;

    GameRoundStatisticsApi(AuthTokenProvider token, std::string serverUrl, Engine::IHttpClient& http);

    // False when the server refuses it. Raises an error when no answer comes.
    Engine::Task<bool> RecordGameRound(GameRound gameRound);

private:
    AuthTokenProvider _token;
    std::string _serverUrl;
    Engine::IHttpClient& _http;
};

} // namespace Vorsk::Switcher
