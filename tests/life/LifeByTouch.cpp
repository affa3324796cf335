#include "life/LifeByTouch.h"

#include "app/ServerSettings.h"
#include "core/KeyValueStore.h"
#include "core/storage/Storage.h"
#include "economy/UnsentConsumables.h"
#include "engine/base/Json.h"
#include "engine/base/Record.h"
#include "kills/SmallDisk.h"
#include "online/EventRecords.h"
#include "online/ISignInService.h"
#include "tests/backend/Town.h"

#include <algorithm>
#include <random>
#include <sstream>
#include <thread>

namespace Vorsk::Tests
{

using namespace Shared;
using namespace std::chrono_literals;
using Developer::PlayerByTouch;

namespace
{

const Engine::DateTime birth = Engine::DateTime::FromUnixMilliseconds(1'800'000'000'000);

struct LiveEvent
{
    const char* Id;
    Online::PluginId Plugin;
    int Levels;
    std::chrono::hours Length;
    std::chrono::hours Pause;
    int GroupSize;
};
constexpr std::array liveEvents = {
    LiveEvent{"show", Online::PluginId::END_OF_CONTENT, 0, 72h, 1h, 10},
    LiveEvent{"hurdles", Online::PluginId::AGILITY_RACE, 5, 48h, 12h, 5},
    LiveEvent{"long run", Online::PluginId::ENDURANCE_RACE, 12, 72h, 24h, 9},
    LiveEvent{"duel", Online::PluginId::DUEL, 0, 48h, 24h, 0}};

// What the phone's wallet has gained stands in its preferences too, so that a kill takes back both.
std::string LedgerOf(std::int64_t user, Consumable consumable)
{
    return "TestLedger" + std::to_string(user) + "/" + std::to_string(static_cast<int>(consumable));
}

// Scenes take their time: he plays half as often, and not so much at once.
std::vector<LifeStep> Shorten(const std::vector<LifeStep>& plan)
{
    constexpr int levelsAtOnce = 3;
    constexpr int choresAtOnce = 2;
    std::array<int, 2> levels{};
    std::array<int, 2> chores{};
    std::vector<LifeStep> steps;
    for (const LifeStep& step : plan)
    {
        const auto phone = static_cast<std::size_t>(step.Phone);
        if (step.Deed == LifeDeed::Start)
        {
            const bool isLeftOut = !steps.empty() && step.Luck % 2 == 0;
            levels[phone] = isLeftOut ? 0 : levelsAtOnce;
            chores[phone] = isLeftOut ? 0 : choresAtOnce;
            if (isLeftOut)
                continue;
        }
        const bool isChore = step.Deed > LifeDeed::PlayLevel && step.Deed <= LifeDeed::ChangeName;
        if ((step.Deed == LifeDeed::PlayLevel && levels[phone]-- <= 0) || (isChore && chores[phone]-- <= 0))
            continue;
        steps.push_back(step);
    }
    return steps;
}

} // namespace

LifeByTouch::LifeByTouch(std::uint32_t seed, int days)
    : _seed(seed)
    , _steps(Shorten(LifePlan::Make(seed, days)))
{
    SettleTown();
}

void LifeByTouch::SettleTown()
{
    _others = Tests::SettleTown(_server);
    _server.SetTime(birth.UnixMilliseconds());
    _server.Write(GameServer::World, "/releaseInfo/maxLevel", _seed % 3 == 0 ? "490" : "100");
    std::string plugins;
    for (const LiveEvent& event : liveEvents)
    {
        const std::string type = std::to_string(static_cast<int>(event.Plugin));
        plugins += (plugins.empty() ? "\"" : ",\"") + type + R"(":{"id":")" + event.Id + R"(","version":1})";
        _server.Write(GameServer::World, std::string("/offers/") + event.Id,
                      R"({"eventId":")" + std::string(event.Id) + R"(","type":)" + type + R"(,"startTime":)" +
                          std::to_string(birth.UnixMilliseconds()) + R"(,"endTime":)" +
                          std::to_string((birth + event.Length).UnixMilliseconds()) +
                          R"(,"tier":0,"goalNumberOfLevels":)" + std::to_string(event.Levels) +
                          R"(,"pause":)" + std::to_string(std::chrono::milliseconds(event.Pause).count()) +
                          R"(,"groupSize":)" + std::to_string(event.GroupSize) + "}");
    }
    _server.Write(GameServer::World, "/plugins/state", "{" + plugins + "}");
}

void LifeByTouch::Complain(const std::string& what)
{
    if (_wrong.empty())
        _wrong = what;
}

bool LifeByTouch::Live()
{
    for (const LifeStep& step : _steps)
    {
        _now = std::max<std::chrono::nanoseconds>(_now, step.Time);
        _told.push_back(ToString(step));
        Engine::Log(Engine::LogLevel::Information, _told.back());
        Do(step);
        if (!_wrong.empty())
            return false;
    }
    return true;
}

