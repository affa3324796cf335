#include "online/OnlineGame.h"

#include "FirstMorning.h"
#include "analytics/events/Registration.h"
#include "app/records/StoredRecords.h"
#include "engine/base/Files.h"
#include "online/Registration.h"
#include "online/StorageReloadHandler.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <utility>

namespace Vorsk::Shared::Online
{

namespace
{

OnlineEnvironment EnvironmentOf(const Tests::GameServer& server)
{
    return {.ProviderName = "LOC",
            .SignInUrl = server.Url("/v2/login"),
            .BindUrl = server.Url("/v2/bind"),
            .WebsocketURL = server.StreamUrl(),
            .ReleaseInfoUrl = server.Url("/v2/releaseinfo")};
}

} // namespace

// Keeps the values and drops the names: a group "shop" with the fields 3 and "gem" becomes "shop:
// 3 gem".
void FakeSurroundings::Submit(std::int64_t, std::int32_t, std::string group, Dorvik::Client::Fields fields)
{
    std::string text = std::move(group) + ":";
    for (const auto& [name, value] : fields)
        text += " " + (std::holds_alternative<std::string>(value)
                           ? std::get<std::string>(value)
                           : std::to_string(std::get<std::int64_t>(value)));
    Events.push_back(std::move(text));
}

std::string ReadablePreferences::Text() const
{
    std::string text;
    for (const auto& [key, entry] : _entries)
        text += key + "=" + GetString(key) + "\n";
    return text;
}

OnlineGame::OnlineGame(const Tests::GameServer& server, Engine::NetworkSettings network)
    : OnlineGame(EnvironmentOf(server), std::move(network))
{
}

// Members are made in the order of the header: Secrets needs Folder and Worker, and the log sink
// writes to LogText. The scope comes last, so it goes first, while all that its services refer to
// still exists.
OnlineGame::OnlineGame(OnlineEnvironment environment, Engine::NetworkSettings network)
    : Environment(std::move(environment))
    , Secrets(Folder / "secrets", Worker)
    , Clock(Engine::DateTime::FromUnixMilliseconds(Tests::FirstMorning))
    , _log([this](Engine::LogLevel, std::string_view text) { LogText.append(text).append("\n"); })
    , _network(Worker, std::move(network))
{
    Engine::SetUserDataFolder(Folder / "data");
    Restart();
}

// Being in the destructor, the check covers each test that uses a game. The strings are parts of
// the secrets that the tests work with, and any text containing one fails.
OnlineGame::~OnlineGame()
{
    for (const char* secret : {"token-of", "backend-1", "platform-token"})
    {
        EXPECT_EQ(LogText.find(secret), std::string::npos) << LogText;
        EXPECT_EQ(Preferences.Text().find(secret), std::string::npos) << Preferences.Text();
    }
}

void OnlineGame::Restart()
{
    // The old services must be gone before new ones are built. A plain assignment of the new scope
    // would destroy the old one only afterwards, and both would work on the same preferences and
    // files for a while.
    _scope = nullptr;
    Worker.Finish(); // as at the end of the program
    _scope = std::make_unique<Engine::Scope>([this](Engine::ContainerBuilder& builder) { Install(builder); });
    _scope->Start();
    _lastFrame = std::chrono::steady_clock::now();
}

// Members go in as instances and outlast the scope; what is registered with Single is built anew
// for each one. Surroundings stands for four interfaces at once, so its Events show their calls in
// one common order.
void OnlineGame::Install(Engine::ContainerBuilder& builder)
{
    builder.Instance(std::make_unique<OnlineSettings>(OnlineSettings{.StorePackageId = "our.game"}));
    builder.Instance(Surroundings)
        .As<Engine::IApplication, Dorvik::Client::ISessionIdProvider, Dorvik::Client::IEventProducer,
            IUpdateGamePopup>();
    Dorvik::Events::InstallEvents(builder);
    builder.Instance(Platform);
    builder.Instance(Clock).As<Engine::IClock>();
    builder.Instance(GameTime);
    builder.Instance(Worker);
    builder.Instance(_network);
    builder.Instance(Secrets).As<Engine::ISecretStore>();
    builder.Instance(Preferences).As<Engine::IPreferences>();
    builder.Single<Core::PreferencesKeyValueStore>().As<Core::IKeyValueStore>();
    builder.Single<Core::RealDateTimeProvider>().As<Core::IDateTimeProvider>();
    InstallOnline(builder);
    InstallOnlineRecords(builder);
    builder.Single<StorageReloadHandler>();
    builder.Instance(Environment);
}

void OnlineGame::PlayFrame()
{
    // On a busy machine the game plays slower, so that no call seems to take too long.
    const auto now = std::chrono::steady_clock::now();
    // At Speed 10 a frame of 1 ms moves the game by 10 ms, and one of 50 ms counts as 2 and moves
    // it by 20.
    const std::chrono::duration<double> frame =
        std::min<std::chrono::nanoseconds>(now - _lastFrame, std::chrono::milliseconds(2));
    const auto passed = std::chrono::duration_cast<std::chrono::nanoseconds>(Speed * frame);
    _lastFrame = now;
    // The clock goes first, so that delivered results and the tick already see the new time.
    Clock.Advance(passed);
    Worker.Deliver();
    _scope->FixedTick();
    GameTime.Step(passed);
}

bool OnlineGame::PlayUntil(const std::function<bool()>& condition, std::chrono::milliseconds limit)
{
    return Tests::PlayUntil([this] { PlayFrame(); }, condition, limit);
}

bool OnlineGame::PlayUntilConnected()
{
    return PlayUntil([this] { return Get<IConnectionHandler>().IsConnected(); });
}

} // namespace Vorsk::Shared::Online
