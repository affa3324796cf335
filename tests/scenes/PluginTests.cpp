/*
 * Checks which plugins the manager gives out, how long it lets callers wait, and how the loader
 * builds them in a scene. Raising the server's OnConnected makes the manager ask, and the answer
 * comes after AnswersAfter on the stage's clock. That clock moves only when the stage is stepped,
 * so Ask can measure a wait. Answers are also stored, so a manager made by Restart knows the last
 * ones before the server speaks again.
 */
#include "core/KeyValueStore.h"
#include "core/storage/LocalMutableStorage.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Preferences.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/Stage.h"
#include "levels/UnkeptProgression.h"
#include "online/IRPCHandler.h"
#include "scenes/IPlugin.h"
#include "scenes/PluginManager.h"
#include "scenes/PluginPrefabLoader.h"

#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <optional>
#include <string>
#include <string_view>

namespace Vorsk::Shared
{

namespace
{

using namespace std::chrono_literals;
using Online::PluginId;

// Answers after a while. An empty text is a failure.
struct PluginServer final : Online::IConnectionHandler, Online::IRequestSender, Online::ICurrentUser
{
    explicit PluginServer(Engine::FrameClock& clock)
        : Clock(clock)
    {
    }

    Engine::Task<> Connect() override { co_return; }
    bool IsConnected() const override { return true; }
    std::int64_t UserId() const override { return Player; }
    Engine::Task<Online::Result<std::string>> SendTextAsync(std::string_view, std::string request) override
    {
        // Noted before the delay, so Requests also counts calls that fail. The answer is copied
        // then too, so a test that changes it during a call affects only later calls.
        Requests.push_back(std::move(request));
        const std::string answer = Answer;
        co_await Clock.DelayAsync(AnswersAfter);
        co_return answer.empty() ? Online::Result<std::string>::Error("Timeout")
                                 : Online::Result<std::string>::Success(answer);
    }

    Engine::FrameClock& Clock;
    std::int64_t Player = 1;
    std::string Answer;
    std::chrono::milliseconds AnswersAfter{};
    std::vector<std::string> Requests;
};

class ActivePlugins : public testing::Test
{
protected:
    ActivePlugins() { Restart(); }

    void Restart()
    {
        // The manager goes first because it was given a reference to the storage. Preferences
        // stays, so the new manager finds what the old one stored.
        Manager.reset();
        Storage.emplace(StorageServices{Preferences, Server, Server, Stage.Clock});
        Manager.emplace(Stage.Clock, Rpc, *Storage, Server, Server);
    }