std::string LifeByTouch::Tell() const
{
    std::ostringstream text;
    text << "seed " << _seed << ": " << _wrong << '\n';
    for (std::size_t i = _told.size() - std::min<std::size_t>(_told.size(), 12); i < _told.size(); ++i)
        text << _told[i] << '\n';
    return text.str();
}

// --- Phones

LifeByTouch::Phone& LifeByTouch::Use(int index)
{
    Phone& phone = _phones.at(static_cast<std::size_t>(index));
    const bool isUp = !phone.IsOffline;
    if (isUp != _isServerUp)
    {
        _isServerUp = isUp;
        isUp ? _server.Start() : _server.Stop();
        ChangeServer(_serversMood);
    }
    if (!phone.Player)
    {
        RootSettings settings = SettingsFor(_server);
        settings.Seed = static_cast<int>(_seed) * 2 + index;
        phone.Player = std::make_unique<PlayerByTouch>(settings, settings.Seed, Developer::Whims{},
                                                       _folder / (index == 0 ? "phone" : "other phone"));
        PlayedGame& game = phone.Player->Game;
        game.Root.reset();
        game.Phone = index == 0 ? "Ann's phone" : "Ann's other phone";
        game.FramesPerSecond = 20;
        game.FramePause = {};
        game.Clock.Advance(_now);
        game.Clock.SetUtcNow(birth + std::chrono::duration_cast<Engine::DateTime::Duration>(_now) +
                             std::chrono::hours(phone.HoursAhead));
        phone.Connections[0] = game.Built.Connect([this, &phone] { KeepBooks(phone); });
        phone.Connections[1] = game.Stepped.Connect(
            [this, &game, frame = 0]() mutable
            {
                // The network needs some time, above all while the game starts.
                if (++frame % 20 == 0 || game.Root->Scenes().Name() == "Start")
                    std::this_thread::sleep_for(1ms);
                _now = game.Clock.Monotonic();
                _server.SetTime(
                    (birth + std::chrono::duration_cast<Engine::DateTime::Duration>(_now)).UnixMilliseconds());
            });
    }
    PutAside(phone, _now - phone.Player->Game.Clock.Monotonic());
    return phone;
}

void LifeByTouch::Do(const LifeStep& step)
{
    using enum LifeDeed;
    Phone& phone = Use(step.Phone);
    PlayerByTouch& player = *phone.Player;
    PlayedGame& game = player.Game;
    if (step.Deed != Start && step.Deed < LoseConnection && !game.Root)
        return;
    player.DiesAfter = step.DiesAfter;
    std::mt19937 luck(step.Luck);
    switch (step.Deed)
    {
    case Start:
        if (!game.Root)
            game.Restart();
        player.Mood = {.LuckyMoves = 20};
        break;
    case Close:
        player.Mood = {.LuckyMoves = 20};
        CheckBooks(phone);
        game.Root.reset();
        return PlayElsewhere(phone, static_cast<int>(luck() % 6));
    case PlayLevel:
    {
        const auto chance = luck() % 10;
        player.Mood = chance < 6   ? Developer::Whims{.RandomMoves = 50, .LuckyMoves = 30}
                      : chance < 9 ? Developer::Whims{.RandomMoves = 100, .LastMoves = 40}
                                   : Developer::Whims{};
        const auto& progression = game.Get<ILevelProgressionManager>();
        if (!progression.HasNextLevel() || progression.IsInEndOfContent())
        {
            player.Play(60); // in the show, unless the server keeps him waiting
            break;
        }
        bool hasPlayed = false;
        if (!player.PlayUntil([&] { return hasPlayed |= game.Root->Scenes().Name() == "Game"; }))
            Complain("There is no way into a level and home again. " + player.Tell());
        break;
    }
    case SignInAsHimself:
        SignIn(phone, "himself");
        break;
    case SignInAsBrother:
        SignIn(phone, "brother");
        break;
    case PutPhoneAside:
        PutAside(phone, std::chrono::minutes(step.Amount));
        break;
    case LoseConnection:
    case FindConnection:
        phone.IsOffline = step.Deed == LoseConnection;
        Use(step.Phone);
        return;
    case SetClock:
        phone.HoursAhead = step.Amount;
        game.Clock.SetUtcNow(birth + std::chrono::duration_cast<Engine::DateTime::Duration>(_now) +
                             std::chrono::hours(step.Amount));
        return;
    case FillDisk:
        SmallDisk::Fill();
        return;
    case FreeDisk:
        SmallDisk::MakeRoom();
        return;
    case ServerIsWell:
    case ServerIsSlow:
    case ServerIsSilent:
    case ServerIsMad:
        return ChangeServer(step.Deed);
    default:
        player.Mood = {.RandomButtons = 85, .LuckyMoves = 30};
        player.Play(10 + static_cast<int>(luck() % 15));
        player.Mood.RandomButtons = 0;
    }
    if (!player.PlayUntil([] { return true; }))
        Complain("There is no way home. " + player.Tell());
    // What can't be otherwise.
    std::erase_if(player.Errors, [](const std::string& error)
                  { return error.find("No space left on device") != std::string::npos; });
    if (!player.Errors.empty())
        Complain("The log has errors: " + player.Errors.front() + "\n" + player.Tell());
}

