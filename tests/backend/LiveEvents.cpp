/*
 * Runs the competitions between players on JSON records: the world's "offers" say when an event
 * takes place, and its "events" hold the groups with a row for each participant. Calls find the
 * caller's group through GroupOf, which first ends whatever is overdue, and mostly answer with
 * View, computed afresh for that player. Join turns an offer into a row in a group, and Close
 * hides the group from its caller again. There is no timer, so time takes effect when a call comes
 * in.
 */
#include "tests/backend/LiveEvents.h"

#include "tests/backend/JsonRecords.h"

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <tuple>

namespace Vorsk::Tests::LiveEvents
{

namespace json = boost::json;

namespace
{

enum EventType
{
    Show = 1,
    HurdleRace = 2,
    LongRun = 3
};

enum InstanceStatus
{
    Running = 0,
    Finished = 1
};

constexpr int finishedInstanceMessage = 302;
constexpr int petTakenMessage = 300;
constexpr std::int64_t lastStage = 2;

json::object& Groups(GameState& game)
{
    return game.Of(GameServer::World).at("events").as_object();
}

json::object* RowOf(json::object& group, PlayerId player)
{
    return Find(group["items"], "userId", player);
}

bool HasClosed(const json::object& group, PlayerId player)
{
    const json::value* closed = group.if_contains("closed");
    return closed && std::ranges::find(closed->as_array(), json::value(player)) != closed->as_array().end();
}

// How many of those who reach the goal win; the last of them ends it for all.
std::int64_t WinnersOf(const json::object& group)
{
    switch (NumberIn(group, "type"))
    {
    case HurdleRace:
        return 1;
    case LongRun:
        return 3;
    default:
        return std::numeric_limits<std::int64_t>::max();
    }
}

// Who has reached the goal before the player; he himself too.
std::int64_t FinishersUntil(const json::object& group, const json::object& player)
{
    const std::int64_t goal = NumberIn(group, "goal");
    return std::ranges::count_if(group.at("items").as_array(),
                                 [&](const json::value& row)
                                 {
                                     // The score check leaves out those who gave up, since Loose
                                     // sets finishedTs as well. With finishes at 100, 250 and 400,
                                     // the second gets 2, which wins a long run but not a hurdle
                                     // race.
                                     const json::object& other = row.as_object();
                                     return goal > 0 && Number(other, "score") >= goal &&
                                            Number(other, "finishedTs") <= Number(player, "finishedTs");
                                 });
}

bool HasWon(const json::object& group, const json::object& row)
{
    const std::int64_t goal = NumberIn(group, "goal");
    return goal > 0 && Number(row, "score") >= goal && FinishersUntil(group, row) <= WinnersOf(group);
}

// On the leaderboard. Of equal ones who joined earlier.
bool IsBefore(const json::object& one, const json::object& other)
{
    // The score is negated so that higher ones sort first. The address decides last and stands for
    // the order of joining, which holds just for rows inside the same array, so don't pass copies.
    const auto rank = [](const json::object& row)
    { return std::tuple(-Number(row, "score"), Number(row, "finishedTs"), &row); };
    return rank(one) < rank(other);
}

// As the player sees it. For him it is over as soon as he has finished or is out.
json::value View(json::object& group, PlayerId player)
{
    const json::object& own = *RowOf(group, player);
    const std::int64_t place =
        1 + std::ranges::count_if(group.at("items").as_array(),
                                  [&](const json::value& row) { return IsBefore(row.as_object(), own); });
    const std::int64_t ended = Number(group, "endedAt");
    const std::int64_t endedForPlayer = ended != 0 ? ended : Number(own, "finishedTs");
    return {{"status", endedForPlayer != 0 ? Finished : Running},
            {"eventId", group.at("eventId")},
            {"eventInstanceId", group.at("eventInstanceId")},
            {"endsAt", group.at("endsAt")},
            {"endedAt", endedForPlayer},
            {"items", group.at("items")},
            {"didWin", HasWon(group, own)},
            {"place", place}};
}

// Whoever is just being answered needs no message.
void End(GameState& game, json::object& group, std::int64_t moment, PlayerId answered = 0)
{
    // Set before the messages are made, because View reads it to report the group as finished.
    group["endedAt"] = moment;
    for (const json::value& row : group.at("items").as_array())
    {
        const PlayerId player = Number(row.as_object(), "userId");
        if (player != answered && !HasClosed(group, player))
            game.PutIntoInbox(player, finishedInstanceMessage, View(group, player));
    }
}

void EndOverdue(GameState& game)
{
    for (auto& [key, value] : Groups(game))
    {
        json::object& group = value.as_object();
        // The planned end is recorded rather than the present moment, so the result doesn't depend
        // on when somebody calls. Groups that have ended are skipped, or their players would be
        // told again.
        if (Number(group, "endedAt") == 0 && Number(group, "endsAt") <= game.Now())
            End(game, group, Number(group, "endsAt"));
    }
}

json::object* GroupOf(GameState& game, PlayerId player, const std::string& event)
{
    EndOverdue(game);
    for (auto& [key, value] : Groups(game))
    {
        json::object& group = value.as_object();
        // An ended group still counts until the player closes it, so Join and Status keep showing
        // its result.
        if (Text(group, "eventId") == event && RowOf(group, player) && !HasClosed(group, player))
            return &group;
    }
    return nullptr;
}

// The one that runs, or else the next.
json::value Offer(GameState& game, PlayerId player, const std::string& event)
{
    const json::value* known = game.Of(GameServer::World).at("offers").as_object().if_contains(event);
    if (!known || known->is_null())
        return {};
    // A copy: the shift and the tier below concern this answer and leave the stored offer as it
    // is.
    json::object offer = known->as_object();
    const std::int64_t start = Number(offer, "startTime");
    const std::int64_t end = Number(offer, "endTime");
    if (offer.contains("pause") && game.Now() >= end)
    {
        const std::int64_t period = end - start + Number(offer, "pause");
        // Moves the offer by whole periods until its end lies ahead. With start 1000, end 2000,
        // pause 500 and now 4200, the period is 1500 and the shift 1500 * (2200 / 1500 + 1) =
        // 3000, so it runs from 4000 to 5000.
        const std::int64_t shift = period * ((game.Now() - end) / period + 1);
        offer["startTime"] = start + shift;
        offer["endTime"] = end + shift;
    }
    if (const json::value* stages = game.Of(player).if_contains("stages"))
        offer["tier"] = std::min(Number(offer, "tier") + NumberIn(stages->as_object(), event), lastStage);
    return offer;
}

// Join works with the offer before this step, because FindRoom needs the group size.
json::value Published(json::value offer)
{
    if (offer.is_object())
        for (const char* field : {"pause", "groupSize"})
            offer.as_object().erase(field);
    return offer;
}

json::object& FindRoom(GameState& game, PlayerId player, const std::string& event, const json::object& offer)
{
    const std::int64_t size = NumberIn(offer, "groupSize");
    std::size_t count = 0;
    for (auto& [key, value] : Groups(game))
    {
        json::object& group = value.as_object();
        if (Text(group, "eventId") != event)
            continue;
        // Counts full and ended groups too, so that a new number doesn't meet an old key.
        ++count;
        // The same end keeps the rounds of a repeated event apart, and the same tier keeps players
        // of different stages apart.
        const bool fits = Number(group, "endedAt") == 0 && group.at("endsAt") == offer.at("endTime") &&
                          NumberIn(group, "tier") == Number(offer, "tier");
        const std::size_t players = group.at("items").as_array().size();
        // A row of the player here means that he has closed this group, so he isn't put into it
        // again.
        if (fits && !RowOf(group, player) && (size == 0 || players < static_cast<std::size_t>(size)))
            return group;
    }
    const std::string number = std::to_string(count + 1);
    // For an event named race, the first group has the key race and the id race-1; the second has
    // race-2 for both.
    json::value& group = Groups(game)[count == 0 ? event : event + "-" + number];
    group = {{"eventId", event},
             {"eventInstanceId", event + "-" + number},
             {"type", offer.at("type")},
             {"tier", offer.at("tier")},
             {"goal", offer.at("goalNumberOfLevels")},
             {"endsAt", offer.at("endTime")},
             {"endedAt", 0},
             {"items", json::array()}};
    return group.as_object();
}

json::value StatusOf(GameState& game, PlayerId player, const std::string& event)
{
    json::object* group = GroupOf(game, player, event);
    return group ? View(*group, player) : json::value();
}

} // namespace

json::value Get(GameState& game, PlayerId caller, const json::object& request)
{
    return Published(Offer(game, caller, Text(request, "id")));
}

json::value Status(GameState& game, PlayerId caller, const json::object& request)
{
    return StatusOf(game, caller, Text(request, "id"));
}

json::value Join(GameState& game, PlayerId caller, const json::object& request)
{
    const std::string event = Text(request, "id");
    if (json::object* group = GroupOf(game, caller, event))
        return View(*group, caller);
    const json::value offer = Offer(game, caller, event);
    // The start belongs to the event and the end doesn't. An offer for later is shown by Get but
    // can't be joined yet.
    if (offer.is_null() || Number(offer.as_object(), "startTime") > game.Now() ||
        Number(offer.as_object(), "endTime") <= game.Now())
        return {};
    json::object& group = FindRoom(game, caller, event, offer.as_object());
    json::array& rows = group.at("items").as_array();
    for (const json::value& row : rows)
        game.Tell(Number(row.as_object(), "userId"), "WorldEventService.UserJoined",
                  {{"instanceId", group.at("eventInstanceId")}, {"eventId", event}, {"userId", caller}});
    rows.push_back({{"userId", caller}, {"score", 0}, {"finishedTs", 0}, {"active", true}});
    return View(group, caller);
}

json::value Progress(GameState& game, PlayerId caller, const json::object& request)
{
    const std::string event = Text(request, "eventId");
    json::object* group = GroupOf(game, caller, event);
    if (!group)
        return {};
    json::object& own = *RowOf(*group, caller);
    if (Number(*group, "endedAt") != 0 || Number(own, "finishedTs") != 0)
        return View(*group, caller);
    const std::int64_t goal = NumberIn(*group, "goal");
    if (Add(own, "score", Number(request, "count")) >= goal && goal > 0)
    {
        // With goal 10 and score 8, a count of 5 gives 13 and is cut to 10; otherwise overshooting
        // would beat an earlier finish on the leaderboard.
        own["score"] = goal; // who finishes first stays it
        own["finishedTs"] = game.Now();
        // Needs finishedTs to be set, as the caller counts himself: the third finisher ends a long
        // run. He gets no message, since the View below tells him.
        if (FinishersUntil(*group, own) >= WinnersOf(*group))
            End(game, *group, game.Now(), caller);
    }
    return View(*group, caller);
}

json::value Loose(GameState& game, PlayerId caller, const json::object& request)
{
    json::object* group = GroupOf(game, caller, Text(request, "id"));
    if (!group)
        return {};
    json::object& own = *RowOf(*group, caller);
    // Giving up stops the event for the caller alone, and the others play on. Whoever has finished
    // already keeps his result.
    if (Number(*group, "endedAt") == 0 && Number(own, "finishedTs") == 0)
    {
        own["active"] = false;
        own["finishedTs"] = game.Now();
    }
    return View(*group, caller);
}

json::value Close(GameState& game, PlayerId caller, const json::object& request)
{
    const std::string event = Text(request, "id");
    json::object* group = GroupOf(game, caller, event);
    if (!group)
        throw std::runtime_error("Not in this event");
    // Has to precede the Get at the end, whose offer adds these stages to the tier.
    if (NumberIn(*group, "type") == HurdleRace && HasWon(*group, *RowOf(*group, caller)))
        Add(game.Of(caller)["stages"].is_null() ? game.Of(caller)["stages"].emplace_object()
                                                : game.Of(caller)["stages"].as_object(),
            event, 1);
    // Deleting the row, instead of marking the group as closed, frees the place and lets him join
    // again.
    if (NumberIn(*group, "type") == Show && Number(*group, "endedAt") == 0) // he leaves it
    {
        Remove((*group)["items"], "userId", caller);
        Add(game.Of(caller), "roundsLeft", 1);
        return Get(game, caller, request);
    }
    json::value& closed = (*group)["closed"];
    (closed.is_null() ? closed.emplace_array() : closed.as_array()).push_back(caller);
    return Get(game, caller, request);
}

json::value FindPet(GameState& game, PlayerId caller, const json::object& request)
{
    json::object* group = GroupOf(game, caller, Text(request, "id"));
    PlayerId owner = 0;
    PlayerId holder = 0;
    if (group)
        for (const json::value& row : group->at("items").as_array())
        {
            const PlayerId other = Number(row.as_object(), "userId");
            const json::value* holders = group->if_contains("holders");
            const PlayerId has = holders ? NumberIn(holders->as_object(), std::to_string(other)) : 0;
            // An entry in holders maps the owner's id to whoever took the pet; without one it is
            // with its owner.
            const PlayerId current = has != 0 ? has : other;
            // The search goes on to the end, so the last fitting row counts. For caller 3 in rows
            // 3, 5 and 8, with the pet of 5 already taken by 3, both ids are 8; without a match
            // both stay 0.
            if (current == caller)
                continue;
            owner = other;
            holder = current;
        }
    return {{"orignalOwnerId", owner}, {"currentOwnerId", holder}};
}

// Its owner hears of it, and so does who had it.
json::value TakePet(GameState& game, PlayerId caller, const json::object& request)
{
    const PlayerId owner = Number(request, "userId");
    const json::value message{{"byUserId", caller}, {"petUserId", owner}, {"time", game.Now()}};
    // Sent before the group is looked up, so the owner hears of it even when the caller is in no
    // group.
    game.PutIntoInbox(owner, petTakenMessage, message);
    json::object* group = GroupOf(game, caller, Text(request, "eventId"));
    if (!group)
        return json::object();
    json::value& holders = (*group)["holders"];
    json::value& holder =
        (holders.is_null() ? holders.emplace_object() : holders.as_object())[std::to_string(owner)];
    const PlayerId before = holder.is_null() ? owner : holder.to_number<PlayerId>();
    // The owner has his message already, and a caller who had the pet before needs none. When 3
    // takes the pet of 5 from 8, both 5 and 8 are told.
    if (before != owner && before != caller)
        game.PutIntoInbox(before, petTakenMessage, message);
    holder = caller;
    return json::object();
}

} // namespace Vorsk::Tests::LiveEvents
