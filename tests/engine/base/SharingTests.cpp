#include "engine/base/Application.h"
#include "engine/base/Sharing.h"

#include <gtest/gtest.h>

#include <string>

namespace Engine
{

TEST(Sharing, WritesALetterWhereThereIsNoSheet)
{
    struct Desk final : IApplication
    {
        std::string Version() const override { return {}; }
        std::string DeviceModel() const override { return {}; }
        std::string DeviceId() const override { return {}; }
        void OpenLink(const std::string& url) override { Opened = url; }
        void Quit() override {}
        std::string Opened;
    } desk;
    EXPECT_TRUE(LetterShareSheet(desk).Share({.Subject = "Play & win", .Text = "Grüße?"}));
    EXPECT_EQ(desk.Opened, "mailto:?subject=Play%20%26%20win&body=Gr%C3%BC%C3%9Fe%3F");
}

} // namespace Engine
