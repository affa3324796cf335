/*
 * Cuts a set-cookie header at its semicolons: the first part that isn't empty must be the load
 * balancer's cookie, and the later ones are searched for max-age. The helpers only move views over
 * the header; text is copied when the cookie is built.
 */
#include "online/Cookie.h"

#include "engine/base/ParseNumber.h"

#include <boost/algorithm/string/predicate.hpp>

#include <chrono>
#include <cstddef>
#include <cstdint>

namespace Vorsk::Shared::Online
{

namespace
{

constexpr std::string_view cookieName = "GCLB";

// The text up to the separator, which is taken off the rest.
std::string_view TakeUntil(char separator, std::string_view& rest)
{
    const std::size_t end = rest.find(separator);
    const std::string_view taken = rest.substr(0, end);
    // Without a separator all of the text is taken and the rest becomes empty, which ends the loop
    // in ParseCookie.
    rest = end == std::string_view::npos ? std::string_view() : rest.substr(end + 1);
    return taken;
}

std::string_view Trim(std::string_view text, std::string_view unwanted)
{
    const std::size_t start = text.find_first_not_of(unwanted);
    return start == std::string_view::npos ? std::string_view()
                                           : text.substr(start, text.find_last_not_of(unwanted) - start + 1);
}

std::string_view Trim(std::string_view text)
{
    return Trim(text, " \t\r\n");
}

} // namespace

std::optional<Cookie> ParseCookie(std::string_view header, Engine::DateTime now)
{
    std::optional<Cookie> cookie;
    // Stays empty until the first max-age; later ones are ignored.
    std::optional<std::chrono::seconds> lifetime;
    while (!header.empty())
    {
        std::string_view value = TakeUntil(';', header);
        if (value.empty())
            continue;
        value = Trim(value);
        // Only the first equals sign splits, so "GCLB=a=b" has the value a=b.
        const std::string_view name = TakeUntil('=', value);
        if (!cookie)
        {
            if (name != cookieName)
                return {};
            cookie = Cookie{std::string(name), std::string(Trim(value, "\""))};
        }
        else if (!lifetime && boost::algorithm::iequals(name, "max-age"))
        {
            // What is no number counts as nothing, so such a cookie has expired.
            lifetime = std::chrono::seconds(Engine::ParseNumber<std::int32_t>(Trim(value)).value_or(0));
        }
    }
    // "GCLB=abc; Max-Age=60" expires 60 seconds from now, and "GCLB=abc" after ten minutes.
    if (cookie)
        cookie->ExpiryTime = now + lifetime.value_or(std::chrono::minutes(10));
    return cookie;
}

} // namespace Vorsk::Shared::Online