    // "6 after 3000 ms"
    std::string Ask(bool isPatient)
    {
        std::string active;
        // Needs a name: the coroutine reads its captures from the lambda object, which must live
        // until the task is done.
        const auto ask = [&]() -> Engine::Task<>
        {
            for (const auto& [id, config] : co_await Manager->GetActivePluginConfigs(isPatient))
                active += config.id.value_or("") + " ";
        };
        const Engine::Task<> asked = ask();
        // Whole steps are counted, so an answer without delay takes 100 ms. A task that never ends
        // is given up after 60 seconds of stage time.
        int milliseconds = 0;
        for (; !asked.IsDone() && milliseconds < 60'000; milliseconds += 100)
            Stage.Step(100ms);
        return active + "after " + std::to_string(milliseconds) + " ms";
    }

    Engine::Stage Stage;
    Engine::MemoryPreferences Entries;
    Core::PreferencesKeyValueStore Preferences{Entries};
    PluginServer Server{Stage.Clock};
    Online::NotificationHandlerRegistry Notifications;
    Online::IRPCHandler Rpc{Server, Notifications};
    std::optional<LocalMutableStorage<Online::PluginClientState>> Storage;
    std::optional<PluginManager> Manager;
};

// The version is 2^53 + 1, which a double can't hold, so it survives only if it is read as an
// integer. The null must count as no plugin.
constexpr auto raceAndDuel =
    R"({"state":{"2":{"id":"race"},"3":null,"4":{"id":"duel","version":9007199254740993}}})";

} // namespace

TEST_F(ActivePlugins, AreAwaitedOnlyWhileNobodyKnowsThem)
{
    // With no call under way, the impatient caller gets the default at once and the patient one
    // after 3 seconds. During a call, as below, both wait for it, but no longer than those 3
    // seconds.
    EXPECT_EQ(Ask(false), "default after 0 ms");
    EXPECT_EQ(Ask(true), "default after 3000 ms");

    Server.AnswersAfter = 2s;
    Server.OnConnected.Raise();
    EXPECT_EQ(Ask(false), "default after 2000 ms") << "the call has failed";
    Server.AnswersAfter = 5s;
    for (const bool isPatient : {false, true})
    {
        Server.OnConnected.Raise();
        EXPECT_EQ(Ask(isPatient), "default after 3000 ms");
    }

    Server.AnswersAfter = 1s;
    Server.Answer = raceAndDuel;
    Server.OnConnected.Raise();
    EXPECT_EQ(Ask(true), "race duel default after 1000 ms");
    EXPECT_EQ(Manager->GetPluginConfig(PluginId::DUEL)->version, 9007199254740993);
    EXPECT_FALSE(Manager->IsPluginActive(PluginId::NURTURE));
    Server.OnConnected.Raise();
    // One signal at first, two in the loop and one before the good answer make 4 calls; the fifth
    // signal sends none.
    EXPECT_EQ(Server.Requests.size(), 4) << "one answer is enough for a run";
    EXPECT_EQ(Server.Requests.back(), R"({"ids":[0,1,2,3,4,5,6]})");

    Restart();
    Server.Answer = R"({"state":{"6":{"id":"feast"}}})";
    Server.OnConnected.Raise();
    // The stored plugins bridge the second until the new answer, which then replaces them all, the
    // default included.
    EXPECT_EQ(Ask(true), "race duel default after 0 ms");
    Stage.Step(1s);
    EXPECT_EQ(Ask(true), "feast after 0 ms");
}

// The connection may last for days.
TEST_F(ActivePlugins, ComeAsSoonAsTheServerCanTellThem)
{
    // Answer is still empty, so this call fails. No other signal follows, so the manager has to
    // ask again by itself within the 31 seconds.
    Server.OnConnected.Raise();
    Stage.Step(1s);
    Server.Answer = raceAndDuel;
    Stage.Step(31s);
    Stage.Step(1s);
    EXPECT_EQ(Ask(false), "race duel default after 0 ms");
    Stage.Step(31s);
    EXPECT_EQ(Server.Requests.size(), 2);
}

TEST_F(ActivePlugins, AreThoseOfThePlayerWhoPlays)
{
    Server.Answer = raceAndDuel;
    Server.OnConnected.Raise();
    EXPECT_EQ(Ask(true), "race duel default after 100 ms");
    // The first player's answer doesn't count for another: the manager asks again, and race is
    // gone.
    Server.Player = 2;
    Server.Answer = R"({"state":{"4":{"id":"duel"}}})";
    Server.OnConnected.Raise();
    EXPECT_EQ(Ask(true), "duel default after 100 ms");
}

namespace
{

struct Diary
{
    std::string Text;
};

// Takes a second to configure; one without an id can't.
class SlowPlugin : public Engine::Component, public IPlugin
{
public:
    void Construct(Diary& diary) { _diary = &diary; }
    void OnCreate() override { _diary->Text += "new "; }
    Engine::Task<> Configure(Online::PluginConfig config) override
    {
        if (!config.id)
            throw Engine::ArgumentError("There is no id");
        co_await Stage().Clock.DelayAsync(1s);
        _diary->Text += *config.id + " ";
    }

private:
    Diary* _diary = nullptr;
};
BOOST_DESCRIBE_STRUCT(SlowPlugin, (), ())

} // namespace

TEST_F(ActivePlugins, AreConfiguredOneAfterTheOther)
{
    const Engine::TemporaryFolder content;
    // The stream is a temporary, closed at the end of this statement, so the file is complete
    // before AddTemplates reads the folder.
    std::ofstream(content / "Slow.json") << R"({ "Name": "Slow", "Components": { "SlowPlugin": {} } })";
    Engine::ComponentRegistry components;
    components.Add<SlowPlugin>();
    Engine::Assets assets;
    Engine::AddTemplates(assets, content / "", components);
    Diary diary;
    Engine::Scope services([&](Engine::ContainerBuilder& builder) { builder.Instance(diary); });
    Stage.Root().SetServices(services);

    Server.Answer =
        R"({"state":{"1":{"id":"show"},"4":{"id":"duel"},"2":{},"0":{"id":"new"},"3":{"id":"race"},"6":{"id":"feast"}}})";
    Server.OnConnected.Raise();
    Stage.Step(1s);
    // Three entries name Slow in their first list, which is the one for World, hence `new ` three
    // times below. Missing has no template and ENDURANCE_RACE fills only the second list, so
    // neither adds to the diary.
    const PluginPrefabIndex index{{{PluginId::END_OF_CONTENT, {"Missing"}, {}},
                                   {PluginId::DUEL, {"Slow"}, {}},
                                   {PluginId::AGILITY_RACE, {"Slow"}, {}},
                                   {PluginId::ENDURANCE_RACE, {}, {"Slow"}},
                                   {PluginId::NURTURE, {"Slow"}, {"Slow"}}}};
    UnkeptProgression progression;
    PluginPrefabLoader loader(*Manager, index, progression, assets);
    Engine::Object& scene = Stage.Root().AddChild("Scene");
    const Engine::Task<> loading = loader.Load(PluginType::World, scene);
    EXPECT_EQ(diary.Text, "new ");
    Stage.Step(1s);
    // The first plugin took its second. The next was built and failed at once for want of an id,
    // so the third was built in the same step; it needs the following 900 + 100 ms.
    EXPECT_EQ(diary.Text, "new feast new new ");
    Stage.Step(900ms);
    EXPECT_EQ(diary.Text, "new feast new new ");
    Stage.Step(100ms);
    EXPECT_EQ(diary.Text, "new feast new new duel ");
    EXPECT_TRUE(loading.IsDone());
}

} // namespace Vorsk::Shared
