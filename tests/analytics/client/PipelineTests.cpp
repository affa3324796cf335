#include "analytics/client/DataPipeline.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::Dorvik::Client
{

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// A pipeline on a scripted clock, whose server remembers the texts that arrive.
class Pipeline : public testing::Test
{
protected:
    Pipeline() { Restart(); }

    void Restart()
    {
        _pipeline.emplace(PipelineSettings(), Folder / "",
                          BackendApi(
                              {.Endpoint = "https://events.game/old/path", .AuthorizationToken = "secret"},
                              [this](Engine::HttpRequest request) { return Answer(request); }, Clock),
                          Clock, [this](const RawEvent& event) { Dispatched.push_back(Message(event)); });
        _pipeline->Start(++_session);
    }

    void Write(const std::string& message, std::int64_t user = 7, std::int32_t priority = 100)
    {
        const RawEvent event{.arg = {{"message", message}}, .id = 5, .session = _session, .user = user};
        _pipeline->Write({event, "TestTracking", priority});
    }

    void Write(int count)
    {
        for (int i = 0; i < count; ++i)
            Write("event");
    }

    static std::string Message(const RawEvent& event)
    {
        return std::get<std::string>(event.arg.at("message"));
    }

    Engine::HttpResponse Answer(const Engine::HttpRequest& request)
    {
        ++Requests;
        EXPECT_THAT(request.Headers, ElementsAre(testing::Pair("Authorization", "Bearer secret")));
        if (!IsReachable)
            return {.Error = "No connection"};
        if (request.Url == "https://events.game/configuration")
            return {.Status = 200, .Body = Configuration};
        EXPECT_EQ(request.Url, "https://events.game/ingestion");
        std::vector<std::string>& batch = Batches.emplace_back();
        for (const RawEvent& event : Engine::FromJson<std::vector<RawEvent>>(request.Body))
            batch.push_back(Message(event) + " of " + std::to_string(event.user));
        return {.Status = 200, .Body = R"({"published":1,"config":3})"};
    }

    Engine::TemporaryFolder Folder;
    Engine::ManualClock Clock;
    std::string Configuration = R"({"version":3,"minPriority":50})";
    bool IsReachable = true;
    int Requests = 0;
    std::vector<std::vector<std::string>> Batches;
    std::vector<std::string> Dispatched;
    std::optional<DataPipeline> _pipeline;

private:
    std::int64_t _session = 0;
};

TEST_F(Pipeline, UploadsTenEventsAtOnceAndFewerAfterHalfAMinute)
{
    Write(9);
    _pipeline->Pump();
    EXPECT_THAT(Batches, IsEmpty());
    Write(1);
    _pipeline->Pump();
    EXPECT_THAT(Batches, ElementsAre(SizeIs(10)));

    Write(1);
    Clock.Advance(29'999ms);
    _pipeline->Pump();
    EXPECT_THAT(Batches, SizeIs(1));
    Clock.Advance(1ms);
    _pipeline->Pump();
    EXPECT_THAT(Batches, ElementsAre(SizeIs(10), SizeIs(1)));
}

TEST_F(Pipeline, UploadsNoMoreLinesThanTheServerTakes)
{
    int uploads = 0;
    for (int second = 0; second < 10; ++second)
        for (int turn = 0; turn < 25; ++turn)
        {
            Write(2);
            _pipeline->Pump();
            Clock.Advance(40ms);
        }
    for (const auto& batch : Batches)
        uploads += static_cast<int>(batch.size());
    EXPECT_LE(uploads, 25 * 11);
    EXPECT_GE(uploads, 25 * 9);
}

TEST_F(Pipeline, WaitsForWholeTokens)
{
    for (int i = 0; i < 30; ++i)
    {
        Write(1);
        _pipeline->Pump();
    }
    EXPECT_THAT(Batches, SizeIs(2));
    int sleeps = 0;
    for (; Batches.size() < 3 && sleeps < 10; ++sleeps)
    {
        Clock.Advance(113ms);
        _pipeline->Pump();
    }
    EXPECT_EQ(sleeps, 3);
}

TEST_F(Pipeline, SendsWhatABackOffHeldUpTogetherWithNewEvents)
{
    IsReachable = false;
    _pipeline->Pump();
    for (int i = 1; i <= 40; ++i)
        Write(std::to_string(i));
    IsReachable = true;
    Clock.Advance(10s);
    const auto idle = [&]
    {
        for (int i = 0; i < 100; ++i, Clock.Advance(1s))
            _pipeline->Pump();
    };
    idle();
    EXPECT_THAT(Batches, ElementsAre(SizeIs(10)));
    Write(10);
    idle();
    ASSERT_THAT(Batches, SizeIs(2));
    EXPECT_EQ(Batches[1].front(), "11 of 7");
    EXPECT_EQ(Batches[1].back(), "20 of 7");
}

TEST_F(Pipeline, LeavesTheRestOfASessionToTheNextOne)
{
    Write("last of the old");
    _pipeline->NewSession(50);
    Clock.Advance(1min);
    _pipeline->Pump();
    _pipeline->Pump();
    EXPECT_THAT(Batches, ElementsAre(ElementsAre("last of the old of 7")));
}

TEST_F(Pipeline, AsksAgainInTheNextRunWhenNothingMayBeUploaded)
{
    Configuration = R"({"version":3,"ratePerSecond":0})";
    _pipeline->Pump();
    Write(10);
    Clock.Advance(1min);
    _pipeline->Pump();
    EXPECT_THAT(Batches, IsEmpty());

    Configuration = R"({"version":4})";
    Restart();
    for (int i = 0; i < 3; ++i, Clock.Advance(1s))
        _pipeline->Pump();
    EXPECT_THAT(Batches, ElementsAre(SizeIs(10)));
}

TEST_F(Pipeline, WaitsLongerAfterEachFailure)
{
    Write(10);
    IsReachable = false;
    _pipeline->Pump(); // asks for the configuration
    for (int failures = 1; failures < 4; ++failures)
    {
        const int before = Requests;
        Clock.Advance(std::chrono::seconds(1 << failures) - 1ms);
        _pipeline->Pump();
        EXPECT_EQ(Requests, before);
        Clock.Advance(std::chrono::seconds(1 << failures));
        _pipeline->Pump();
        EXPECT_EQ(Requests, before + 1);
    }
    IsReachable = true;
    Clock.Advance(32s);
    _pipeline->Pump();
    EXPECT_THAT(Batches, ElementsAre(SizeIs(10)));
}

TEST_F(Pipeline, GivesEventsOfNobodyToThePlayerWhoSignsIn)
{
    Write("start", 0);
    _pipeline->Pump();
    Clock.Advance(1min);
    _pipeline->Pump();
    EXPECT_THAT(Batches, IsEmpty());
    EXPECT_THAT(Dispatched, IsEmpty());

    Restart();
    _pipeline->SetUser(9);
    _pipeline->Pump();
    EXPECT_THAT(Batches, ElementsAre(ElementsAre("start of 9")));
}

TEST_F(Pipeline, UploadsWhatEarlierRunsLeftAndSkipsWhatIsDamaged)
{
    Write("one");
    Write("two");
    Engine::WriteFileSafely(Folder / "99-0.dorvik", "{\"app\":13,\"arg\n");
    Restart();
    for (int i = 0; i < 4; ++i)
        _pipeline->Pump();
    EXPECT_THAT(Batches, ElementsAre(ElementsAre("one of 7", "two of 7")));
    EXPECT_THAT(Dispatched, ElementsAre("one", "two"));
}

TEST_F(Pipeline, GetsPastASessionThatEndsInTheMiddleOfALine)
{
    Write(10);
    _pipeline->Pump();
    Restart();
    Write("behind it");
    std::ofstream(Folder / "1-0.dorvik", std::ios::app) << "{\"app\":13,\"arg\"";
    Restart();
    for (int i = 0; i < 6; ++i, Clock.Advance(1s))
        _pipeline->Pump();
    EXPECT_THAT(Batches, ElementsAre(SizeIs(10), ElementsAre("behind it of 7")));
}

TEST_F(Pipeline, JournalsWhatTheServerWantsToHear)
{
    _pipeline->Pump(); // fetches the configuration
    Write("unimportant", 7, 49);
    Write("important", 7, 50);
    EXPECT_THAT(Dispatched, ElementsAre("important"));

    IsReachable = false;
    Restart();
    Write("still unimportant", 7, 49);
    EXPECT_THAT(Dispatched, SizeIs(1));

    Engine::WriteFileSafely(Folder / "log-config.json", "{");
    Restart();
    Write("anything", 7, 1);
    EXPECT_THAT(Dispatched, SizeIs(2));
}

TEST(RawEvents, CanBeReadByPeople)
{
    const RawEvent event{
        .arg = {{"moves", std::int64_t{3}}, {"price", 4.5}, {"reason", nullptr}}, .created = 1'045, .id = 9};
    EXPECT_EQ(Format(event), " ========> TRACKING[time=1970-01-01T00:00:01.045Z, id=9, user=0, session=0] : "
                             "moves='3' price='4.5' reason='' ");
}

TEST(RawEvents, KeepTheTypesOfTheirFields)
{
    const std::string line =
        R"({"app":13,"arg":{"a":9007199254740993,"b":2.0,"c":"x\ny","d":null},"created":1,"id":2,"session":3,"user":4})";
    EXPECT_EQ(Engine::ToJson(Engine::FromJson<RawEvent>(line)), line);
}

} // namespace Vorsk::Dorvik::Client
