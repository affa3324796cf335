#include "life/Audit.h"

#include "economy/ICurrencyInventory.h"
#include "economy/Rewards.h"
#include "economy/store/ProductCatalogue.h"
#include "life/Belongings.h"
#include "life/Life.h"
#include "tests/backend/JsonRecords.h"

#include <algorithm>
#include <sstream>

namespace Vorsk::Tests
{

using namespace Shared;
using enum Online::Statistic;

namespace
{

constexpr const char* names[] = {"himself", "his brother"};

Amounts OnBothPhones(Life& life, const char* list, PlayerId account)
{
    Amounts sums;
    for (const Phone& phone : life.Phones())
        for (const auto& [name, amount] : phone.Noted(list, account))
            sums[name] += amount;
    return sums;
}

class Auditor
{
public:
    Auditor(Life& life, std::size_t who)
        : _life(life)
        , _who(names[who])
        , _account(life.Accounts()[who])
        , _server(life.Server().State.Of(_account))
        , _booked(OnBothPhones(life, "Booked", _account))
    {
    }

    std::string Find()
    {
        const std::array<Phone, 2>& phones = _life.Phones();
        const Amounts prizes = FindPrizes();
        _faults << CompareWallet(_who, _server,
                                 {phones[0].Noted("Booked", _account), phones[1].Noted("Booked", _account)},
                                 prizes, _life.AtFirst(_account, Consumable::Coin), _life.Doubts(_account));
        FindWonLevels(_account == _life.Accounts()[1] ? Life::BrothersLevel : 1);
        FindFriendsLives();
        FindPets();
        if (_account == _life.Accounts()[0])
            FindGifts();
        return _faults.str();
    }

private:
    // Both phones may have won the same one.
    void FindWonLevels(std::int64_t firstLevel)
    {
        const std::int64_t won = OnBothPhones(_life, "Won", _account)["Level: "];
        const std::int64_t gained =
            std::max<std::int64_t>(Number(_server.at("progression").as_object(), "currentLevel"), 1) -
            firstLevel;
        Compare("levels", gained, _life.IsShared(_account) ? 0 : won, won);
    }

    // What levels, the steps of events and places in them bring is paid, and nothing else. Answers how much
    // that is.
    Amounts FindPrizes()
    {
        const std::int64_t roundsLeft = NumberIn(_server, "roundsLeft");
        Compare("the show's rounds that he has given up", roundsLeft, 0,
                _life.HasLivedAhead() ? roundsLeft : 0);
        Amounts due = OnBothPhones(_life, "Due", _account);
        const auto& rewards = _life.Phones()[0].Get<RewardDataController>();
        Amounts places = PrizesOfPlaces(_life.Server().State, _account, rewards);
        Amounts early; // for the place that he had in those rounds
        for (const ConsumableAmount& amount :
             rewards.GetReward(RewardStructure::EndOfContentLeaderboardReward().front()).CurrencyAmounts)
            early[GetName(amount.Consumable) + ": eoc_event"] += roundsLeft * SizeOf(amount);
        for (const auto& [name, amount] : _booked)
            if (name.ends_with(": level_completed") || name.ends_with("_event"))
                due.emplace(name, 0);
        for (const auto& [name, amount] : places)
            due.emplace(name, 0);
        // When one phone never gets its answer and the player goes on on the other one, both are paid.
        for (auto& [name, amount] : due)
        {
            const auto hasBooked = [&](const Phone& phone)
            { return phone.Noted("Booked", _account).contains(name); };
            const std::int64_t times =
                std::max<std::int64_t>(std::ranges::count_if(_life.Phones(), hasBooked), 1);
            Compare(name, _booked[name], amount + places[name], amount + times * places[name] + early[name]);
            amount += places[name] + early[name];
        }
        return due;
    }

    // One of each friend at most, so the phones may have got or used the same one. A kill may take the note
    // of one that the server knows already.
    void FindFriendsLives()
    {
        const std::int64_t got = OnBothPhones(_life, "Lives", _account)["of friends: "];
        if (!_life.IsShared(_account))
            Compare("friends' lives", std::ssize(LivesOfFriends(_server)), got, got + 1);
    }

    void FindPets()
    {
        Amounts pets = OnBothPhones(_life, "Pets", _account);
        for (const Online::Statistic kind : {PetsSaved, PetsLured, OwnPetSaved})
        {
            const std::string name(Engine::EnumName(kind));
            const std::int64_t caught = pets[name + ": "];
            Compare(name, AmountOf(_server, kind), caught - DoubtfulCounts, caught + DoubtfulCounts);
        }
    }

    void FindGifts()
    {
        std::int64_t waiting = 0;
        for (const boost::json::value& message : _server.at("inbox").at("messages").as_array())
            waiting += Number(message.as_object(), "type") == 102;
        Amounts times = OnBothPhones(_life, "Times", _account);
        const std::int64_t opened = _life.Server().Gifts[_account] - waiting;
        Compare("gifts", times["Event Retry: none"] + times["Gold Rush: none"], opened,
                _life.IsShared(_account) ? 2 * opened : opened);
    }

    void Compare(const std::string& what, std::int64_t got, std::int64_t least, std::int64_t most)
    {
        if (got < least || got > most)
            _faults << _who << " has got " << got << " of " << what << " instead of " << least
                    << (least == most ? "" : " to " + std::to_string(most)) << "\n";
    }

    Life& _life;
    const char* _who;
    const PlayerId _account;
    boost::json::object& _server;
    Amounts _booked;
    std::ostringstream _faults;
};

} // namespace

std::string Audit(Life& life)
{
    std::string faults;
    for (const std::size_t who : {0, 1})
        faults += Auditor(life, who).Find();
    for (Phone& phone : life.Phones())
    {
        if (phone.Player() != life.Accounts()[0])
            faults += phone.Name + " plays for " + std::to_string(phone.Player()) + "\n";
        faults +=
            Compare(phone.Name, phone.Get<Engine::Scope>(), life.Server().State) +
            ComparePurchases(phone.Payments, phone.NotedForAll("Booked"), phone.Get<OvrinProductCatalogue>());
    }
    return faults;
}

std::string Tell(Life& life)
{
    std::ostringstream story;
    for (const std::size_t who : {0, 1})
    {
        const PlayerId account = life.Accounts()[who];
        story << names[who] << ": level "
              << Number(life.Server().State.Of(account).at("progression").as_object(), "currentLevel")
              << "\n";
        for (const auto& [name, amount] : OnBothPhones(life, "Booked", account))
            story << "    " << name << " " << amount << "\n";
    }
    return story.str();
}

} // namespace Vorsk::Tests
