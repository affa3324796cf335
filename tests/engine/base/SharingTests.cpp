/*
 * Checks the links that sharing and support open when there is no native sheet or desk. Both
 * classes hand a finished link to the application, and Desk stands in for it and keeps the last
 * one for comparison.
 */
#include "engine/base/Application.h"
#include "engine/base/Sharing.h"
#include "engine/base/SupportDesk.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

namespace Engine
{

namespace
{

struct Desk final : IApplication
{
    std::string Version() const override { return {}; }
    std::string DeviceModel() const override { return {}; }
    std::string DeviceId() const override { return {}; }
    bool OpenLink(const std::string& url) override
    {
        // Reports success without opening anything.
        Opened = url;
        return true;
    }
    void Quit() override {}
    std::string Opened;
};

} // namespace

TEST(Sharing, WritesALetterWhereThereIsNoSheet)
{
    Desk desk;
    EXPECT_TRUE(LetterShareSheet(desk).Share({.Subject = "Play & win", .Text = "Grüße?"}));
    // Each byte of the UTF-8 text is escaped by itself, so ü becomes %C3%BC. A blank is %20, as a
    // plus sign would stay a plus in a mail.
    EXPECT_EQ(desk.Opened, "mailto:?subject=Play%20%26%20win&body=Gr%C3%BC%C3%9Fe%3F");
}

TEST(SupportDesk, IsAPageOrALetterWhereThereIsNoOther)
{
    Desk desk;
    LinkSupportDesk support(desk);
    // The user id follows a question mark, or an ampersand where the address already has a query.
    // A letter names the user in its subject instead.
    for (const auto& [domain, link] :
         {std::pair("https://help.our.game", "https://help.our.game?userId=7"),
          {"https://our.game/help?from=game", "https://our.game/help?from=game&userId=7"},
          {"mailto:help@our.game", "mailto:help@our.game?subject=User%207"}})
    {
        support.Install("", domain);
        support.Login({{"userId", "7"}});
        support.ShowFAQs({});
        EXPECT_EQ(desk.Opened, link);
    }
}

} // namespace Engine
