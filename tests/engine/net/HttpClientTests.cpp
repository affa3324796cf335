/*
 * Sends requests through an HttpClient and checks what it reports for answers, refusals, failures
 * and time-outs. Trouble comes back in the Error of the response, not as an exception. The
 * requests go either to the fixture's TLS game server, which can be told to spoil an answer, or to
 * a SilentPlace, where the system completes the connection but nobody replies unless the test does
 * so by hand. The network makes progress by itself, and Finish delivers its results on the test's
 * thread.
 */
#include "engine/net/HttpClient.h"
#include "engine/net/NetworkFixture.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <gmock/gmock.h>

#include <future>
#include <vector>

namespace Engine
{
namespace
{

using boost::asio::ip::tcp;
using testing::HasSubstr;
using testing::StartsWith;

struct HttpClientTest : NetworkTest
{
    HttpResponse Get(std::string url, std::chrono::milliseconds timeout = 5s)
    {
        HttpRequest request{.Url = std::move(url), .Timeout = timeout};
        return Finish(Http.SendAsync(std::move(request)));
    }

    HttpClient Http{Net};
};

// Accepts nobody: what arrives waits in the system's queue.
struct SilentPlace
{
    std::string Url(std::string_view scheme) const
    {
        return std::string(scheme) + "://127.0.0.1:" + std::to_string(Acceptor.local_endpoint().port());
    }

