/*
 * Plays random seasons of two races and checks that the server counts each win and pays each prize
 * as it should. A Season holds one clock, one town with the server's state, eight rivals and two
 * phones of the same player, and draws its choices from one seeded generator, so that a seed
 * repeats its season. ComeHome books a level and notes in the phone's preferences what the player
 * was told; CheckWins and CheckPrizes compare that with the server and allow for answers that got
 * lost. Play has to come before CheckPrizes, as it ends by closing the races that are still open.
 */
#include "LongRun.h"
#include "economy/ICurrencyInventory.h"
#include "events/CollectionManager.h"
#include "events/EventTest.h"
#include "events/RacePrizes.h"
#include "levels/GameLostFlag.h"
#include "tests/backend/JsonRecords.h"
#include "tests/backend/RepeatedEvents.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <set>
#include <string>

namespace Vorsk::Shared
{

namespace
{

using Online::EventId;
using Tests::GameServer;
using Tests::Number;

struct Race
{
    EventId Event;
    Tests::RepeatedEvent Offer;
};
// The order matters to ComeHome, which keeps the standings from before a deposit in an array with
// the same indices.
constexpr std::array races = {Race{EventId::AgilityRace, Tests::RepeatedHurdles},
                              Race{EventId::EnduranceRace, Tests::RepeatedLongRun}};

// What a phone has told the player stands in its preferences, too, so that a kill takes back both.
std::string PromisedWins(const std::string& group)
{
    return "TestWins " + group;
}
std::string LossesIn(const std::string& group)
{
    return "TestLosses " + group;
}

// A player with two phones in forty days of races: he wins and loses levels, joins, looks how races stand and
// takes prizes, while answers get lost, phones lose their connection or are killed at any moment, and others
// run on.
class Season
{
public:
    explicit Season(unsigned seed)
        : _random(seed)
    {
        for (const Race& race : races)
            World().at("offers").as_object()[race.Offer.Id] =
                race.Offer.OfferFrom(_clock.UtcNow().UnixMilliseconds());
        for (int i = 0; i < 8; ++i)
            _rivals.push_back(_town.State.PlayerOf("rival " + std::to_string(i)));
        for (auto& phone : _phones)
        {
            // Both get the same player, so what one phone wins or takes, the other has to learn
            // from the server.
            phone.Game = std::make_unique<Neighbour>(_town, _player, _clock, InstallLiveEvents);
            phone.Game->MoveIn("Ann", Online::PetType::Cat, 61);
            phone.Game->Device.Preferences.Write();
        }
    }

    // A day is one round of play and not 24 hours: the clock then moves on by 8 to 27 hours, or
    // one time in ten by one to six whole days, so that races also end while nobody looks.
    void Play(int days)
    {
        for (int day = 0; day < days; ++day)
        {
            LetOthersRun();
            if (Draw(5) == 0)
                ChangePhone();
            PlayDay(_phones[_inUse]);
            if (Draw(6) == 0)
            {
                BringUpToDate();
                CheckWins();
            }
            _clock.Advance(Draw(10) == 0 ? 24h * (1 + Draw(6)) : std::chrono::hours(8 + Draw(20)));
        }
        // Without this the last visits would join new races, which would still be open when the
        // prizes are checked.
        _joinsMore = false;
        _clock.Advance(24h * 5); // all that he is in is over
        // With phone 0 in use the first call visits 1, 0, 1 and the second 0, 1, 0. So each phone
        // comes home three times, which leaves further chances when a random kill cuts a visit
        // short.
        BringUpToDate();
        BringUpToDate();
    }

    void CheckPrizes()
    {
        // The first map holds what must have been paid, the second the part of it that may have
        // been paid once more.
        std::map<Consumable, std::int64_t> prizes;
        std::map<Consumable, std::int64_t> undecided;
        for (auto& [name, value] : World().at("events").as_object())
        {
            boost::json::object& group = value.as_object();
            const boost::json::object* row = Tests::Find(group["items"], "userId", _player);
            if (!row)
                continue;
            EXPECT_TRUE(Tests::HasClosed(group, _player))
                << std::string(name) << " was never told to the player";
            const auto prize = Tests::PrizeOf(group, *row);
            if (!prize)
                continue;
            // When one phone had no answer and the other one asked too, both may be paid.
            const std::string id = Tests::Text(group, "eventInstanceId");
            // Two takers alone are no reason for doubt; a claim must also have been seen waiting
            // for its answer.
            const bool isDecided = !_unansweredClaims.contains(id) || _takers[id].size() < 2;
            for (const ConsumableAmount& amount :
                 Get<RewardDataController>(_phones[0]).GetReward(*prize).CurrencyAmounts)
            {
                prizes[amount.Consumable] += amount.Amount;
                undecided[amount.Consumable] += isDecided ? 0 : amount.Amount;
            }
        }
        const boost::json::object& wallet = _town.State.Of(_player).at("wallet").at("items").as_object();
        for (const auto& [consumable, amount] : prizes)
        {
            // With prizes of 500 and 300 coins, of which the 300 are undecided, a wallet of 800 to
            // 1100 passes.
            const std::int64_t owned = Tests::NumberIn(wallet, std::to_string(static_cast<int>(consumable)));
            if (!IsBuff(consumable))
                EXPECT_TRUE(owned >= amount && owned <= amount + undecided[consumable])
                    << GetName(consumable) << ": " << owned << " instead of " << amount;
        }
        // Counts seasons and not prizes: it grows by one if any coin prize was due.
        PrizeCount += prizes.contains(Consumable::Coin);
    }

