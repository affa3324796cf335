/*
 * Presses the console's button for a bug report in a running game and checks what reaches the task
 * board, played by a local server. A report first creates a card and then, if the answer names its
 * id, attaches the log and a picture to it. The fixture collects the log lines as well, to see
 * what a failure tells and that the keys stay out of it.
 */
#include "app/ServerSettings.h"
#include "core/Debug.h"
#include "core/DeviceInfo.h"
#include "developer/DeveloperAtPlay.h"
#include "developer/console/GameConsole.h"
#include "developer/diagnostics/TaskBoard.h"
#include "engine/base/UriEscape.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace Vorsk::Developer
{

using Tests::Fault;
using Tests::GameServer;

// A game whose developers have a task board.
class BugReport : public testing::Test
{
protected:
    // Both hold characters with a meaning in a query. Unescaped, the & and = of the token would
    // begin a parameter of their own; Secrets below has the escaped form.
    static constexpr auto Key = "the secret key";
    static constexpr auto Token = "a&token=of ours";

    // Presses the button for it, after which the board gets so many requests.
    void Report(std::size_t requests)
    {
        Tools.Services().Get<Console::GameConsole>().ExecuteButton(
            "Vorsk.Shared.SharedConsoleCommands.ReportBug");
        Game.StepUntil([&] { return Requests().size() == requests; }, 600);
        Game.Step(30);
    }
    std::vector<Tests::ReceivedRequest> Requests()
    {
        std::vector<Tests::ReceivedRequest> requests = Server.Requests();
        // The game asks the same server for other things too, which don't count here.
        std::erase_if(requests, [](const auto& request) { return !request.Path.starts_with("/1/cards"); });
        return requests;
    }
    std::string CreationPath()
    {
        // Made from the same application, device and screen as the real report, so the whole path
        // can be compared.
        const std::string report = Core::GetDeviceInfoString(
            Game.Get<Engine::IApplication>(), Game.Get<Engine::IDevice>(), Game.Root->Stage().Screen.Size);
        return "/1/cards?idList=list%207&name=Bug%20in%20Start%2C%20version%201%2E0%2E0&desc=" +
               Engine::EscapeUri(report) + "&" + Secrets;
    }

    const std::string Secrets = "key=the%20secret%20key&token=a%26token%3Dof%20ours";
    // The id is card/9, whose slash must be escaped or it would split the path.
    const std::string Attachments = "/1/cards/card%2F9/attachments?" + Secrets;
    GameServer Server{GameServer::Security::Tls};
    // Log comes before Sink, which writes to it, and both come before Game, so lines from its
    // start are caught and the sink is gone before the list.
    std::vector<std::string> Log;
    Engine::LogSink Sink{[this](Engine::LogLevel, std::string_view text) { Log.emplace_back(text); }};
    Shared::PlayedGame Game{[this]
                            {
                                Shared::RootSettings settings = Shared::SettingsFor(Server);
                                settings.Content = ContentFolder();
                                return settings;
                            }()};
    // Stands in for the picture of the screen. A byte beyond ASCII, line breaks and dashes like
    // those of a part's border show that the bytes arrive unchanged.
    DeveloperTools Tools{*Game.Root, {Server.Url(""), Key, Token, "list 7"}, [] {
                             return std::string("\x89PNG\r\n--a picture");
                         }};
};

TEST_F(BugReport, BringsTextAndPictureToTheBoard)
{
    ASSERT_TRUE(Game.StepUntil([this] { return Game.Consent() != nullptr; }));
    // With the status 200 this is no refusal but simply the answer to give.
    Server.Spoil(CreationPath(), Fault::Refused(R"({"id":"card/9","name":"Bug"})", 200));
    // Twice, because the log and the picture go to the same path.
    Server.Spoil(Attachments, Fault::Refused("{}", 200), 2);
    Debug::Log("The cat is blue");
    Game.Step();
    Report(3);

    std::vector<Tests::ReceivedRequest> requests = Requests();
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests[0].Path, CreationPath());
    EXPECT_EQ(requests[0].Body, "");
    // The attachments are told apart by their content, so it doesn't matter which arrives first.
    const auto text = std::ranges::find_if(requests, [](const auto& request)
                                           { return request.Body.find("log.txt") != std::string::npos; });
    const auto picture = std::ranges::find_if(
        requests, [](const auto& request) { return request.Body.find("screen.png") != std::string::npos; });
    ASSERT_TRUE(text != requests.end() && picture != requests.end());
    EXPECT_THAT(text->Body, testing::HasSubstr("name=\"file\"; filename=\"log.txt\"\r\n\r\n"));
    EXPECT_THAT(text->Body, testing::HasSubstr("The cat is blue\n"));
    EXPECT_THAT(picture->Body, testing::HasSubstr("Content-Type: image/png\r\n"));
    EXPECT_THAT(picture->Body, testing::HasSubstr("\r\n\r\n\x89PNG\r\n--a picture\r\n--part-"));
    EXPECT_EQ(Log.back(), "Reported the bug on card card/9");
}

TEST_F(BugReport, LogsWhatFailsWithoutItsKeys)
{
    ASSERT_TRUE(Game.StepUntil([this] { return Game.Consent() != nullptr; }));
    // Without a card there is nothing to attach to, so this press makes one request, as do the
    // next two.
    Report(1); // the server has no such page
    EXPECT_THAT(Log, testing::Contains("No bug card: 404 Not Found"));
    Server.Spoil(CreationPath(), Fault::Refused("Welcome", 200));
    Report(2);
    EXPECT_THAT(Log, testing::Contains(testing::StartsWith("JSON Parsing Error: ")));
    Server.Spoil(CreationPath(), Fault::Refused("{}", 200));
    Report(3);
    EXPECT_THAT(Log, testing::Contains("No bug card: the answer names none"));
    Server.Spoil(CreationPath(), Fault::Refused(R"({"id":"card/9"})", 200));
    // Three requests so far, one more for the card and two for the attachments. Both of these
    // fail, and each is logged by itself.
    Report(6);
    EXPECT_THAT(Log, testing::Contains("log.txt is not on the bug card: 404 Not Found"));
    EXPECT_THAT(Log, testing::Contains("screen.png is not on the bug card: 404 Not Found"));

    // These words appear in the keys both plain and escaped, so either form would be noticed.
    for (const std::string& line : Log)
        for (const char* secret : {"secret", "token"})
            EXPECT_EQ(line.find(secret), line.npos) << line;
}

} // namespace Vorsk::Developer
