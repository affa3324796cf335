#include "analytics/client/DataPipeline.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::Dorvik::Client
{

using namespace std::chrono_literals;
using testing::Each;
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

    TemporaryFolder Folder;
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

TEST(RawEvents, KeepTheTypesOfTheirFields)
{
    const std::string line =
        R"({"app":13,"arg":{"a":9007199254740993,"b":2.0,"c":"x\ny","d":null},"created":1,"id":2,"session":3,"user":4})";
    EXPECT_EQ(Engine::ToJson(Engine::FromJson<RawEvent>(line)), line);
}

} // namespace Vorsk::Dorvik::Client