void LifeByTouch::SignIn(Phone& phone, const std::string& token)
{
    PlayerByTouch& player = *phone.Player;
    player.Game.SignIn.Answer = {};
    player.Game.SignIn.Answer.Complete(Engine::SignInAnswer{.Token = token});
    player.Mood = {.LuckyMoves = 30};
    player.Wishes = {"Content/Keep", "Both/Remote", "Google/Button", "Buttons/Account", "SettingsButton/Content"};
    player.Play(12);
    player.Wishes.clear();
}

// The system cuts the connection soon, and no frame passes.
void LifeByTouch::PutAside(Phone& phone, std::chrono::nanoseconds time)
{
    PlayedGame& game = phone.Player->Game;
    if (!game.Root || time < 1s)
        return game.Clock.Advance(time);
    game.Root->Stage().Screen.FocusChanged.Raise(false);
    if (time > 1min)
        _server.CutStreams();
    game.Clock.Advance(time);
    game.Root->Stage().Screen.FocusChanged.Raise(true);
}

void LifeByTouch::ChangeServer(LifeDeed mood)
{
    _serversMood = mood;
    if (!_isServerUp)
        return;
    _server.SpoilAll(mood == LifeDeed::ServerIsSlow  ? std::optional(Fault::Late(60ms))
                     : mood == LifeDeed::ServerIsMad ? std::optional(Fault::Garbage())
                                                     : std::nullopt);
    mood == LifeDeed::ServerIsSilent ? _server.Freeze() : _server.Thaw();
}

// So that he gets far enough to see everything: on a phone of which nobody tells.
void LifeByTouch::PlayElsewhere(const Phone& phone, int levels)
{
    if (phone.User == 0)
        return;
    const int level = std::stoi(_server.Read(phone.User, "/progression/currentLevel")) + levels;
    if (level < std::stoi(_server.Read(GameServer::World, "/releaseInfo/maxLevel")))
        for (const char* place : {"/progression/currentLevel", "/profile/level"})
            _server.Write(phone.User, place, std::to_string(level));
}

// --- Books

void LifeByTouch::KeepBooks(Phone& phone)
{
    PlayedGame& game = phone.Player->Game;
    phone.Connections[2] = game.Get<ICurrencyInventory>().CurrencyChanged.Connect(
        [&game](Consumable consumable, std::int32_t now, std::int32_t before)
        {
            if (IsBuff(consumable) || now == before)
                return;
            auto& preferences = game.Get<Core::IKeyValueStore>();
            const std::string ledger = LedgerOf(game.Get<Online::ISignInService>().UserId(), consumable);
            preferences.SetInt(ledger, preferences.GetInt(ledger, 0) + now - before);
        });
}

// Once everything is well the phone and the server have the same.
void LifeByTouch::CheckBooks(Phone& phone)
{
    PlayedGame& game = phone.Player->Game;
    phone.User = 0;
    if (phone.IsOffline || phone.HoursAhead != 0 || _serversMood != LifeDeed::ServerIsWell)
        return;
    const auto& signIn = game.Get<Online::ISignInService>();
    auto& wallet = game.Get<ICurrencyInventory>();
    const auto isSettled = [&]
    {
        if (!game.Get<Online::IConnectionHandler>().IsConnected())
            return false;
        const Engine::Task<bool> flush = wallet.FlushAtOnce();
        game.StepUntil([&] { return flush.IsDone(); }, 600);
        return game.Get<UnsentConsumables>().IsEmpty() &&
               std::stoi(_server.Read(signIn.UserId(), "/progression/currentLevel")) >=
                   game.Get<ILevelProgressionManager>().CurrentLevel();
    };
    bool hasSettled = false;
    for (int second = 0; second < 300 && !(hasSettled = isSettled()); ++second)
    {
        std::this_thread::sleep_for(3ms);
        game.Step(game.FramesPerSecond);
    }
    if (!hasSettled)
        return Complain("The server never learns what the player has. " + phone.Player->Tell());
    // The other phone may have changed it.
    const Engine::Task<> load = game.Get<IMutableStorage<Online::ConsumablesInventory>>().LoadAsync();
    game.StepUntil([&] { return load.IsDone(); }, 600);
    const std::int64_t user = phone.User = signIn.UserId();
    const auto server = Engine::FromJson<Online::ConsumablesInventory>(_server.Read(user, "/wallet"));
    for (const auto& [consumable, count] : server.items)
        if (consumable != Consumable::GatheredLife && wallet.Amount(consumable) != count) // counts sendings
            Complain("The phone has " + std::to_string(wallet.Amount(consumable)) + " of " +
                     GetName(consumable) + ", the server " + std::to_string(count) + ". " +
                     phone.Player->Tell());
}

} // namespace Vorsk::Tests
