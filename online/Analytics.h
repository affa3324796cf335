#pragma once

#include <cstdint>
#include <string_view>

// What the online client tells the analytics and hears from them.
namespace Vorsk::Shared::Online
{

class ISessionIdProvider
{
public:
    virtual ~ISessionIdProvider() = default;

    // Begins a session when there is none.
    virtual std::int64_t GetSession() = 0;
};

class IPlayerLifecycle
{
public:
    virtual ~IPlayerLifecycle() = default;
    virtual void UserIdChanged2(std::int64_t oldUser) = 0;
};

class IMeta
{
public:
    virtual ~IMeta() = default;
    virtual void UiInteraction(std::string_view interactionName, std::string_view interactionType) = 0;
};

} // namespace Vorsk::Shared::Online