    inline static int PrizeCount = 0;

private:
    // Members are destroyed in reverse order, so Home and its tasks go before the Game that they
    // work on.
    struct Phone
    {
        std::unique_ptr<Neighbour> Game;
        std::optional<Engine::TaskScope> Home; // what goes on there ends with it
    };

    // Gives 0 to limit - 1, so limit must be above 0. One draw more or less anywhere changes the
    // rest of the season that belongs to a seed.
    int Draw(int limit) { return static_cast<int>(_random() % static_cast<unsigned>(limit)); }
    boost::json::object& World() { return _town.State.Of(GameServer::World); }

    // --- The server's truth

    // While a race runs, the server knows each win that a phone has told the player of, and no other.
    void CheckWins()
    {
        for (auto& [name, value] : World().at("events").as_object())
        {
            boost::json::object& group = value.as_object();
            const boost::json::object* row = Tests::Find(group["items"], "userId", _player);
            if (!row)
                continue;
            const std::string id = Tests::Text(group, "eventInstanceId");
            // Both phones are added up, since each one notes only the wins that it has booked
            // itself.
            std::int64_t promised = 0;
            std::int64_t losses = 0;
            for (const Phone& phone : _phones)
            {
                promised += phone.Game->Device.Preferences.GetInt(PromisedWins(id));
                losses += phone.Game->Device.Preferences.GetInt(LossesIn(id));
            }
            // With 5 promised wins, 1 last step and 2 undecided wins, a score from 3 to 6 passes
            // while the player is still running.
            EXPECT_LE(Number(*row, "score"), promised + _lastSteps[id]) << id << " counts a win twice";
            if (Number(group, "endedAt") != 0 || Tests::HasClosed(group, _player))
                continue;
            // Only the agility race notes losses, so an endurance race gets to the lower bound
            // even after a lost level.
            if (losses > 0)
                EXPECT_NE(Number(*row, "finishedTs"), 0) << id << " goes on after a lost level";
            else if (Number(*row, "finishedTs") == 0)
                EXPECT_GE(Number(*row, "score"), promised - _undecidedWins[id]) << id << " has lost a win";
        }
    }

    // --- Others

    void Ask(std::int64_t player, const char* call, const boost::json::object& request)
    {
        // The moment is captured by value, so the server's time stands still until it is set
        // again. That is why it is set before each call.
        _town.State.Now = [now = _clock.UtcNow().UnixMilliseconds()] { return now; };
        try
        {
            _town.State.Call(player, call, request);
        }
        catch (const std::runtime_error&)
        {
            // is not in it
        }
        _town.SpreadNews();
    }

    void LetOthersRun()
    {
        for (const std::int64_t rival : _rivals)
            for (const Race& race : races)
                race.Offer.LiveADay([this](int limit) { return Draw(limit); },
                                    [&](const char* call, const boost::json::object& request)
                                    { Ask(rival, call, request); });
    }

    // --- The player

    void PlayDay(Phone& phone)
    {
        Player& device = phone.Game->Device;
        // Each call draws a new fate out of 30 numbers. The function stays in place until the next
        // day or BringUpToDate replaces it.
        device.NextFate = [this] { return Player::FateOf(Draw(30)); };
        End(phone, &Player::Restart);
        if (Draw(6) != 0)
            device.GoOnline();
        ComeHome(phone);
        for (int level = Draw(9); level > 0; --level)
        {
            // Before a level the connection goes in 1 of 8 cases and comes back in 7 of 24;
            // otherwise it stays as it was.
            if (Draw(8) == 0)
                device.GoOffline();
            else if (Draw(3) == 0)
                device.GoOnline();
            PlayLevel(phone);
            ComeHome(phone);
        }
        Pass(phone);
    }

    // May kill the phone, and Home goes with it. A caller that wants to do more at home has to
    // look at phone.Home first.
    void Pass(Phone& phone)
    {
        Player& device = phone.Game->Device;
        device.Play(std::chrono::milliseconds(Draw(12) == 0 ? Draw(40'000) : Draw(1'500)));
        RememberClaims(phone);
        // Half of the time nothing is written, so that a later kill takes the phone back to an
        // older state.
        if (Draw(2) == 0)
            device.Preferences.Write();
        if (Draw(25) == 0)
            End(phone, &Player::Kill);
    }

