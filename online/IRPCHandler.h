/*
 * Names the backend's methods once, with the types that they take and answer, so that callers
 * neither write method texts nor choose types themselves. A service is a struct whose operations
 * and notifications are bound to its BackendService base by their initialisers. IRPCHandler builds
 * one base from the request sender and the notification registry and hands it to the services,
 * which are then used as its public members. To add a service, derive a struct from BackendService
 * and add a member of that type to IRPCHandler.
 */
#pragma once

#include "core/storage/Backend.h"
#include "online/BackendService.h"
#include "online/EventRecords.h"
#include "online/InboxRecords.h"
#include "online/PlayerRecords.h"
#include "online/ProgressRecords.h"
#include "online/SessionRecords.h"
#include "online/SocialRecords.h"

// Everything that the backend does for the game.
//
//     const Result<PlayerFriends> friends = co_await rpc.FriendService.LoadFriends({});
//     _friendOnline = rpc.FriendService.OnFriendOnline.Connect([this](const PlayerOnline& player) { ... });
namespace Vorsk::Shared::Online
{

struct AdminService : BackendService
{
    // The first type is what is sent, the second what comes back. The base is initialised before
    // the members, so *this can already be passed on here. The text has to match the name that the
    // backend knows, and the compiler can't check it.
    Operation<PlayerId, Empty> ResetProgress{*this, "AdminService.ResetProgress"};
};

struct ConsumableService : BackendService
{
    Operation<Empty, ConsumablesInventory> Load{*this, "ConsumableService.Load"};
    // Takes and answers the same record type, so the compiler won't notice when the inventory that
    // was sent is used in place of the one that came back.
    Operation<ConsumablesInventory, ConsumablesInventory> Append{*this, "ConsumableService.Append"};
};

struct EconomyPluginService : BackendService
{
    // Needs the id of a configuration, unlike the loads that take Empty. PluginStateService.Load
    // answers with configurations by plugin, and their ids have the same type.
    Operation<PluginConfigId, EconomySettings> Load{*this, "EconomyPluginService.Load"};
};

struct FriendService : BackendService
{
    // Notifications come from the backend without a request. They are connected to, as in the
    // example above, and not awaited.
    Notification<PlayerOnline> OnFriendOnline{*this, "FriendService.OnFriendOnline"};
    Notification<PlayerLevelProgression> OnFriendProgression{*this, "FriendService.OnFriendProgression"};

    Operation<Empty, PlayerFriends> LoadFriends{*this, "FriendService.LoadFriends"};
    Operation<FriendRequest, Response> SendFriendRequest{*this, "FriendService.SendFriendRequest"};
    Operation<PlayerId, Response> RemoveFriend{*this, "FriendService.RemoveFriend"};
    Operation<PlayerId, Response> RequestSocialGift{*this, "FriendService.RequestSocialGift"};
    Operation<PlayerId, Response> SendSocialGift{*this, "FriendService.SendSocialGift"};
    Operation<PlayerId, Response> AddedToRevengeList{*this, "FriendService.AddedToRevengeList"};
    Operation<Empty, PlayerIdList> GatheredLivesLoad{*this, "FriendService.GatheredLivesLoad"};
    // Sends a list of the type that GatheredLivesLoad answers with, so a loaded list can be
    // changed and sent back without conversion.
    Operation<PlayerIdList, Response> GatheredLivesSave{*this, "FriendService.GatheredLivesSave"};
};

struct InviteCodeService : BackendService
{
    Operation<Empty, InviteCode> Create{*this, "InviteCodeService.Create"};
    Operation<InviteCode, Response> Translate{*this, "InviteCodeService.Translate"};
};

struct LevelProgressionService : BackendService
{
    Operation<Empty, LevelProgression> Load{*this, "LevelProgressionService.Load"};
    Operation<LevelProgression, Response> Save{*this, "LevelProgressionService.Save"};
};

struct PluginStateService : BackendService
{
    // One request can ask for several plugins; the answer is a map, so look a plugin up by its id
    // and not by its place in the request.
    Operation<PluginIdList, PluginClientState> Load{*this, "PluginStateService.Load"};
};

struct SaveLureService : BackendService
{
    Notification<PetLuredMessage> OnPetLured{*this, "SaveLureService.OnPetLured"};

    Operation<Empty, PlayerIdList> LureTargets{*this, "SaveLureService.LureTargets"};
    Operation<Empty, PlayerIdList> SaveTargets{*this, "SaveLureService.SaveTargets"};
    Operation<ActionSummary, Empty> NotifyLure{*this, "SaveLureService.NotifyLure"};
    Operation<ActionSummary, Empty> NotifySave{*this, "SaveLureService.NotifySave"};
};

struct StoreService : BackendService
{
    Operation<PurchaseEntry, OperationResult> Purchase{*this, "StoreService.Purchase"};
    Operation<Empty, PurchaseHistory> LoadPurchaseHistory{*this, "StoreService.LoadPurchaseHistory"};
};

struct TraceService : BackendService
{
    Notification<ServerLogs> OnServerLog{*this, "TraceService.OnServerLog"};
};

struct TrackingService : BackendService
{
    Operation<Session, Empty> SessionStart{*this, "TrackingService.SessionStart"};
};

struct UserInboxService : BackendService
{
    // Carries a position of the same type that Load and Delete take, so it can be passed on as it
    // is.
    Notification<InboxPosition> OnNewMessage{*this, "UserInboxService.OnNewMessage"};

