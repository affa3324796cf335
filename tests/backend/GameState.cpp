/*
 * Keeps the state of every player and of the shared world as JSON trees and carries out the remote
 * calls on them. A request enters through Answer, which lets the dialect translate it, looks the
 * method up in one table, runs the function on the caller's tree and lets the dialect word the
 * result. Nothing is sent from here: news for players gathers in a queue until TakeNotifications
 * empties it. Expected failures travel as error numbers inside a normal response, while misuse
 * throws. A player's tree has to be built by Reset, usually through PlayerOf, before a call can
 * work on it.
 */
#include "tests/backend/GameState.h"

#include "FirstMorning.h"
#include "tests/backend/JsonRecords.h"
#include "tests/backend/LiveEvents.h"

#include <boost/json/serialize.hpp>

#include <algorithm>
#include <array>
#include <chrono>
#include <stdexcept>
#include <utility>

namespace Vorsk::Tests
{

namespace json = boost::json;

namespace
{

// Unscoped on purpose: a value turns into its number when it is put into the "error" field of a
// response.
enum ErrorCode
{
    NoError = 0,
    NoSuchUser = 1,
    NoFriendshipExist = 10,
    NoFreeFriendSlots = 100,
    AlreadyFriends = 101
};

// Tells apart the inbox messages of type 101, which report requests, acceptances, removals and
// assigned friends alike.
enum FriendRequestOperation
{
    Requested = 1,
    Accepted = 2,
    Removed = 3,
    Assigned = 4
};

// Stored as "type" in both entries of a friendship, so that each side can see how it came about.
enum FriendshipType
{
    ByRequest = 0,
    ByServer = 1,
    ByCode = 2
};

constexpr PlayerId world = GameServer::World;

// The answer of calls that have nothing to return but whom they concerned and whether it worked.
json::value Response(PlayerId target, ErrorCode error = NoError)
{
    return {{"targetUser", {{"id", target}}}, {"error", error}};
}

// One entry in a player's "list" or "pending". The moment is 0 as long as the request waits for an
// answer.
json::value Friendship(PlayerId with, std::int64_t since, FriendshipType type)
{
    return {{"id", with}, {"since", since}, {"type", type}};
}

} // namespace

// The remote calls, each as a function of who calls and the request.
struct GameState::Calls
{
    using Function = json::value (*)(GameState& game, PlayerId caller, const json::object& request);

    // Returns a copy of one whole place in the caller's tree. The place has to exist, since a
    // missing key throws; Reset creates those that the table uses.
    template <const char* Place>
    static json::value Load(GameState& game, PlayerId caller, const json::object&)
    {
        return game.Of(caller).at(Place);
    }

    // Replaces the whole place with the request. Fields that the request leaves out are gone
    // afterwards, unlike in SaveProfile.
    template <const char* Place>
    static json::value Save(GameState& game, PlayerId caller, const json::object& request)
    {
        game.Of(caller)[Place] = request;
        return Response(caller);
    }

    template <const char* Place>
    static json::value LoadOther(GameState& game, PlayerId, const json::object& request)
    {
        // The world shares the map with the players but has no profile or statistics, so it is
        // answered with null like an unknown id.
        const auto other = game._players.find(Number(request, "id"));
        return other == game._players.end() || other->first == world ? json::value()
                                                                     : other->second.at(Place);
    }

    // Copies the fields of the request into the profile.
    static json::value SaveProfile(GameState& game, PlayerId caller, const json::object& request)
    {
        // The "id" is skipped because it says whose profile this is and must go on matching the
        // key in the player map.
        json::object& profile = game.Of(caller).at("profile").as_object();
        for (const auto& [name, value] : request)
            if (name != "id")
                profile[name] = value;
        return Response(caller);
    }

    // The request as a whole becomes the value of one profile field, in place of what was there.
    template <const char* Field>
    static json::value SavePartOfProfile(GameState& game, PlayerId caller, const json::object& request)
    {
        game.Of(caller).at("profile").as_object()[Field] = request;
        return Response(caller);
    }

