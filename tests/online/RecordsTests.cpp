/*
 * Checks two text formats in which small differences matter: the JSON of default records, compared
 * character by character, and the load balancer's cookie header, run through a table of headers
 * with the cookie and lifetime expected from each.
 */
#include "engine/base/Json.h"
#include "online/Cookie.h"
#include "online/InboxRecords.h"

#include <gtest/gtest.h>

namespace Vorsk::Shared::Online
{

namespace
{

using namespace std::chrono_literals;

TEST(Records, WriteNullForWhatIsAbsent)
{
    // Absent texts and objects are written as null and not left out, while numbers are 0 and empty
    // maps {}.
    EXPECT_EQ(Engine::ToJson(UserProfile()), R"({"id":0,"name":null,"country":null,"avatar":null,"pet":null,)"
                                             R"("level":0,"lastSeen":0,"created":0})");
    EXPECT_EQ(Engine::ToJson(ConsumablesInventory()), R"({"items":{},"temporalItems":{}})");
}

TEST(Cookies, AreReadFromTheLoadBalancersHeader)
{
    const auto now = Engine::DateTime::FromUnixMilliseconds(1'700'000'000'000);
    // Without a max-age the cookie lasts 600 s, with an unreadable one 0 s, and of two the first
    // counts. The cookie's name must match in case and come first, but empty parts before it are
    // skipped.
    const struct
    {
        const char* Header;
        const char* Sent; // empty for no cookie
        std::chrono::seconds Lifetime;
    } cases[] = {{"GCLB=\"xyz\"; Max-Age=120; Path=/", "GCLB=xyz;", 120s},
                 {"GCLB=xyz", "GCLB=xyz;", 600s},
                 {"GCLB=xyz; max-age=soon", "GCLB=xyz;", 0s},
                 {"; GCLB=xyz;max-age= 5 ;max-age=9", "GCLB=xyz;", 5s},
                 {"GCLB=a=b", "GCLB=a=b;", 600s},
                 {"gclb=xyz", "", 0s},
                 {"SID=1; GCLB=xyz", "", 0s},
                 {"", "", 0s}};
    for (const auto& [header, sent, lifetime] : cases)
    {
        SCOPED_TRACE(header);
        const std::optional<Cookie> cookie = ParseCookie(header, now);
        EXPECT_EQ(cookie ? cookie->ToCookieString() : "", sent);
        EXPECT_EQ(cookie.value_or(Cookie{.ExpiryTime = now}).ExpiryTime, now + lifetime);
    }
}

} // namespace
} // namespace Vorsk::Shared::Online
