/*
 * Creates a card on a task board over HTTP and attaches texts or pictures to it. CreateCardAsync
 * comes first, as it yields the id that the uploads need, and both kinds of upload end in
 * AttachAsync. An error in a response is logged: a card that failed yields no id, while a failed
 * attachment is not reported to the caller.
 */
#include "developer/diagnostics/TaskBoard.h"

#include "core/Debug.h"
#include "engine/base/Json.h"
#include "engine/base/UriEscape.h"
#include "engine/net/IHttpClient.h"
#include "engine/net/MultipartForm.h"
#include "engine/stage/Stage.h"

#include <boost/describe/class.hpp>

#include <chrono>
#include <utility>

namespace Vorsk::Shared::Utils
{

namespace
{

struct CardAnswer
{
    // Stays empty if the answer has no id, which GetCardIdFromResponse logs as an error of its
    // own.
    std::optional<std::string> id;
};
BOOST_DESCRIBE_STRUCT(CardAnswer, (), (id))

} // namespace

TaskBoard::TaskBoard(TaskBoardSettings settings, Engine::IHttpClient& http, Engine::Stage& stage,
                     TakePicture takePicture)
    : _settings(std::move(settings))
    , _http(http)
    , _stage(stage)
    , _takePicture(std::move(takePicture))
{
}

// Comes without a separator in front, so the caller puts "&" or "?" before it, depending on
// whether a query has begun.
std::string TaskBoard::Authorization() const
{
    return "key=" + Engine::EscapeUri(_settings.ApiKey) + "&token=" + Engine::EscapeUri(_settings.Token);
}

Engine::Task<std::optional<std::string>> TaskBoard::CreateCardAsync(std::string name, std::string description)
{
    // Name and description travel in the query, so they must be escaped: a plain "&" in a
    // description would end it there and begin another parameter.
    const Engine::HttpResponse response = co_await _http.SendAsync(
        {.Method = Engine::HttpMethod::Post,
         .Url = _settings.Address + "/1/cards?idList=" + Engine::EscapeUri(_settings.ListId) + "&name=" +
                Engine::EscapeUri(name) + "&desc=" + Engine::EscapeUri(description) + "&" + Authorization(),
         .ContentType = "application/x-www-form-urlencoded"});
    if (!response.HasError())
        co_return GetCardIdFromResponse(response.Body);
    Debug::LogError("No bug card: " + response.Error);
    co_return std::nullopt;
}

std::optional<std::string> TaskBoard::GetCardIdFromResponse(std::string_view response)
{
    // An answer that can't be parsed and one without an id both end as nullopt, so the caller has
    // a single case to check.
    try
    {
        if (std::optional<std::string> id = Engine::FromJson<CardAnswer>(response).id)
            return id;
        Debug::LogError("No bug card: the answer names none");
    }
    catch (const Engine::JsonError& error)
    {
        Debug::LogError(std::string("JSON Parsing Error: ") + error.what());
    }
    return std::nullopt;
}

// The strings are taken by value, as the coroutine uses them after the call has returned.
// contentType is a bare pointer and has to live as long, which the literals passed below do.
Engine::Task<> TaskBoard::AttachAsync(std::string cardId, std::string data, const char* contentType,
                                      std::string fileName)
{
    Engine::MultipartForm form;
    form.Add("file", data, contentType, fileName);
    // Type and body come from the same form, because a multipart type names the boundary that
    // separates the parts of its body.
    const Engine::HttpResponse response =
        co_await _http.SendAsync({.Method = Engine::HttpMethod::Post,
                                  .Url = _settings.Address + "/1/cards/" + Engine::EscapeUri(cardId) +
                                         "/attachments?" + Authorization(),
                                  .ContentType = form.ContentType(),
                                  .Body = form.Body()});
    if (response.HasError())
        Debug::LogError(fileName + " is not on the bug card: " + response.Error);
}

Engine::Task<> TaskBoard::UploadStringAttachmentAsync(std::string cardId, std::string stringData,
                                                      std::string fileName)
{
    return AttachAsync(std::move(cardId), std::move(stringData), "text/plain", std::move(fileName));
}

Engine::Task<> TaskBoard::UploadImageAttachmentAsync(std::string cardId, std::string imageData,
                                                     std::string fileName)
{
    return AttachAsync(std::move(cardId), std::move(imageData), "image/png", std::move(fileName));
}

Engine::Task<> TaskBoard::UploadImageAttachmentAsync(std::string cardId, std::string fileName)
{
    co_await _stage.Clock.DelayAsync(std::chrono::milliseconds(200));
    co_await _stage.Ticked; // everything that this frame moves is in its place by then
    // The picture is taken only now, after both waits, and goes to the overload that accepts
    // finished image data.
    co_await UploadImageAttachmentAsync(std::move(cardId), _takePicture(), std::move(fileName));
}

} // namespace Vorsk::Shared::Utils