    // Leaves the other player a message that carries only the sender. Whether the two are friends
    // plays no part.
    template <int MessageType>
    static json::value TellOther(GameState& game, PlayerId caller, const json::object& request)
    {
        const PlayerId other = Number(request, "id");
        if (!game._players.contains(other))
            return Response(other, NoSuchUser);
        game.PutIntoInbox(other, MessageType, {{"fromUserId", caller}});
        return Response(other);
    }

    // For calls whose only effect is that they are answered.
    static json::value Accept(GameState&, PlayerId, const json::object&) { return json::object(); }

    static json::value ResetProgress(GameState& game, PlayerId caller, const json::object& request)
    {
        // The request names a player, but the caller's own id decides: another id throws before
        // anything is cleared.
        if (Number(request, "id") != caller)
            throw std::runtime_error("Only the own progress can be reset");
        game.Reset(caller);
        return json::object();
    }

    // Takes changes, not totals, and answers the whole wallet as it is afterwards, so that the
    // client can take it over.
    static json::value AppendConsumables(GameState& game, PlayerId caller, const json::object& request)
    {
        json::object& wallet = game.Of(caller).at("wallet").as_object();
        for (const auto& [consumable, count] : request.at("items").as_object())
            Add(wallet["items"].as_object(), consumable, count.to_number<std::int64_t>());
        // What began unsent comes as the moment of its end, what was only made longer as what was added.
        constexpr std::int64_t firstMoment = 100'000'000'000;
        for (const auto& [consumable, value] : request.at("temporalItems").as_object())
        {
            // Looking up a consumable that the player has never had inserts null, which counts as
            // an expiry of 0 below.
            json::value& expiry = wallet["temporalItems"].as_object()[consumable];
            const std::int64_t current = expiry.is_null() ? 0 : expiry.to_number<std::int64_t>();
            const auto time = value.to_number<std::int64_t>();
            // The border is over three years as a length of time but lies in 1973 as a moment, so
            // the two don't mix. A length of 60'000 is added to the running expiry, or to the
            // present if that has passed: with 30'000 left, 90'000 are left afterwards. A moment
            // never shortens what the player has, because the later of the two ends wins.
            expiry = time > firstMoment ? std::max(current, time) : std::max(current, game.Now()) + time;
        }
        return wallet;
    }

    // Looks the configuration up by id among those written to the world. An unknown id is no error
    // but gets a minimal default.
    static json::value LoadEconomy(GameState& game, PlayerId, const json::object& request)
    {
        const json::object& known = game.Of(world).at("economy").as_object();
        const json::value* settings = known.if_contains(Text(request, "id"));
        return settings ? *settings : json::value{{"petMultiplierEnabled", false}};
    }

    // Asking somebody who has asked before makes friends.
    static json::value SendFriendRequest(GameState& game, PlayerId caller, const json::object& request)
    {
        const PlayerId other = Number(request, "userId");
        const bool fromCode = request.at("fromCode").as_bool();
        // Asking oneself is answered like asking a player who doesn't exist.
        if (other == caller || !game._players.contains(other))
            return Response(other, NoSuchUser);
        json::object& own = game.Of(caller).at("friends").as_object();
        json::object& others = game.Of(other).at("friends").as_object();
        if (Find(own["list"], "id", other))
            return Response(other, AlreadyFriends);

        // A pending entry sits with the player who asked. If the other one has an entry for the
        // caller, this request is the answer to it, and the entry is used up here, before places
        // are counted.
        const bool isAnswer = Remove(others["pending"], "id", caller);
        // Open requests of the other player take up places as well: 15 friends and 5 requests make
        // 20, and a new request is refused. An answer is let through, since its place was taken
        // when the other player asked.
        if (!isAnswer && others["list"].as_array().size() + others["pending"].as_array().size() >= 20)
            return Response(other, NoFreeFriendSlots);
        const auto friendship = [&](PlayerId with)
        { return Friendship(with, isAnswer ? game.Now() : 0, fromCode ? ByCode : ByRequest); };
        // An earlier request to the same player is dropped first, so that asking twice leaves one
        // entry and not two.
        Remove(own["pending"], "id", other);
        if (isAnswer)
        {
            // A friendship is stored on both sides, and both entries have to be written and
            // removed together. RemoveFriend relies on the same layout.
            own["list"].as_array().push_back(friendship(other));
            others["list"].as_array().push_back(friendship(caller));
        }
        else
            own["pending"].as_array().push_back(friendship(other));
        // The caller learns the outcome from the response; the other player learns it only from
        // this message.
        game.PutIntoInbox(
            other, 101,
            {{"fromUserId", caller}, {"operation", isAnswer ? Accepted : Requested}, {"fromCode", fromCode}});
        return Response(other);
    }

