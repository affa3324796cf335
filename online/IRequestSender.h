#pragma once

#include "core/storage/Backend.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Task.h"

#include <exception>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace Vorsk::Shared::Online
{

// The single door to the backend.
class IRequestSender
{
public:
    virtual ~IRequestSender() = default;

    // Calls a method such as "FriendService.LoadFriends". The request is on its way when this returns, also
    // if nobody awaits the answer.
    template <class Response, class Request>
    Engine::Task<Result<Response>> SendRequest(std::string_view method, const Request& request)
    {
        return DecodeAsync<Response>(SendTextAsync(method, Engine::ToJson(request)));
    }

protected:
    // The texts are JSON.
    virtual Engine::Task<Result<std::string>> SendTextAsync(std::string_view method, std::string request) = 0;

private:
    template <class Response>
    static Engine::Task<Result<Response>> DecodeAsync(Engine::Task<Result<std::string>> answer)
    {
        const Result<std::string> json = co_await std::move(answer);
        if (json.HasError())
            co_return Result<Response>::Error(json.ErrorMessage, json.IsInDoubt);
        try
        {
            co_return Result<Response>{Engine::FromJson<std::optional<Response>>(*json.Value), {}};
        }
        catch (...)
        {
            co_return Result<Response>::Error(Engine::Describe(std::current_exception()), true);
        }
    }
};

} // namespace Vorsk::Shared::Online
