#pragma once

#include "engine/base/Json.h"

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace Vorsk::Shared::Online
{

// Who is told of which server notification.
class NotificationHandlerRegistry
{
public:
    // Replaces an earlier handler of the same notification.
    template <class T>
    void Register(std::string name, std::function<void(const T&)> handler)
    {
        _handlers[std::move(name)] = [handle = std::move(handler)](std::string_view json)
        { handle(Engine::FromJson<T>(json)); };
    }

    // False when nobody is registered. Raises when the payload can't be read.
    bool TryInvoke(const std::string& name, std::string_view payload) const
    {
        const auto found = _handlers.find(name);
        if (found == _handlers.end())
            return false;
        found->second(payload);
        return true;
    }

private:
    std::unordered_map<std::string, std::function<void(std::string_view)>> _handlers;
};

} // namespace Vorsk::Shared::Online
