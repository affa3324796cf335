#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Engine::Detail
{

// What a connection needs of a URL of the schemes http, https, ws and wss.
struct Address
{
    bool IsSecure = false;
    std::string Host;
    std::string Port;
    std::string HostAndPort; // as the URL has it
    std::string Target;      // path and query
};

// Nothing when the text is no such URL.
std::optional<Address> ParseAddress(std::string_view url);

} // namespace Engine::Detail