    // Once he goes on on the other one, nobody can tell any more whether a win without an answer has arrived.
    void ChangePhone()
    {
        // This has to read the phone that is being left, so it comes before _inUse changes. The
        // sums lower the bound that CheckWins sets for a score.
        for (const OnlineEventOfflineProgress& progress :
             Get<IMutableStorage<std::vector<OnlineEventOfflineProgress>>>(_phones[_inUse]).Data())
            _undecidedWins[progress.EventInstanceId.value_or("")] += progress.SentCount;
        _inUse = 1 - _inUse;
    }

    // Notes the races that this phone is just closing. Nothing is taken out again when the answer
    // does come, so CheckPrizes may allow for too much doubt, but not for too little.
    void RememberClaims(Phone& phone)
    {
        for (const OnlineEventInfo& info : Get<IMutableStorage<std::vector<OnlineEventInfo>>>(phone).Data())
            for (const Race& race : races)
                if (const auto instance = StatusOf(phone, race.Event);
                    instance && info.isClosing && info.eventId == instance->eventId)
                {
                    _takers[*instance->eventInstanceId].insert(&phone);
                    _unansweredClaims.insert(*instance->eventInstanceId);
                }
    }

    void End(Phone& phone, void (Player::*how)())
    {
        // Home goes first, because its tasks keep references into the game while they wait, as
        // LookAsync does, and must not run on through a restart or a kill.
        phone.Home.reset();
        (phone.Game->Device.*how)();
        RememberClaims(phone);
    }

    void PlayLevel(Phone& phone)
    {
        auto& preferences = Get<Core::IKeyValueStore>(phone);
        phone.Home.reset();
        // A level counts as lost from its start, and only the win at the end takes the flag away.
        // It is written at once so that it outlasts a kill in the middle.
        EventManagerUtil::SetGameLostFlag(preferences);
        phone.Game->Device.Preferences.Write();
        _clock.Advance(2min);
        if (Draw(20) == 0)
            return End(phone, &Player::Kill);
        // Leaving with the flag still set is what makes this a loss. Of 160 levels about 8 end in
        // a kill, 19 are lost and 133 are won.
        if (Draw(8) == 0)
            return;
        auto& won = Get<IMutableStorage<GameToWorldContext>>(phone);
        won.Data() = {.Empty = false, .CompletedLevel = true};
        won.Save();
        EventManagerUtil::ClearGameLostFlag(preferences);
    }

    // As home does it: everything is booked in the first frame, then the plugins of the races look up what
    // runs.
    void ComeHome(Phone& phone)
    {
        // Standings, win and loss are read before the deposit, which uses up the result and the
        // flag. Afterwards Remember could not tell what this level has changed.
        std::array<std::optional<Online::WorldEventInstanceEntry>, races.size()> before;
        std::ranges::transform(races, before.begin(),
                               [&](const Race& race) { return StatusOf(phone, race.Event); });
        const bool hasWon = !Get<IMutableStorage<GameToWorldContext>>(phone).Data().Empty;
        const bool hasLost = EventManagerUtil::GetGameLostFlag(Get<Core::IKeyValueStore>(phone));
        phone.Home.emplace();
        Get<CollectionManager>(phone).DepositPostGame({});
        for (std::size_t i = 0; i < races.size(); ++i)
            if (before[i])
                Remember(phone, races[i], *before[i], hasWon, hasLost);
        for (const Race& race : races)
            phone.Home->Start(Get<OnlineEventManager>(phone).OnlineEventStart(race.Event, race.Offer.Id));
        Pass(phone);
        if (phone.Home)
            LookAtRaces(phone);
    }

    template <class T>
    static T& Get(Phone& phone)
    {
        return phone.Game->Get<T>();
    }

    static std::optional<Online::WorldEventInstanceEntry> StatusOf(Phone& phone, EventId event)
    {
        return Get<OnlineEventManager>(phone).Status(event);
    }

    void Remember(Phone& phone, const Race& race, const Online::WorldEventInstanceEntry& before, bool hasWon,
                  bool hasLost)
    {
        auto& preferences = phone.Game->Device.Preferences;
        const std::string id = *before.eventInstanceId;
        const auto after = StatusOf(phone, race.Event);
        // A race that is gone after the deposit gives 0. When the score goes from 3 to 4, one more
        // win is promised on this phone.
        const std::int64_t gain =
            after ? GetUserIdScore(*after, _player) - GetUserIdScore(before, _player) : 0;
        if (gain != 0)
            preferences.SetInt(PromisedWins(id),
                               preferences.GetInt(PromisedWins(id)) + static_cast<int>(gain));
        else if (hasWon)
            ++_lastSteps[id]; // only the server says whether it counts
        // An endurance race goes on after a lost level, so nothing is noted for it.
        if (hasLost && race.Event == EventId::AgilityRace)
            preferences.SetInt(LossesIn(id), 1);
        // A deposit books one level at most, so a bigger step, or a step without a win, is an
        // error.
        EXPECT_TRUE(gain == 0 || (gain == 1 && hasWon));
    }

