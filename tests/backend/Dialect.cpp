/*
 * Rewords the answers of the test server according to a set of habits, so that a game can be tried
 * against servers that differ. A request goes through Understand, which may refuse or change it,
 * and the finished answer goes through Answer. That first reshapes event instances and inbox
 * messages, then replaces an answer that says nothing, and at last lets Tell walk over each record
 * in it. DrawHabits picks a set from a seed, and a dialect without habits leaves everything as it
 * is.
 */
#include "tests/backend/Dialect.h"

#include "tests/backend/JsonRecords.h"

#include <boost/describe/enum_to_string.hpp>
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <iterator>
#include <limits>
#include <map>
#include <random>
#include <stdexcept>
#include <vector>

namespace Vorsk::Tests
{

namespace json = boost::json;

namespace
{

using enum Habit;

// Of each row a server has one habit, or none.
const std::vector<std::vector<Habit>> choices = {{NullForNothing, EmptyForNothing, NoneForNothing},
                                                 {EndsByMoment, EndsByStatus, EndsByClock},
                                                 {OnlyTheBest, OnlyWithPoints, OnlyOthers},
                                                 {RepeatsWhatWasSent, SaysNothingToIt},
                                                 {LeavesOutDefaults},
                                                 {IsNewer},
                                                 {RefusesOddAmounts},
                                                 {RepeatsLastMessage},
                                                 {HasNulls}};

// Unscoped, so that the values turn into plain JSON numbers by themselves.
enum InstanceStatus
{
    Running = 0,
    Finished = 1,
    FinishedLevelUp = 2,
    NotFound = 10,
    NotActive = 11,
    NotStarted = 12
};

// The shape of an instance with nothing in it, so that only the status tells why there is none.
json::value NoInstance(InstanceStatus status)
{
    return {{"status", status}, {"eventId", ""},          {"eventInstanceId", ""}, {"endsAt", 0},
            {"endedAt", 0},     {"items", json::array()}, {"didWin", false},       {"place", 0}};
}

const json::value noOffer = {{"eventId", ""}, {"type", 0}, {"startTime", 0},
                             {"endTime", 0},  {"tier", 0}, {"goalNumberOfLevels", 0}};

// Where our own server has no record at all.
const std::map<std::string_view, json::value> recordsOfNothing = {
    {"UserProfileService.LoadUserProfile",
     {{"id", 0},
      {"name", ""},
      {"country", ""},
      {"avatar", nullptr},
      {"pet", nullptr},
      {"level", 0},
      {"lastSeen", 0},
      {"created", 0}}},
    {"UserStatisticsService.LoadUserStats", {{"stats", json::object()}}},
    {"WorldEventService.Get", noOffer},
    {"WorldEventService.Close", noOffer},
    {"WorldEventService.Status", NoInstance(NotFound)},
    {"WorldEventService.Join", NoInstance(NotStarted)},
    {"WorldEventService.Progress", NoInstance(NotActive)},
    {"WorldEventService.Loose", NoInstance(NotActive)}};

// Fields that are maps, with a key that nobody has used and one that the game doesn't know.
struct Map
{
    std::string_view Name;
    const char* Unused;
    const char* Unknown;
};
// The keys are strings, since JSON allows no others for members.
constexpr std::array maps = {Map{"items", "13", "77"}, Map{"temporalItems", "1003", "1077"},
                             Map{"stats", "24", "77"}, Map{"state", "6", "77"}};

// The name alone isn't enough: "items" is a map in a wallet but a list in an event instance. A
// result therefore also promises that the value is an object, and callers use as_object() on it
// without asking again.
const Map* FindMap(std::string_view name, const json::value& value)
{
    const auto found = std::ranges::find(maps, name, &Map::Name);
    return value.is_object() && found != maps.end() ? &*found : nullptr;
}

// The inner ones first.
template <class Action>
void ForEachRecord(json::value& value, const Action& act)
{
    if (json::array* list = value.if_array())
        for (json::value& item : *list)
            ForEachRecord(item, act);
    json::object* record = value.if_object();
    if (!record)
        return;
    // The keys of a map are data and not fields, so the action gets the records inside a map but
    // never the map itself. Otherwise DropDefaults would take single entries out of a wallet.
    for (auto& [name, member] : *record)
        if (!FindMap(name, member))
            ForEachRecord(member, act);
        else
            for (auto& [key, mapped] : member.as_object())
                ForEachRecord(mapped, act);
    // Comes after the loop because the action may add or erase members, which would upset the
    // iteration. What it adds isn't visited in the same walk either.
    act(*record);
}

bool IsDefault(std::string_view name, const json::value& value)
{
    // Here false is the value that must be sent, so it doesn't count as a default and stays in the
    // record.
    if (name == "newProfile") // who signs in is new unless the server says otherwise
        return value == json::value(true);
    return value.is_null() || value == json::value(false) || value == json::value(0) ||
           value == json::value("") || value == json::value(json::array()) ||
           (FindMap(name, value) && value.as_object().empty());
}

void DropDefaults(json::object& record)
{
    // Erasing gives the iterator to the next member, so only a member that stays needs a step
    // forward. The stable kind keeps the order of the rest.
    for (auto member = record.begin(); member != record.end();)
        member = IsDefault(member->key(), member->value()) ? record.stable_erase(member) : std::next(member);
}

void AddNews(json::object& record)
{
    for (auto& [name, member] : record)
        if (const Map* map = FindMap(name, member))
            member.as_object()[map->Unknown] =
                name == "state" ? json::value{{"id", "newer"}, {"version", 1}} : json::value(1);
    // Added after the loop, since a new member may move the others in memory.
    record["newer"] = {{"list", {1, "two"}}, {"text", "7:8"}};
}

void AddNulls(json::object& record)
{
    // A map with entries gets one more whose value is null, and emplace leaves an entry alone that
    // is there already. An empty map or an empty list becomes null as a whole. Other defaults,
    // such as 0 or "", stay as they are.
    for (auto& [name, member] : record)
        if (const Map* map = FindMap(name, member); map && !member.as_object().empty())
            member.as_object().emplace(map->Unused, nullptr);
        else if (IsDefault(name, member) && (map || member.is_array()))
            member = nullptr;
}

// Nobody has saved anything there yet.
bool IsNothing(const json::value& answer)
{
    static const json::value newcomersProgression{
        {"currentLevel", 1}, {"endOfContentCurrentLevel", 0}, {"attempt", 0}, {"levelStreak", 0}};
    // A bool counts as an answer even when it is false, so {"score": 0} is nothing but {"score":
    // 0, "didWin": false} is something. An object without members isn't nothing either, as there
    // is nothing to replace.
    const auto isUnset = [](const auto& member)
    { return !member.value().is_bool() && IsDefault(member.key(), member.value()); };
    return answer.is_null() || answer == newcomersProgression ||
           (answer.is_object() && !answer.as_object().empty() &&
            std::ranges::all_of(answer.as_object(), isUnset));
}

void RefuseOddAmounts(const json::object& amounts, bool canFall)
{
    for (const auto& [key, value] : amounts)
    {
        const auto amount = value.to_number<std::int64_t>();
        // The largest amount that passes is 2147483647, and 2147483648 is refused. Below zero the
        // same limit holds where amounts may fall.
        if ((amount < 0 && !canFall) || std::abs(amount) > std::numeric_limits<std::int32_t>::max())
            throw std::runtime_error("Nobody can get " + std::to_string(amount) + " of " + std::string(key));
    }
}

} // namespace

std::set<Habit> DrawHabits(std::uint32_t seed)
{
    std::mt19937 random(~seed); // what else is drawn with this seed must not go with it
    std::set<Habit> drawn;
    // A row of three gives 0 to 3, where 3 means no habit, and a row of one is a matter of even
    // chances. Each row uses up one number, so a new row in the middle changes what the later ones
    // get from a known seed.
    for (const std::vector<Habit>& habits : choices)
        if (const std::size_t choice = random() % (habits.size() + 1); choice < habits.size())
            drawn.insert(habits[choice]);
    return drawn;
}

std::string Dialect::Name() const
{
    std::string name;
    // The set is sorted, so the names come in the order of the enumeration, not in that of the
    // drawing.
    for (const Habit habit : _habits)
        name += (name.empty() ? "" : ", ") + std::string(boost::describe::enum_to_string(habit, ""));
    return name;
}

bool Dialect::ShortensBoards() const
{
    return Has(OnlyTheBest) || Has(OnlyWithPoints) || Has(OnlyOthers);
}

json::object Dialect::Understand(std::string_view call, json::object request) const
{
    // A wallet may go down, so its amounts can be negative; statistics only grow.
    if (Has(RefusesOddAmounts) && call == "ConsumableService.Append")
        RefuseOddAmounts(request.at("items").as_object(), true);
    if (Has(RefusesOddAmounts) && call == "UserStatisticsService.Append")
        RefuseOddAmounts(request.at("stats").as_object(), false);
    // Asking from one position earlier brings the last known message again: 5 becomes 4.
    if (Has(RepeatsLastMessage) && call == "UserInboxService.Load")
        request["position"] = Number(request, "position") - 1;
    return request;
}

json::value Dialect::Answer(PlayerId caller, std::string_view call, const json::object& request,
                            json::value answer) const
{
    if (_habits.empty())
        return answer;
    // What is sent back here still passes through the steps below. A null, for example, becomes {}
    // with EmptyForNothing, but stays null with NoneForNothing, as the table has no record for
    // this call.
    if (call == "ConsumableService.Append" && Has(RepeatsWhatWasSent))
        answer = request;
    else if (call == "ConsumableService.Append" && Has(SaysNothingToIt))
        answer = nullptr;
    else if (call == "UserInboxService.Load")
        for (json::value& message : answer.at("messages").as_array())
            TellMessage(caller, message.as_object());
    else if (answer.is_object() && answer.as_object().contains("eventInstanceId"))
        TellInstance(caller, answer.as_object());
    // Must follow the steps above, because they read fields such as "endedAt" that Tell may leave
    // out.
    return Tell(IsNothing(answer) ? TellNothing(call, std::move(answer)) : std::move(answer));
}

json::value Dialect::Tell(json::value record) const
{
    // Defaults go first. AddNews puts a key into every map it finds, and an empty one would then
    // no longer count as a default. For the same reason AddNulls finds no empty maps after AddNews
    // and gives each a null entry instead.
    if (Has(LeavesOutDefaults))
        ForEachRecord(record, DropDefaults);
    if (Has(IsNewer))
        ForEachRecord(record, AddNews);
    if (Has(HasNulls))
        ForEachRecord(record, AddNulls);
    return record;
}

json::value Dialect::TellNothing(std::string_view call, json::value answer) const
{
    // If a set holds more than one of these habits, the first one here wins. With none of them the
    // answer stays as it came.
    if (Has(NullForNothing))
        return {};
    if (Has(EmptyForNothing))
        return json::object();
    const auto record = recordsOfNothing.find(call);
    return Has(NoneForNothing) && answer.is_null() && record != recordsOfNothing.end() ? record->second
                                                                                       : answer;
}

void Dialect::TellInstance(PlayerId caller, json::object& instance) const
{
    json::value& end = instance.at("endedAt");
    // Worked out before anything is changed, since "endedAt" may be set to 0 below. With endsAt
    // 500 and endedAt 500 the time ran out; with endedAt 300 the event ended early, and then the
    // clock can't tell it.
    const bool isTimeUp = end == instance.at("endsAt");
    if (json::value* status = instance.if_contains("status")) // messages have none
    {
        if (Has(EndsByMoment) || (Has(EndsByClock) && isTimeUp))
            *status = Running;
        // Needs the old end to know whether the event is over, so the end is cleared only
        // afterwards. A message without a status keeps its end, as nothing else there would tell.
        if (Has(EndsByStatus) && end != json::value(0))
            *status = instance.at("didWin").as_bool() ? FinishedLevelUp : Finished;
        if (Has(EndsByStatus))
            end = 0;
    }
    if (Has(EndsByClock) && isTimeUp)
        end = 0;

    json::value& rows = instance.at("items");
    if (Has(OnlyOthers))
        Remove(rows, "userId", caller);
    if (Has(OnlyWithPoints))
        Remove(rows, "score", 0);
    if (Has(OnlyTheBest))
    {
        std::ranges::stable_sort(rows.as_array(), std::greater(),
                                 [](const json::value& row) { return Number(row.as_object(), "score"); });
        // Scores 5, 9, 0, 7 become 9, 7, 5, and equal scores keep their order. The smaller size is
        // taken because resize would fill a shorter board up with nulls.
        rows.as_array().resize(std::min<std::size_t>(rows.as_array().size(), 3));
    }
}

void Dialect::TellMessage(PlayerId caller, json::object& message) const
{
    // The content is JSON inside a string, which the walk over the whole answer doesn't look into.
    // So it is parsed, reworded by itself and packed again.
    json::value content = json::parse(message.at("content").as_string());
    if (content.as_object().contains("eventInstanceId"))
        TellInstance(caller, content.as_object());
    message["content"] = json::serialize(Tell(std::move(content)));
}

} // namespace Vorsk::Tests
