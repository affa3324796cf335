#pragma once

#include "tests/backend/GameState.h"

#include <optional>
#include <string>
#include <string_view>

// What the server answers to the texts of a game, whatever brings them.
namespace Vorsk::Tests
{

struct HttpAnswer
{
    int Status = 200;
    std::string Body = {}; // JSON
    std::string Cookie = {};
};

// To "GET /v2/releaseinfo", "POST /v2/login" and "POST /v2/bind". Nobody but a player can bind.
HttpAnswer AnswerHttp(GameState& game, std::string_view request, std::optional<PlayerId> player,
                      std::string_view body);

// One text of the websocket: "1:REQ:id:Service.Operation:{...}". Answers are of the kind "RES" or "ERR".
struct Frame
{
    std::string Kind;
    std::string Id;
    std::string Method;
    std::string Body;

    std::string Text() const { return "1:" + Kind + ":" + Id + ":" + Method + ":" + Body; }
};

std::optional<Frame> ReadCall(std::string_view text);
Frame AnswerCall(GameState& game, PlayerId caller, const Frame& call);

} // namespace Vorsk::Tests
