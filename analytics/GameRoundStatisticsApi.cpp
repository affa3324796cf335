#include "analytics/GameRoundStatisticsApi.h"

#include "analytics/GameRoundStatistics.h"
#include "engine/base/Json.h"
#include "engine/net/IHttpClient.h"

#include <random>
#include <stdexcept>
#include <utility>

namespace Vorsk::Switcher
{

GameRoundStatisticsApi::GameRoundStatisticsApi(AuthTokenProvider token, std::string serverUrl,
                                               Engine::IHttpClient& http)
    : _token(std::move(token))
    , _serverUrl(std::move(serverUrl))
    , _http(http)
{
}

Engine::Task<bool> GameRoundStatisticsApi::RecordGameRound(GameRound gameRound)
{
    std::random_device random;
    const std::string boundary = "round-" + std::to_string(random()) + "-" + std::to_string(random());
    std::string form;
    const auto add = [&](const char* name, const std::string& value)
    {
        form += "--" + boundary + "\r\nContent-Type: text/plain; charset=utf-8\r\n" +
                "Content-Disposition: form-data; name=\"" + name + "\"\r\n\r\n" + value + "\r\n";
    };
    add("levelId", gameRound.LevelId);
    add("levelVersion", std::to_string(gameRound.LevelVersion));
    add("clientVersion", gameRound.ClientVersion);
    add("platform", gameRound.Platform);
    add("levelProgression", Engine::ToJson(gameRound.LevelProgression));
    add("movesLeft", std::to_string(gameRound.Moves));
    add("duration", std::to_string(gameRound.Duration));
    add("pgbUsed", std::to_string(gameRound.PreGameBoostersUsed));
    add("igbUsed", std::to_string(gameRound.InGameBoostersUsed));
    add("continues", std::to_string(gameRound.Continues));
    add("remainingBlockers", std::to_string(gameRound.RemainingBlockers));
    form += "--" + boundary + "--\r\n";

    const Engine::HttpResponse response =
        co_await _http.SendAsync({.Method = Engine::HttpMethod::Post,
                                  .Url = _serverUrl + "/api/round/record",
                                  .Headers = {{"Authorization", "Bearer " + _token()}},
                                  .ContentType = "multipart/form-data; boundary=" + boundary,
                                  .Body = std::move(form)});
    if (response.Status == 0)
        throw std::runtime_error(response.Error);
    co_return !response.HasError();
}

} // namespace Vorsk::Switcher