    // Ends a friendship and also withdraws or declines an open request, as it clears the lists and
    // the pending entries of both sides.
    static json::value RemoveFriend(GameState& game, PlayerId caller, const json::object& request)
    {
        const PlayerId other = Number(request, "id");
        if (!game._players.contains(other))
            return Response(other, NoSuchUser);
        bool found = false;
        for (const char* list : {"list", "pending"})
        {
            // The operator |= doesn't stop at the first success as || would, so the removal is
            // carried out on both sides even when the first one has found something.
            found |= Remove(game.Of(caller).at("friends").as_object()[list], "id", other);
            found |= Remove(game.Of(other).at("friends").as_object()[list], "id", caller);
        }
        if (!found)
            return Response(other, NoFriendshipExist);
        game.PutIntoInbox(other, 101, {{"fromUserId", caller}, {"operation", Removed}, {"fromCode", false}});
        return Response(other);
    }

    // Answers the current code while it is valid. A new account has an expiry of 0, so its first
    // call always makes a code.
    static json::value CreateInviteCode(GameState& game, PlayerId caller, const json::object&)
    {
        constexpr std::int64_t week = 7 * 24 * 60 * 60 * 1000;
        json::object& code = game.Of(caller).at("inviteCode").as_object();
        if (Number(code, "expiryTime") < game.Now())
        {
            const std::string digits = std::to_string(caller);
            // The id is filled up to five digits: player 42 gets "INV00042". Longer ids stay
            // whole, as 123456 gives "INV123456"; without the minimum the unsigned subtraction
            // would wrap around. The code depends on the id alone, so renewing it changes only the
            // expiry.
            code["code"] = "INV" + std::string(5 - std::min<std::size_t>(digits.size(), 5), '0') + digits;
            code["expiryTime"] = game.Now() + week;
        }
        return code;
    }

    static json::value TranslateInviteCode(GameState& game, PlayerId, const json::object& request)
    {
        const std::string code = Text(request, "code");
        // The order of the conditions matters: the world has no "inviteCode" and would throw. An
        // empty text must not match, because accounts without a code hold an empty one.
        for (const auto& [player, state] : game._players)
            if (player != world && !code.empty() && Text(state.at("inviteCode").as_object(), "code") == code)
                return Response(player);
        return Response(0, NoSuchUser);
    }

    // Saves the progression and copies its level into the profile, which is what others load and
    // what AssignFriend goes by.
    static json::value SaveProgression(GameState& game, PlayerId caller, const json::object& request)
    {
        json::object& state = game.Of(caller);
        state["progression"] = request;
        json::value& level = state.at("profile").as_object()["level"];
        // The exchange stores the new level and hands back the old one. Saving the same level
        // again, for example after another attempt, stops here and causes no news.
        if (std::exchange(level, request.at("currentLevel")) == request.at("currentLevel"))
            return Response(caller);
        // Friends are told before a new one may be assigned, so the newcomer isn't sent the news
        // of this level.
        game.TellFriends(caller, "FriendService.OnFriendProgression", {{"id", caller}, {"level", level}});
        game.AssignFriend(caller);
        return Response(caller);
    }