    Operation<InboxPosition, UserInbox> Load{*this, "UserInboxService.Load"};
    Operation<InboxPosition, OperationResult> Delete{*this, "UserInboxService.Delete"};
};

struct UserProfileService : BackendService
{
    Operation<Empty, UserProfile> Load{*this, "UserProfileService.Load"};
    // Takes the id of a player, where Load above takes nothing. LoadUserStats below differs from
    // its Load in the same way.
    Operation<PlayerId, UserProfile> LoadUserProfile{*this, "UserProfileService.LoadUserProfile"};
    Operation<PlayerName, Response> SaveName{*this, "UserProfileService.SaveName"};
    Operation<PlayerAvatar, Response> SaveAvatar{*this, "UserProfileService.SaveAvatar"};
    // Sends both in a single request. With SaveName and SaveAvatar one could succeed and the other
    // fail.
    Operation<PlayerNameAndAvatar, Response> SaveNameAndAvatar{*this, "UserProfileService.SaveNameAndAvatar"};
    Operation<PlayerPet, Response> SavePet{*this, "UserProfileService.SavePet"};
};

struct UserStatisticsService : BackendService
{
    Operation<Empty, UserStats> Load{*this, "UserStatisticsService.Load"};
    Operation<PlayerId, UserStats> LoadUserStats{*this, "UserStatisticsService.LoadUserStats"};
    Operation<UserStats, UserStats> Append{*this, "UserStatisticsService.Append"};
};

struct WorldEventDuelService : BackendService
{
    // Asks for several levels at once, while Progress below reports a single one and brings no
    // data back.
    Operation<WorldEventDuelRequestList, WorldEventDuelResponseList> GetLevels{
        *this, "WorldEventDuelService.GetLevels"};
    Operation<WorldEventDuelLeveProgress, Empty> Progress{*this, "WorldEventDuelService.Progress"};
};

struct WorldEventLureService : BackendService
{
    // The event's id travels in PluginConfigId, which has no field but id. PetLuredByEventId needs
    // a user as well and so has a record of its own.
    Operation<PluginConfigId, WorldEventLurePetResponse> PetLureAttemptByEventId{
        *this, "WorldEventLureService.PetLureAttemptByEventId"};
    Operation<WorldEventPetLuredEventIdReq, Empty> PetLuredByEventId{
        *this, "WorldEventLureService.PetLuredByEventId"};
};

struct WorldEventService : BackendService
{
    // The text has no "On", unlike those of the other notifications. The member's name and the
    // text are independent, so renaming one doesn't call for changing the other.
    Notification<UserJoinedWorldEvent> OnUserJoined{*this, "WorldEventService.UserJoined"};

    // Get and Close answer with the offer, the other operations with the player's instance entry,
    // whose status has to be looked at even when the request itself succeeded. All but Progress
    // name the event by id and type alone; Progress adds a count.
    Operation<WorldEventConfigId, WorldEventOffer> Get{*this, "WorldEventService.Get"};
    Operation<WorldEventConfigId, WorldEventInstanceEntry> Status{*this, "WorldEventService.Status"};
    Operation<WorldEventConfigId, WorldEventInstanceEntry> Join{*this, "WorldEventService.Join"};
    Operation<WorldEventProgressRequest, WorldEventInstanceEntry> Progress{*this,
                                                                           "WorldEventService.Progress"};
    Operation<WorldEventConfigId, WorldEventInstanceEntry> Loose{*this, "WorldEventService.Loose"};
    Operation<WorldEventConfigId, WorldEventOffer> Close{*this, "WorldEventService.Close"};
};

// The backend has these too, but nothing in them for the game yet.
struct AbTestService : BackendService
{
};
struct AgilityRaceService : BackendService
{
};
struct EndOfContentService : BackendService
{
};
struct EnduranceRaceService : BackendService
{
};
struct ReleaseMetadataService : BackendService
{
};

class IRPCHandler
{
    // Must stay the first member: members are initialised in the order of their declaration, and
    // the services below are built from this one. Each of them gets a copy as its base.
    BackendService _backend;
    // The attribute keeps compilers from warning about private members that nothing reads.
    [[maybe_unused]] AbTestService _abTestService{_backend};
    [[maybe_unused]] AgilityRaceService _agilityRaceService{_backend};
    [[maybe_unused]] EndOfContentService _endOfContentService{_backend};
    [[maybe_unused]] EnduranceRaceService _enduranceRaceService{_backend};
    [[maybe_unused]] ReleaseMetadataService _releaseMetadataService{_backend};

public:
    IRPCHandler(IRequestSender& requests, NotificationHandlerRegistry& notifications)
        : _backend{requests, notifications}
    {
    }

    // These members bear the names of their types, which hides the types inside the class. The
    // Online:: in front is needed to reach the type.
    Online::AdminService AdminService{_backend};
    Online::ConsumableService ConsumableService{_backend};
    Online::EconomyPluginService EconomyPluginService{_backend};
    Online::FriendService FriendService{_backend};
    Online::InviteCodeService InviteCodeService{_backend};
    Online::LevelProgressionService LevelProgressionService{_backend};
    Online::PluginStateService PluginStateService{_backend};
    Online::SaveLureService SaveLureService{_backend};
    Online::StoreService StoreService{_backend};
    Online::TraceService TraceService{_backend};
    Online::TrackingService TrackingService{_backend};
    Online::UserInboxService UserInboxService{_backend};
    Online::UserProfileService UserProfileService{_backend};
    Online::UserStatisticsService UserStatisticsService{_backend};
    Online::WorldEventDuelService WorldEventDuelService{_backend};
    Online::WorldEventLureService WorldEventLureService{_backend};
    Online::WorldEventService WorldEventService{_backend};
};

} // namespace Vorsk::Shared::Online
