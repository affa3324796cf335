#pragma once

#include "core/storage/Backend.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Task.h"

#include <boost/algorithm/string/predicate.hpp>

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
            const Engine::JsonDocument answer(json.Value->empty() ? "null" : *json.Value, {});
            if (IsOtherThan<Response>(answer.Root()))
                co_return Result<Response>::Error("The answer is to another question", true);
            std::optional<Response> record;
            Engine::ReadJson(answer.Root(), record);
            co_return Result<Response>{std::move(record), {}};
        }
        catch (...)
        {
            co_return Result<Response>::Error(Engine::Describe(std::current_exception()), true);
        }
    }

    // Any JSON object reads as a record. One that tells a reason in place of its fields, such as that the
    // server is overloaded, would leave the player without his coins.
    template <class Response>
    static bool IsOtherThan(Engine::JsonNode answer)
    {
        if constexpr (Engine::DescribedRecord<Response>)
        {
            const auto isField =
                []<template <class...> class List, class... Field>(std::string_view name, List<Field...>)
            { return sizeof...(Field) == 0 || (boost::algorithm::iequals(name, Field::name) || ...); };
            bool hasReason = false;
            if (answer.Kind() == Engine::JsonKind::Object)
                for (const Engine::JsonNode member : answer.Members())
                {
                    if (isField(member.Name(), Engine::FieldsOf<Response>()))
                        return false;
                    hasReason |= member.Name() == "message" || member.Name() == "error";
                }
            return hasReason;
        }
        return false;
    }
};

} // namespace Vorsk::Shared::Online