    // Those of the world, and the player's own.
    static json::value LoadPlugins(GameState& game, PlayerId caller, const json::object& request)
    {
        // The world comes first and the caller second, so a player's own state replaces the
        // world's under the same id. Ids that neither of them has are left out of the answer.
        json::object state;
        for (const PlayerId owner : {world, caller})
            for (const json::value& id : request.at("ids").as_array())
                if (const auto* plugin = game.Of(owner).at("plugins").at("state").as_object().if_contains(
                        std::to_string(id.to_number<int>())))
                    state[std::to_string(id.to_number<int>())] = *plugin;
        return {{"state", state}};
    }

    // The other player hears of it twice: through the inbox, where it stays until deleted, and
    // through a direct notification. An unknown player throws before anything is stored.
    static json::value NotifyLure(GameState& game, PlayerId caller, const json::object& request)
    {
        const PlayerId other = Number(request, "id");
        const json::value message{{"byUserId", caller}, {"time", request.at("time")}};
        game.PutIntoInbox(other, 200, message);
        game.Tell(other, "SaveLureService.OnPetLured", message);
        return json::object();
    }

    // Takes the player off the caller's list of those to save. The answer is the same when the
    // player wasn't on it.
    static json::value NotifySave(GameState& game, PlayerId caller, const json::object& request)
    {
        Remove(game.Of(caller).at("saveTargets").as_object()["ids"], "id", Number(request, "id"));
        return json::object();
    }

    static json::value Purchase(GameState& game, PlayerId caller, const json::object& request)
    {
        const json::value& receipt = request.at("receipt");
        // Any text that isn't empty counts as a receipt; its content isn't looked into.
        const bool isPaid = receipt.is_string() && !receipt.as_string().empty();
        json::array& known = game.Of(caller).at("receipts").as_array();
        // Sending a receipt again still succeeds but isn't counted: the same one sent twice leaves
        // "numPurchases" at 1. This lets a client repeat a purchase whose answer got lost.
        if (isPaid && std::ranges::find(known, receipt) == known.end())
        {
            known.push_back(receipt);
            Add(game.Of(caller).at("purchases").as_object(), "numPurchases", 1);
        }
        return {{"success", isPaid}};
    }

    // Answers the messages behind the given position: with 1, 2 and 3 in the inbox, a request with
    // position 1 gets 2 and 3. Loading removes nothing, so the same request can be repeated.
    static json::value LoadInbox(GameState& game, PlayerId caller, const json::object& request)
    {
        json::array messages;
        for (const json::value& message : game.Of(caller).at("inbox").at("messages").as_array())
            if (Number(message.as_object(), "position") > Number(request, "position"))
                messages.push_back(message);
        return {{"messages", messages}};
    }

    // Finds the message by its stored position, not by its index, so the others keep theirs.
    // Success is false when there was no such message, as on a second try.
    static json::value DeleteFromInbox(GameState& game, PlayerId caller, const json::object& request)
    {
        json::value& messages = game.Of(caller).at("inbox").as_object()["messages"];
        return {{"success", Remove(messages, "position", Number(request, "position"))}};
    }

    // Adds the amounts to the totals and answers all the totals, including those that the request
    // didn't mention.
    static json::value AppendStatistics(GameState& game, PlayerId caller, const json::object& request)
    {
        json::object& totals = game.Of(caller).at("stats").as_object();
        for (const auto& [statistic, amount] : request.at("stats").as_object())
            Add(totals["stats"].as_object(), statistic, amount.to_number<std::int64_t>());
        return totals;
    }

    // For every level the latest result of another player with the wanted pet.
    static json::value GetDuelLevels(GameState& game, PlayerId caller, const json::object& request)
    {
        json::array found;
        const json::array& results = game.Of(world).at("duels").as_array();
        for (const json::value& wanted : request.at("levels").as_array())
        {
            // A result fits when it is from somebody else and agrees in all of these fields. The
            // names are those of the records and have to be kept letter by letter, since a missing
            // field throws.
            const auto matches = [&](const json::value& result)
            {
                return Number(result.as_object(), "userId") != caller &&
                       std::ranges::all_of(
                           std::array{"level", "progressContext", "lvGiud", "lvVersion", "requestedPetType"},
                           [&](const char* field) { return result.at(field) == wanted.at(field); });
            };
            // New results are appended at the end, so the search runs backwards to find the
            // latest. A level without a fitting result adds nothing, and the answer can be shorter
            // than the request.
            const auto result = std::find_if(results.rbegin(), results.rend(), matches);
            if (result != results.rend())
                found.push_back(*result);
        }
        return {{"levels", found}};
    }

