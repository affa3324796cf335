/*
 * Turns the texts of a game into calls on the game state and its results back into texts, without
 * knowing about sockets. AnswerHttp serves the few HTTP requests, while ReadCall and AnswerCall
 * take apart and answer one text of the websocket. Errors don't leave the answering functions:
 * they become a status of 400 or a frame of the kind "ERR".
 */
#include "tests/backend/Exchange.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include <array>
#include <exception>
#include <utility>

namespace Vorsk::Tests
{

namespace json = boost::json;

HttpAnswer AnswerHttp(GameState& game, std::string_view request, std::optional<PlayerId> player,
                      std::string_view body)
{
    // Raises an error for broken JSON and for anything but an object, which ends as a 400 below.
    const auto read = [&] { return json::parse({body.data(), body.size()}).as_object(); };
    const auto word = [&](json::value answer)
    { return json::serialize(game.Dialect.Tell(std::move(answer))); };
    try
    {
        if (request == "GET /v2/releaseinfo")
            return {.Body = word(game.Of(GameServer::World).at("releaseInfo"))};
        if (request == "POST /v2/login")
            return {.Body = word(game.LogIn(read())),
                    .Cookie = "GCLB=\"backend-1\"; Max-Age=600; Path=/; HttpOnly"};
        if (request == "POST /v2/bind")
            return player ? HttpAnswer{.Body = word(game.Bind(*player, read()))} : HttpAnswer{.Status = 401};
        return {.Status = 404};
    }
    catch (const std::exception&)
    {
        return {.Status = 400};
    }
}

std::optional<Frame> ReadCall(std::string_view text)
{
    std::array<std::string_view, 4> fields;
    for (std::string_view& field : fields)
    {
        const std::size_t end = text.find(':');
        if (end == std::string_view::npos)
            return std::nullopt;
        // Only the first four colons divide. From "1:REQ:7:A.B:{"x":1}" the fields are 1, REQ, 7
        // and A.B, and the rest stays whole with its own colons.
        field = text.substr(0, end);
        text.remove_prefix(end + 1);
    }
    if (fields[0] != "1" || fields[1] != "REQ")
        return std::nullopt;
    return Frame{"REQ", std::string(fields[2]), std::string(fields[3]), std::string(text)};
}

Frame AnswerCall(GameState& game, PlayerId caller, const Frame& call)
{
    try
    {
        // The id and the method are sent back unchanged, so that the game can match the answer to
        // its call.
        return {"RES", call.Id, call.Method,
                json::serialize(game.Answer(caller, call.Method, json::parse(call.Body).as_object()))};
    }
    catch (const std::exception& error)
    {
        return {"ERR", call.Id, call.Method, error.what()};
    }
}

} // namespace Vorsk::Tests
