/*
 * Splits a URL with Boost.URL into the parts a connection needs, and refuses text without a host
 * or with another scheme.
 */
#include "engine/net/Address.h"

// The distribution's header files hold the whole library.
#include <boost/url/src.hpp>
#include <boost/url/url_view.hpp>

namespace Engine::Detail
{

std::optional<Address> ParseAddress(std::string_view text)
{
    const auto url = boost::urls::parse_uri({text.data(), text.size()});
    if (!url || url->encoded_host().empty())
        return std::nullopt;

    const std::string scheme = url->scheme();
    const bool isSecure = scheme == "https" || scheme == "wss";
    if (!isSecure && scheme != "http" && scheme != "ws")
        return std::nullopt;

    Address address;
    address.IsSecure = isSecure;
    // An IPv6 host loses its brackets here: "[::1]:8080" gives the host "::1", while HostAndPort
    // keeps the text as written.
    address.Host = url->host_address();
    address.Port = url->has_port() ? std::string(url->port()) : isSecure ? "443" : "80";
    address.HostAndPort = url->encoded_host_and_port();
    address.Target = url->encoded_target();
    if (!address.Target.starts_with('/'))
        address.Target.insert(0, "/");
    return address;
}

} // namespace Engine::Detail