    // Stores the result in the form in which GetDuelLevels compares it: the pet goes under
    // "requestedPetType", and the player is the caller, whatever the request says.
    static json::value SaveDuelResult(GameState& game, PlayerId caller, const json::object& request)
    {
        json::object result = request;
        result["userId"] = caller;
        result["requestedPetType"] = request.at("petType");
        result.erase("petType");
        game.Of(world).at("duels").as_array().push_back(result);
        return json::object();
    }

    // The templates above take the address of a character array. A string literal can't be a
    // template argument, hence these named constants.
    static constexpr char Wallet[] = "wallet";
    static constexpr char Friends[] = "friends";
    static constexpr char GatheredLives[] = "gatheredLives";
    static constexpr char Progression[] = "progression";
    static constexpr char LureTargets[] = "lureTargets";
    static constexpr char SaveTargets[] = "saveTargets";
    static constexpr char Purchases[] = "purchases";
    static constexpr char Profile[] = "profile";
    static constexpr char Statistics[] = "stats";
    static constexpr char Avatar[] = "avatar";
    static constexpr char Pet[] = "pet";

    static const std::map<std::string_view, Function> All;
};

// Every remote call has to be listed here, as Call and KnownCalls go by this table alone. The keys
// are views of literals, which live as long as the program. Calls with the same effect share a
// function, and an entry without a capture can stand as a lambda.
const std::map<std::string_view, GameState::Calls::Function> GameState::Calls::All = {
    {"AdminService.ResetProgress", ResetProgress},
    {"ConsumableService.Load", Load<Wallet>},
    {"ConsumableService.Append", AppendConsumables},
    {"EconomyPluginService.Load", LoadEconomy},
    {"FriendService.LoadFriends", Load<Friends>},
    {"FriendService.SendFriendRequest", SendFriendRequest},
    {"FriendService.RemoveFriend", RemoveFriend},
    {"FriendService.RequestSocialGift",
     [](GameState&, PlayerId, const json::object& request) { return Response(Number(request, "id")); }},
    {"FriendService.SendSocialGift", TellOther<102>},
    {"FriendService.AddedToRevengeList", TellOther<104>},
    {"FriendService.GatheredLivesLoad", Load<GatheredLives>},
    {"FriendService.GatheredLivesSave", Save<GatheredLives>},
    {"InviteCodeService.Create", CreateInviteCode},
    {"InviteCodeService.Translate", TranslateInviteCode},
    {"LevelProgressionService.Load", Load<Progression>},
    {"LevelProgressionService.Save", SaveProgression},
    {"PluginStateService.Load", LoadPlugins},
    {"SaveLureService.LureTargets", Load<LureTargets>},
    {"SaveLureService.SaveTargets", Load<SaveTargets>},
    {"SaveLureService.NotifyLure", NotifyLure},
    {"SaveLureService.NotifySave", NotifySave},
    {"StoreService.Purchase", Purchase},
    {"StoreService.LoadPurchaseHistory", Load<Purchases>},
    {"TrackingService.SessionStart", Accept},
    {"UserInboxService.Load", LoadInbox},
    {"UserInboxService.Delete", DeleteFromInbox},
    {"UserProfileService.Load", Load<Profile>},
    {"UserProfileService.LoadUserProfile", LoadOther<Profile>},
    {"UserProfileService.SaveName", SaveProfile},
    {"UserProfileService.SaveAvatar", SavePartOfProfile<Avatar>},
    {"UserProfileService.SaveNameAndAvatar", SaveProfile},
    {"UserProfileService.SavePet", SavePartOfProfile<Pet>},
    {"UserStatisticsService.Load", Load<Statistics>},
    {"UserStatisticsService.LoadUserStats", LoadOther<Statistics>},
    {"UserStatisticsService.Append", AppendStatistics},
    {"WorldEventDuelService.GetLevels", GetDuelLevels},
    {"WorldEventDuelService.Progress", SaveDuelResult},
    {"WorldEventLureService.PetLureAttemptByEventId", LiveEvents::FindPet},
    {"WorldEventLureService.PetLuredByEventId", LiveEvents::TakePet},
    {"WorldEventService.Get", LiveEvents::Get},
    {"WorldEventService.Status", LiveEvents::Status},
    {"WorldEventService.Join", LiveEvents::Join},
    {"WorldEventService.Progress", LiveEvents::Progress},
    {"WorldEventService.Loose", LiveEvents::Loose},
    {"WorldEventService.Close", LiveEvents::Close},
};

// Sets the clock before any account can ask for the time. The world's entry has to exist from the
// start too, because PlayerOf derives new ids from the last one in the map.
GameState::GameState()
{
    SetTime(FirstMorning);
    _players[world] = {
        {"economy", json::object()},
        {"offers", json::object()},
        {"events", json::object()},
        {"duels", json::array()},
        {"neighbours", json::array()},
        {"plugins", {{"state", json::object()}}},
        {"releaseInfo",
         {{"nextRelease", 0},
          {"maxLevel", 100},
          {"latest", {{"major", 1}, {"minor", 0}, {"patch", 0}}},
          {"minimum", {{"major", 1}, {"minor", 0}, {"patch", 0}}}}},
    };
}

void GameState::SetTime(std::int64_t moment)
{
    using namespace std::chrono;
    // The clock runs on from the given moment: set to 1000, it shows 1250 after 250 milliseconds.
    // It measures with the steady clock, so changes to the system time don't disturb it. Moments
    // already stored stay as they are.
    Now = [moment, start = steady_clock::now()]
    { return moment + duration_cast<milliseconds>(steady_clock::now() - start).count(); };
}

PlayerId GameState::PlayerOf(std::string_view device)
{
    const auto known = _devices.find(device);
    if (known != _devices.end())
        return known->second;
    // The map is ordered, so its last key is the highest id. The world is 0, which makes the first
    // player 1.
    const PlayerId player = _players.rbegin()->first + 1;
    _devices.emplace(device, player);
    // This also creates the player's entry, without which Of would throw.
    Reset(player);
    return player;
}

// Builds the starting state, for a new player as well as for one who begins again. Devices and
// identities are kept elsewhere and go on pointing to the account, and other players' lists aren't
// touched.
void GameState::Reset(PlayerId player)
{
    const json::value noIds{{"ids", json::array()}};
    // Clients ask only for messages behind the last that they know.
    const json::value lastPosition = _players[player]["lastPosition"];
    // The position was copied out above because this assignment throws the old tree away. If a
    // client knows messages up to 7, the next one becomes 8; counted from 1 again, it would be
    // left out by LoadInbox. For a new player the value is null.
    _players[player] = {
        {"lastPosition", lastPosition},
        {"profile",
         {{"id", player},
          {"name", ""},
          {"country", ""},
          {"avatar", nullptr},
          {"pet", nullptr},
          {"level", 1},
          {"lastSeen", Now()},
          {"created", Now()}}},
        {"progression",
         {{"currentLevel", 1}, {"endOfContentCurrentLevel", 0}, {"attempt", 0}, {"levelStreak", 0}}},
        {"wallet", {{"items", json::object()}, {"temporalItems", json::object()}}},
        {"stats", {{"stats", json::object()}}},
        {"friends", {{"assignedCount", 0}, {"list", json::array()}, {"pending", json::array()}}},
        {"gatheredLives", noIds},
        {"lureTargets", noIds},
        {"saveTargets", noIds},
        {"inbox", {{"messages", json::array()}}},
        {"inviteCode", {{"code", ""}, {"expiryTime", 0}}},
        {"purchases", {{"numPurchases", 0}}},
        {"receipts", json::array()},
        {"plugins", {{"state", json::object()}}},
    };
}

// Derived from the id, as "token-of-3" for player 3, so nothing has to be stored and each sign-in
// gives the same token.
std::string GameState::TokenOf(PlayerId player) const
{
    return "token-of-" + std::to_string(player);
}

// The reverse of TokenOf, found by comparing with the token of each player. The world is left out,
// so nobody can act in its name.
std::optional<PlayerId> GameState::PlayerWithToken(std::string_view token) const
{
    for (const auto& [player, state] : _players)
        if (player != world && token == TokenOf(player))
            return player;
    return std::nullopt;
}

json::value GameState::LogIn(const json::object& request)
{
    const std::string device = Text(request, "deviceId");
    if (device.empty())
        throw std::runtime_error("No device");
    // Has to be asked before PlayerOf, which registers an unknown device and would make every
    // sign-in look like a known one.
    const bool isNew = !_devices.contains(device);
    const PlayerId player = PlayerOf(device);
    return {{"token", TokenOf(player)},
            {"userId", player},
            {"newProfile", isNew},
            {"issuer", "test"},
            {"roles", json::array()}};
}

// An identity that belongs to nobody is bound to the caller. Otherwise the device moves to the identity's
// account, after a choice when both have got anywhere.
json::value GameState::Bind(PlayerId player, const json::object& request)
{
    constexpr int ok = 200, found = 302, conflict = 409;
    const auto answer = [](int code, json::array profiles = {}) {
        return json::value{{"code", code}, {"message", ""}, {"profiles", std::move(profiles)}};
    };

    // A reference into the stored identities, so assigning to it changes the owner for good. An
    // identity seen for the first time has the owner 0, which is the world's id and therefore no
    // player's.
    PlayerId& owner = OwnerOf(Text(request, "authProvider"), Text(request, "authToken"));
    if (owner == 0)
        owner = player;
    // Covers both an identity bound just now and one that was the caller's already, so binding can
    // be repeated.
    if (owner == player)
        return answer(ok);

    const PlayerId other = owner;
    const auto level = [&](PlayerId id)
    { return Number(Of(id).at("progression").as_object(), "currentLevel"); };
    const PlayerId chosen = Number(request, "selectProfile");
    // The caller keeps the present account: the identity changes hands, and the device stays where
    // it is.
    if (chosen == player)
    {
        owner = player;
        return answer(ok);
    }
    // The player is asked only when both accounts are above level 1 and the other one hasn't been
    // chosen. With levels 5 and 1 the device moves at once, whichever of the two is the caller's.
    if (chosen != other && level(player) > 1 && level(other) > 1)
    {
        const auto summary = [&](PlayerId id)
        {
            const json::object& profile = Of(id).at("profile").as_object();
            // Coins are the consumable with the key "4" in the wallet. The key is missing until
            // the first are added, which counts as 0.
            const json::value* coins = Of(id).at("wallet").at("items").as_object().if_contains("4");
            return json::value{{"userId", id},
                               {"level", level(id)},
                               {"coins", coins ? *coins : json::value(0)},
                               {"lastSeen", profile.at("lastSeen")},
                               {"name", profile.at("name")},
                               {"avatar", profile.at("avatar")},
                               {"pet", profile.at("pet")}};
        };
        return answer(conflict, {summary(player), summary(other)});
    }
    // Only the device changes its account; the one it leaves stays as it was. The next sign-in
    // from this device gets the token of the other player. A device that never signed in throws.
    _devices.at(Text(request, "deviceId")) = other;
    return answer(found);
}

// Takes the identity away from an earlier owner without asking, unlike Bind.
void GameState::Link(PlayerId player, std::string_view provider, std::string_view token)
{
    OwnerOf(provider, token) = player;
}

PlayerId& GameState::OwnerOf(std::string_view provider, std::string_view token)
{
    // The provider is part of the key, as in "GOOGLE:abc", so equal tokens of two providers stay
    // apart. An unknown identity is created here with the owner 0.
    return _identities[std::string(provider) + ":" + std::string(token)];
}

std::vector<std::string> GameState::KnownCalls()
{
    std::vector<std::string> names;
    for (const auto& [name, function] : Calls::All)
        names.emplace_back(name);
    return names;
}

// Expects the request in the form of the records and answers in it, without the dialect. Errors
// thrown by the function pass through to whoever called.
json::value GameState::Call(PlayerId player, std::string_view method, const json::object& request)
{
    const auto call = Calls::All.find(method);
    if (call == Calls::All.end())
        throw std::logic_error("Unknown call");
    return call->second(*this, player, request);
}

// The same for a client that speaks the current dialect: the function sees only the translated
// request. News that it causes is translated later, in TakeNotifications.
json::value GameState::Answer(PlayerId player, std::string_view method, const json::object& request)
{
    const json::object understood = Dialect.Understand(method, request);
    return Dialect.Answer(player, method, understood, Call(player, method, understood));
}

json::object& GameState::Of(PlayerId player)
{
    // Throws for an unknown player, where the index operator would silently create an empty one.
    return _players.at(player);
}

// Stores the message and announces it by its position alone; the client then fetches the content
// with LoadInbox.
void GameState::PutIntoInbox(PlayerId player, int type, const json::value& content)
{
    json::array& messages = Of(player).at("inbox").as_object()["messages"].as_array();
    // The counter lies outside the inbox and only goes up, so deleting the last message doesn't
    // free its position for the next one.
    const std::int64_t position = Add(Of(player), "lastPosition", 1);
    // The content is stored as JSON text within the JSON message, so clients have to parse it a
    // second time.
    messages.push_back({{"type", type}, {"position", position}, {"content", json::serialize(content)}});
    _notifications.push_back({player, "UserInboxService.OnNewMessage", {{"position", position}}});
}

// Players of level 17 get a friend, and then one more with every second level.
void GameState::AssignFriend(PlayerId player)
{
    json::object& friends = Of(player).at("friends").as_object();
    const std::int64_t level = Number(Of(player).at("profile").as_object(), "level");
    // With no friend assigned so far the border is level 17, with one it is 19, with two 21. Each
    // call assigns one friend at most: jumping from level 10 to 21 brings one, and the next has to
    // wait for another change of level.
    if (level < 17 + 2 * Number(friends, "assignedCount"))
        return;
    for (const json::value& neighbour : Of(world).at("neighbours").as_array())
    {
        const PlayerId other = neighbour.to_number<PlayerId>();
        if (other == player || Find(friends["list"], "id", other))
            continue;
        // Counted only once a suitable neighbour is found. When there is none, the claim stays
        // open for the next level.
        Add(friends, "assignedCount", 1);
        friends["list"].as_array().push_back(Friendship(other, Now(), ByServer));
        Of(other).at("friends").at("list").as_array().push_back(Friendship(player, Now(), ByServer));
        return PutIntoInbox(player, 101,
                            {{"fromUserId", other}, {"operation", Assigned}, {"fromCode", false}});
    }
}

// Queues the news for confirmed friends only; players with a mere request between them hear
// nothing.
void GameState::TellFriends(PlayerId player, std::string_view name, const json::value& body)
{
    for (const json::value& friendship : Of(player).at("friends").at("list").as_array())
        _notifications.push_back({Number(friendship.as_object(), "id"), std::string(name), body});
}

// Stores nothing: being online isn't part of the state, and only the friends are told.
void GameState::SetOnline(PlayerId player, bool isOnline)
{
    TellFriends(player, "FriendService.OnFriendOnline", {{"id", player}, {"online", isOnline}});
}

// Queues a notification that leaves no trace in the inbox.
void GameState::Tell(PlayerId player, std::string name, json::value body)
{
    _notifications.push_back({player, std::move(name), std::move(body)});
}

std::vector<Notification> GameState::TakeNotifications()
{
    // Translated only now, so the dialect in force at the time of sending counts, not the one at
    // the time of the event.
    for (Notification& news : _notifications)
        news.Body = Dialect.Tell(std::move(news.Body));
    // Hands the queue over and leaves it empty, so each notification is given out once and in the
    // order in which it arose.
    return std::exchange(_notifications, {});
}

} // namespace Vorsk::Tests