    boost::asio::io_context Io;
    // Port 0 lets the system choose a free one. The constructor also binds and listens, so a
    // client can connect although accept is never called.
    tcp::acceptor Acceptor{Io, {boost::asio::ip::address_v4::loopback(), 0}};
};

TEST_F(HttpClientTest, PostsTextWithHeadersAndReadsTheAnswer)
{
    HttpRequest request{.Method = HttpMethod::Post,
                        .Url = Server.Url("/v2/login"),
                        .Headers = {{"X-Client-Version", "1.2.3"}, {"Cookie", "GCLB=abc;"}},
                        .ContentType = "application/json",
                        .Body = R"({"deviceId":"phone"})"};
    const HttpResponse response = Finish(Http.SendAsync(std::move(request)));

    EXPECT_EQ(response.Error, "");
    EXPECT_EQ(response.Status, 200);
    EXPECT_THAT(response.Body, HasSubstr(R"("newProfile":true)"));
    ASSERT_TRUE(response.Header("set-cookie"));
    EXPECT_THAT(*response.Header("set-cookie"), StartsWith("GCLB="));
    EXPECT_FALSE(response.Header("cookie"));

    const auto received = Server.Requests().at(0);
    EXPECT_EQ(received.Header("X-Client-Version"), "1.2.3");
    EXPECT_EQ(received.Header("Cookie"), "GCLB=abc;");
    EXPECT_EQ(received.Header("Content-Type"), "application/json");
    EXPECT_EQ(received.Body, R"({"deviceId":"phone"})");
}

TEST_F(HttpClientTest, ARefusalIsAnErrorWithItsBody)
{
    Server.Spoil("/v2/releaseinfo", Fault::Refused("Come back later", 503));
    const HttpResponse response = Get(Server.Url("/v2/releaseinfo"));
    EXPECT_EQ(response.Error, "503 Service Unavailable");
    EXPECT_EQ(response.Status, 503);
    EXPECT_EQ(response.Body, "Come back later");
}

TEST_F(HttpClientTest, WaitsForTheAnswerBehindInterimOnes)
{
    SilentPlace place;
    HttpRequest request{.Url = place.Url("http")};
    Task<HttpResponse> answer = Http.SendAsync(std::move(request));
    tcp::socket accepted(place.Io);
    // This blocks without delivering, which works because connecting needs nothing from the main
    // thread.
    place.Acceptor.accept(accepted);
    // Two interim answers arrive in one piece with the final one. Their headers must not be mixed
    // into its own, hence the look for Link below. Content-Length ends the body while the
    // connection stays open.
    write(accepted, boost::asio::buffer(std::string("HTTP/1.1 100 Continue\r\n\r\n"
                                                    "HTTP/1.1 103 Early Hints\r\nLink: </a>\r\n\r\n"
                                                    "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\n{}")));
    const HttpResponse response = Finish(std::move(answer));
    EXPECT_EQ(response.Error, "");
    EXPECT_EQ(response.Status, 200);
    EXPECT_EQ(response.Body, "{}");
    EXPECT_FALSE(response.Header("Link"));
}

TEST_F(HttpClientTest, AFailureSaysWhatWasGoingOn)
{
    Server.Spoil("/v2/releaseinfo", Fault::Cut());
    EXPECT_THAT(Get(Server.Url("/v2/releaseinfo")).Error, StartsWith("Receiving the answer failed: "));

    // One more than the MaxReceivedSize of 10000 in SettingsFor.
    Server.Spoil("/v2/releaseinfo", Fault::Oversized(10001));
    EXPECT_THAT(Get(Server.Url("/v2/releaseinfo")).Error, StartsWith("Receiving the answer failed: "));

    Server.Stop();
    EXPECT_EQ(Get(Server.Url("/v2/releaseinfo")).Error, "Connecting failed: Connection refused");

    EXPECT_THAT(Get("http://nowhere.invalid/").Error, StartsWith("Looking up the server failed: "));
}

TEST_F(HttpClientTest, NothingIsSentToAnAddressOrWithAHeaderThatIsNotValid)
{
    // In turn: nothing at all, no scheme, a scheme other than http and https, no host, and a space
    // in the host.
    for (const char* url : {"", "/v2/login", "ftp://localhost/", "http://", "http://local host/"})
        EXPECT_EQ(Get(url).Error, "The address is not valid") << url;

    // Written out as it is, the line break in the value would begin a second header.
    HttpRequest smuggling{.Url = Server.Url("/v2/releaseinfo"),
                          .Headers = {{"Cookie", "a\r\nAuthorization: b"}}};
    EXPECT_EQ(Finish(Http.SendAsync(std::move(smuggling))).Error, "A header is not valid");
    EXPECT_TRUE(Server.Requests().empty());
}

TEST_F(HttpClientTest, TrustsOnlyAServerThatProvesItsName)
{
    EXPECT_EQ(Get(Server.Url("/v2/releaseinfo")).Error, "");

    std::string otherName = Server.Url("/v2/releaseinfo");
    // The same server and port under a name that its certificate doesn't cover; 9 is the length of
    // "localhost".
    otherName.replace(otherName.find("localhost"), 9, "127.0.0.1");
    EXPECT_THAT(Get(otherName).Error, HasSubstr("certificate verify failed"));

    // Without SettingsFor this network doesn't know the server's own certificate.
    Network worldWideWeb(Main);
    HttpClient stranger(worldWideWeb);
    HttpRequest request{.Url = Server.Url("/v2/releaseinfo")};
    EXPECT_THAT(Finish(stranger.SendAsync(std::move(request))).Error, HasSubstr("certificate verify failed"));

    // Only the first request arrived, as the other two ended while the connection was being
    // secured, before any HTTP was sent.
    EXPECT_EQ(Server.Requests().size(), 1u);
}

TEST_F(HttpClientTest, EveryStepHasItsTimeOut)
{
    constexpr auto enough = 1s; // for the steps before the one that hangs, on a busy machine too
    Server.Spoil("/v2/releaseinfo", Fault::Lost());
    EXPECT_EQ(Get(Server.Url("/v2/releaseinfo"), enough).Error, "Receiving the answer took too long");

    SilentPlace silent;
    EXPECT_EQ(Get(silent.Url("https"), enough).Error, "Securing the connection took too long");

    // The body must be larger than what the socket buffers take in, or sending would succeed and
    // the time-out would come while receiving.
    HttpRequest large{.Method = HttpMethod::Post,
                      .Url = silent.Url("http"),
                      .Body = std::string(20'000'000, ' '),
                      .Timeout = enough};
    EXPECT_EQ(Finish(Http.SendAsync(std::move(large))).Error, "Sending took too long");

    // With a full queue the system answers no further connection.
    silent.Acceptor.listen(0);
    std::vector<tcp::socket> queue;
    // These connects start at once but block nobody, and their handlers don't run because nobody
    // runs the context. The vector keeps the sockets open and so the queue full.
    for (int i = 0; i < 4; ++i)
        queue.emplace_back(silent.Io).async_connect(silent.Acceptor.local_endpoint(), [](auto) {});
    EXPECT_EQ(Get(silent.Url("http"), enough).Error, "Connecting took too long");
}

TEST_F(HttpClientTest, DroppingTheTaskEndsTheExchange)
{
    SilentPlace place;
    // Declared outside the block, since it has to outlive the task to see the other end hang up.
    tcp::socket accepted(place.Io);
    {
        HttpRequest request{.Url = place.Url("http")};
        const Task<HttpResponse> dropped = Http.SendAsync(std::move(request));
        place.Acceptor.accept(accepted);
    }
    accepted.non_blocking(true);
    EXPECT_TRUE(PlayUntil(
        [&]
        {
            char received[1000];
            boost::system::error_code error;
            accepted.read_some(boost::asio::buffer(received), error);
            // The first reads may still yield the request. Having nothing to read means that the
            // connection is open; another error means that it has ended.
            return error && error != boost::asio::error::would_block;
        }));
}

TEST_F(HttpClientTest, ReachesAHostWhoseFirstAddressIsDead)
{
    // The system answers nobody at a place whose queue is full.
    const std::string url = Server.Url("/v2/releaseinfo");
    // LookUp below gives addresses without ports, so the dead place needs the server's port. With
    // "localhost:4433/v2/releaseinfo" the part after the last colon is "4433/v2/releaseinfo", and
    // stoi stops at the slash.
    const auto port = static_cast<std::uint16_t>(std::stoi(url.substr(url.rfind(':') + 1)));
    boost::asio::io_context io;
    tcp::acceptor dead(io, {boost::asio::ip::make_address_v4("127.0.0.2"), port});
    dead.listen(0);
    std::vector<tcp::socket> queue;
    for (int i = 0; i < 4; ++i)
        queue.emplace_back(io).async_connect(dead.local_endpoint(), [](auto) {});

    // At the other place nobody listens.
    for (const char* first : {"127.0.0.2", "127.0.0.3"})
    {
        NetworkSettings settings = SettingsFor(Server);
        settings.LookUp = [first](const std::string&) {
            return std::vector<std::string>{first, "127.0.0.1"};
        };
        Network network(Main, settings);
        // The URL still says localhost, so the certificate fits whichever address answers.
        EXPECT_EQ(Finish(HttpClient(network).SendAsync({.Url = url})).Status, 200) << first;
    }
}

TEST_F(HttpClientTest, NobodyWaitsForANameServerWhenTheGameEnds)
{
    std::promise<void> neverAnswered;
    NetworkSettings settings = SettingsFor(Server);
    settings.LookUp = [answer = neverAnswered.get_future().share()](const std::string&)
    {
        answer.wait();
        return std::vector<std::string>();
    };
    {
        Network network(Main, settings);
        HttpClient http(network);
        const Task<HttpResponse> waiting = http.SendAsync({.Url = "http://slow.game/"});
        EXPECT_EQ(Finish(http.SendAsync({.Url = "http://slow.game/", .Timeout = 50ms})).Error,
                  "Looking up the server took too long");
    }
    // Comes only after the network is gone: had its destructor waited for the look-up, this line
    // would never be reached.
    neverAnswered.set_value();
}

TEST_F(HttpClientTest, RequestsRunSideBySide)
{
    SilentPlace busy;
    Task<HttpResponse> late = Http.SendAsync({.Url = busy.Url("http")});
    EXPECT_EQ(Get(Server.Url("/v2/releaseinfo")).Status, 200);
    EXPECT_FALSE(late.IsDone());
    tcp::socket connection = busy.Acceptor.accept();
    // A 204 has no body, so the answer is complete without a Content-Length.
    boost::asio::write(connection, boost::asio::buffer(std::string("HTTP/1.1 204 No Content\r\n\r\n")));
    EXPECT_EQ(Finish(std::move(late)).Status, 204);
}

} // namespace
} // namespace Engine
