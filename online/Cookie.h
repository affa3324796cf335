#pragma once

#include "engine/base/DateTime.h"

#include <boost/describe/class.hpp>

#include <optional>
#include <string>
#include <string_view>

namespace Vorsk::Shared::Online
{

// Sends the player to the same server behind the load balancer again.
struct Cookie
{
    std::string Name = {};
    std::string Value = {};
    Engine::DateTime ExpiryTime = Engine::DateTime::FromUnixMilliseconds(0);

    // As a request sends it back.
    std::string ToCookieString() const { return Name + '=' + Value + ';'; }
};
BOOST_DESCRIBE_STRUCT(Cookie, (), (Name, Value, ExpiryTime))

// Reads a "set-cookie" header. Nothing when it sets another cookie than the load balancer's.
std::optional<Cookie> ParseCookie(std::string_view header, Engine::DateTime now);

} // namespace Vorsk::Shared::Online
