/*
 * Posts one finished round to the backend as a multipart form and tells whether it was accepted.
 * The numbers are written as text, and the login token is asked for anew with each request.
 * Nothing is kept between calls, and nothing is sent again after a failure.
 */
#include "analytics/GameRoundStatisticsApi.h"

#include "analytics/GameRoundStatistics.h"
#include "engine/base/Json.h"
#include "engine/net/IHttpClient.h"
#include "engine/net/MultipartForm.h"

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

// The round is taken by value because the coroutine then owns its copy, whatever the caller does
// with its own while the request is under way.
Engine::Task<bool> GameRoundStatisticsApi::RecordGameRound(GameRound gameRound)
{
    Engine::MultipartForm form;
    form.Add("levelId", gameRound.LevelId);
    form.Add("levelVersion", std::to_string(gameRound.LevelVersion));
    form.Add("clientVersion", gameRound.ClientVersion);
    form.Add("platform", gameRound.Platform);
    form.Add("levelProgression", Engine::ToJson(gameRound.LevelProgression));
    form.Add("movesLeft", std::to_string(gameRound.Moves));
    form.Add("duration", std::to_string(gameRound.Duration));
    form.Add("pgbUsed", std::to_string(gameRound.PreGameBoostersUsed));
    form.Add("igbUsed", std::to_string(gameRound.InGameBoostersUsed));
    form.Add("continues", std::to_string(gameRound.Continues));
    form.Add("remainingBlockers", std::to_string(gameRound.RemainingBlockers));

    // Content type and body must come from the same form: the type names the boundary that parts
    // the fields in the body.
    const Engine::HttpResponse response =
        co_await _http.SendAsync({.Method = Engine::HttpMethod::Post,
                                  .Url = _serverUrl + "/api/round/record",
                                  .Headers = {{"Authorization", "Bearer " + _token()}},
                                  .ContentType = form.ContentType(),
                                  .Body = form.Body()});
    // Status 0 stands for no answer, so this goes to the awaiting caller as an exception, apart
    // from a refusal, which is a plain false.
    if (response.Status == 0)
        throw std::runtime_error(response.Error);
    co_return !response.HasError();
}

} // namespace Vorsk::Switcher