    void LookAtRaces(Phone& phone)
    {
        auto& queue = Get<Online::QueuedActionService>(phone);
        std::set<EventId> toShow;
        // Taking the actions out empties the queue, so that a later visit does not act on them
        // again. The set turns several actions for one race into a single look.
        for (const Online::QueuedAction& action : std::exchange(queue.QueuedActions(), {}))
            toShow.insert(action.OpenEventPopup);
        queue.Save();
        // A race from the queue is looked at for certain and needs no draw, any other one time in
        // three.
        for (const Race& race : races)
            if (toShow.contains(race.Event) || Draw(3) == 0)
            {
                phone.Home->Start(LookAsync(phone, race.Event));
                Pass(phone);
                if (!phone.Home)
                    return;
            }
    }

    // The leaderboard, and what its buttons lead to; or the popup for joining.
    Engine::Task<> LookAsync(Phone& phone, EventId event)
    {
        auto& events = Get<OnlineEventManager>(phone);
        const auto instance = events.Status(event);
        if (instance && !DoseEventNeedCleanup(*instance, _clock.UtcNow()))
            co_return;
        // This stands before the claim because a kill can end the task while it waits, and the
        // server may have paid all the same.
        if (instance)
            _takers[*instance->eventInstanceId].insert(&phone); // an answer may come later
        // When the claim fails, the visit ends here, and joining has to wait for a later one.
        if (instance && !co_await events.Claim(event))
            co_return;
        if (_joinsMore && Draw(3) != 0)
            co_await events.Join(event);
    }

    // On both phones, with a good connection.
    void BringUpToDate()
    {
        // Three changes visit the other phone, then this one, then the other one again, so that
        // the first also hears what the second has sent. The odd number leaves the other phone in
        // use.
        for (int i = 0; i < 3; ++i)
        {
            ChangePhone();
            Phone& phone = _phones[_inUse];
            End(phone, &Player::Restart);
            phone.Game->Device.NextFate = [] { return Player::Fate::Answered; };
            phone.Game->Device.GoOnline();
            phone.Game->Device.Play(2s);
            ComeHome(phone);
            phone.Game->Device.Play(5s);
            phone.Game->Device.Settle();
        }
    }

    std::minstd_rand _random;
    // The order of these fields matters: _player is made from _town, and the phones, which were
    // built with the town and the clock, have to be destroyed before both.
    Engine::ManualClock _clock{Engine::DateTime::FromUnixMilliseconds(1'800'000'000'000)};
    Town _town;
    const std::int64_t _player = _town.State.PlayerOf("Ann");
    std::vector<std::int64_t> _rivals;
    std::array<Phone, 2> _phones;
    std::size_t _inUse = 0;
    bool _joinsMore = true;
    // Won levels that moved no score on the phone, by race. They are kept outside the preferences,
    // so a kill does not take them back.
    std::map<std::string, std::int64_t> _lastSteps;
    std::map<std::string, std::int64_t> _undecidedWins;
    std::map<std::string, std::set<const Phone*>> _takers; // who has taken a result, or may have
    std::set<std::string> _unansweredClaims;
};

} // namespace

// All of them take half an hour, and other seeds play other ones:
//     SWITCHER_LONG_TESTS=1 build/release/events_tests --gtest_filter='RaceSeasons.*' --gtest_random_seed=1
TEST(RaceSeasons, CountEachWinAndPayEachPrizeOnce)
{
    const unsigned seasons = IsLongRun ? 10'000 : 10;
    const int part = IsLongRun ? testing::UnitTest::GetInstance()->random_seed() : 0;
    // In a long run part 0 plays the seeds 1 to 10000 and part 1 those from 10001 to 20000, so
    // parts do not overlap. The first season that fails ends the loop, and the trace names its
    // seed.
    const unsigned first = 1 + seasons * static_cast<unsigned>(part);
    for (unsigned seed = first; seed < first + seasons && !testing::Test::HasFailure(); ++seed)
    {
        SCOPED_TRACE(seed);
        Season season(seed);
        season.Play(40);
        season.CheckPrizes();
    }
    // If no season had a coin prize to pay, the checks of the wallet would have passed without
    // showing much.
    EXPECT_GT(Season::PrizeCount, 0);
}

} // namespace Vorsk::Shared
