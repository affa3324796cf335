/*
 * Finds a player by invitation code or from the save history and sends a friend request. Start
 * connects the events; after that, opening the Search tab resets the view and starts loading the
 * history and the player's own code. A search that succeeds leaves its profile in
 * _searchedProfile, from which the request button takes its target. Requests from the history keep
 * their ids in _asked instead, and RefreshSaveHistory leaves those players out. Searches,
 * refreshes and the two kinds of request run in separate task scopes, so that ending a search
 * doesn't end a request.
 */
#include "world/social/SocialSearch.h"

#include "core/Attempt.h"
#include "core/storage/Storage.h"
#include "engine/base/Sharing.h"
#include "online/IRPCHandler.h"
#include "online/OnlineEnvironment.h"
#include "people/IFriendManager.h"
#include "people/IUserProfileManager.h"
#include "people/UserInteractionHistoryManager.h"
#include "people/UserProfileExtensions.h"
#include "people/social/SocialContactView.h"
#include "people/social/SocialSearchView.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/UIUtils.h"
#include "world/screens/OnlineCheck.h"
#include "world/screens/WorldUIController.h"
#include "world/social/SocialScreenController.h"

#include <boost/algorithm/string/case_conv.hpp>

#include <locale>
#include <utility>

namespace Vorsk::World
{

using Shared::FriendshipResult;
using Shared::Online::UserProfile;

namespace
{

// Of the code that was asked about; 0 when there is none.
std::int64_t OwnerIn(const Shared::Online::Result<Shared::Online::Response>& answer)
{
    // A missing answer and an unknown code both give 0, so SearchAsync has to look at IsInDoubt
    // before it calls a code wrong.
    return answer.Value && answer.Value->targetUser ? answer.Value->targetUser->id : 0;
}

} // namespace

void SocialSearch::Start()
{
    Shared::LoadOrReset(_with.OwnCode);
    // The view begins without a code. The listener below fills it in, or RefreshOwnCodeAsync once
    // the tab is opened.
    _with.View.SetInvitationCode({});
    _connections.push_back(_with.OwnCode.OnDataUpdated.Connect([this](const Shared::Online::InviteCode&)
                                                               { _with.View.SetInvitationCode(OwnCode()); }));
    _connections.push_back(_with.Screen.OnTabShown.Connect(
        [this](SocialTab tab)
        {
            if (tab == SocialTab::Search)
                RefreshSearch();
        }));
    _connections.push_back(_with.Profiles.OnPlayerChanged.Connect(
        [this](const UserProfile& player) { _with.View.avatarView->SetUserProfile(player); }));
    _connections.push_back(_with.View.avatarView->GetButtonView().AddListener(
        [this] { _with.Screen.ShowCard(_with.Profiles.PlayerUserProfile()); }));
    _connections.push_back(_with.View.slotView->contactButton->AddListener(
        [this] { _with.Screen.ShowCard(*_with.View.slotView->Profile); }));
    _connections.push_back(
        _with.Friends.OnFriendsUpdated.Connect([this] { _refreshing.Start(FollowFriendsAsync()); }));
    _connections.push_back(_with.View.shareButton->AddListener([this] { Share(); }));
    _connections.push_back(_with.View.searchButton->AddListener(
        [this]
        {
            // Were the earlier search left running, its answer could arrive late and replace that
            // of the newer one.
            _searching.End();
            _searching.Start(SearchAsync());
        }));
    _connections.push_back(_with.View.sendRequestButton->AddListener(
        [this]
        {
            // A tap during a running request is dropped, not queued.
            if (_asking.IsEmpty())
                _asking.Start(AddFoundAsync());
        }));
    // Several saved players may be asked at the same time. AddFromHistoryAsync itself drops a
    // second tap on the same player.
    _connections.push_back(_with.Contacts.OnSaveHistoryClicked.Connect(
        [this](const UserProfile& player) { _askingSaved.Start(AddFromHistoryAsync(player.id)); }));
}

void SocialSearch::RefreshSearch()
{
    // This comes before the reset, or a running search could still write its result into the
    // emptied view.
    _searching.End();
    _with.View.avatarView->SetUserProfile(_with.Profiles.PlayerUserProfile());
    _with.View.ResetSearchResult();
    // This also ends a FollowFriendsAsync that is still waiting. Nothing is lost by it, as
    // ShowSaveHistoryAsync draws the same slots.
    _refreshing.End();
    _refreshing.Start(ShowSaveHistoryAsync());
    _refreshing.Start(RefreshOwnCodeAsync());
}

// Who isn't at hand follows as soon as the server has told who he is.
Engine::Task<> SocialSearch::ShowSaveHistoryAsync()
{
    // The lookup starts before the first drawing but is not awaited yet, so the profiles at hand
    // appear without delay. If it is done already, that one drawing is enough. Otherwise the
    // second waits until nobody touches the stage, because slots may move.
    auto search = _with.Profiles.FindUserProfiles(_with.History.Players().PetSaves);
    RefreshSaveHistory();
    if (search.IsDone())
        co_return;
    co_await std::move(search);
    co_await Shared::UntilNobodyTouches(_with.View.Stage());
    RefreshSaveHistory();
}

// Fills the slots from the front without gaps. With 5 slots and 4 saved players, of whom one is
// pending and one is in _asked, slots 0 and 1 are filled and 2 to 4 are emptied. The pending one
// leaves the history for good, while the one in _asked is only passed over and can come back.
// Players beyond the last slot are not shown until a later refresh finds room.
void SocialSearch::RefreshSaveHistory()
{
    const int places = int(_with.Contacts.saveHistoryContactByIndex.size());
    int place = 0;
    for (const UserProfile& player : _with.History.GetPetSaves())
        if (_with.Friends.IsPendingFriend(player.id))
            _with.History.RemoveFromPetSaves(player.id);
        else if (place < places && !_asked.contains(player.id))
            _with.Contacts.SetSaveHistory(place++, Shared::TeamOf(_with.Profiles.PlayerUserProfile()),
                                          player);
    _with.View.history->SetActive(place > 0);
    _with.View.historyEmpty->SetActive(place == 0);
    for (; place < places; ++place)
        _with.Contacts.SetEmptySaveHistory(place);
}

// The player may have asked on a card.
Engine::Task<> SocialSearch::FollowFriendsAsync()
{
    co_await Shared::UntilNobodyTouches(_with.View.Stage());
    // The tab is checked after the wait, since the player may have left it meanwhile.
    // RefreshSearch draws everything anew when he returns.
    if (_with.Screen.Tab() != SocialTab::Search)
        co_return;
    RefreshSaveHistory();
    if (_searchedProfile)
        ShowFriendship();
}

// Needs a profile in _searchedProfile; both callers check that first.
void SocialSearch::ShowFriendship()
{
    const std::int64_t id = _searchedProfile->id;
    _with.View.ShowFriendship(_with.Friends.IsFriend(id), _with.Friends.IsPendingFriend(id));
}

Engine::Task<> SocialSearch::RefreshOwnCodeAsync()
{
    co_await _with.OwnCode.LoadAsync();
    // Set here too, so that the code is shown whether or not loading has raised OnDataUpdated.
    _with.View.SetInvitationCode(OwnCode());
}

std::string SocialSearch::OwnCode() const
{
    return _with.OwnCode.Data().code.value_or("");
}

void SocialSearch::Share()
{
    const std::string title = _with.Texts.GetMetaString("Social_CodeShare_Title");
    _with.ShareSheet.Share(
        {.Title = title,
         .Subject = title,
         .Text = _with.Texts.GetMetaString("Social_CodeShare_Text", {OwnCode(), _with.Settings.InviteLink})});
}

// Goes from the cheap checks to the costly ones: the input, the connection, the player's own code,
// then the server and the profile. Each failure ends the search with its own message in the view.
// The code is read once at the start, so typing during the waits doesn't change what is asked.
Engine::Task<> SocialSearch::SearchAsync()
{
    const std::string code = _with.View.SearchCode();
    if (!_with.View.checkmark->IsActiveSelf())
        co_return _with.View.ShowSearchError("SocialScreen_CheckYourCode");
    _with.View.ResetSearchResult("Search_Waiting");
    if (!co_await _with.Online.PassQuietlyAsync())
        co_return _with.View.ShowSearchError("SocialScreen_ConnectionIssue");
    if (code == OwnCode())
        co_return _with.View.ShowSearchError("SocialScreen_CheckYourCodeSelf");
    auto answer = co_await _with.Server.InviteCodeService.Translate({.code = code});
    // A code typed as "ab12" is asked as it stands, and as "AB12" only if nobody owns the first.
    // One typed in capitals is asked just once. The classic locale keeps the conversion
    // independent of the language that is set.
    const std::string capitals = boost::to_upper_copy(code, std::locale::classic());
    if (OwnerIn(answer) == 0 && !answer.IsInDoubt && capitals != code) // phones offer small letters
        answer = co_await _with.Server.InviteCodeService.Translate({.code = capitals});
    // Holds for whichever answer came last. Checked after the id, a lost connection could be
    // reported as a wrong code.
    if (answer.IsInDoubt)
        co_return _with.View.ShowSearchError("SocialScreen_ConnectionIssue");
    const std::int64_t id = OwnerIn(answer);
    if (id == 0)
        co_return _with.View.ShowSearchError("SocialScreen_CheckYourCode");
    if (id == _with.Profiles.LocalUserId()) // by a code that another device shows
        co_return _with.View.ShowSearchError("SocialScreen_CheckYourCodeSelf");
    const Shared::DeferredProfile profile = _with.Profiles.FindUserProfile(id);
    _searchedProfile = co_await profile->Result();
    if (!_searchedProfile)
        co_return _with.View.ShowSearchError("SocialScreen_CheckYourCode");
    _with.View.ToggleFound(Shared::TeamOf(_with.Profiles.PlayerUserProfile()), *_searchedProfile);
    // Who was asked before may have declined, and can be asked once more.
    _with.View.ShowFriendship(_with.Friends.IsFriend(id), false);
}

// All early returns of AskFoundAsync lead back here, so the button is enabled again in one place.
// The reference points into the button, which therefore has to outlive the waits.
Engine::Task<> SocialSearch::AddFoundAsync()
{
    bool& isInteractable = _with.View.sendRequestButton->SelfButton().IsInteractable;
    isInteractable = false; // until the server has heard of it
    co_await Attempt(AskFoundAsync());
    isInteractable = true;
}

Engine::Task<> SocialSearch::AskFoundAsync()
{
    if (!_searchedProfile)
        co_return;
    // Copied before the first wait, because a new search may replace _searchedProfile while the
    // request is under way. If 7 was asked and 9 has been found since, the request to 7 stands,
    // but the view of 9 and the input are left alone.
    const std::int64_t id = _searchedProfile->id;
    if (!co_await _with.Online.PassAsync())
        co_return;
    const FriendshipResult result = co_await _with.Friends.SendFriendRequest(id, true, "Code screen");
    if (result == FriendshipResult::NoFreeFriendSlots)
        co_return co_await _with.Views.slotsFullPopup->Show();
    // The answer to an earlier try may have got lost.
    if (result != FriendshipResult::Success && !_with.Friends.IsFriend(id))
        co_return _with.Online.SayItFailed(result);
    // The player may have found somebody else meanwhile.
    if (!_searchedProfile || _searchedProfile->id != id)
        co_return;
    ShowFriendship();
    _with.View.ClearInput();
}

// He goes at once. If he waited for the server, the others would move up under the next tap.
Engine::Task<> SocialSearch::AddFromHistoryAsync(std::int64_t userId)
{
    // The insertion fails if this player is being asked already, which makes a repeated tap
    // harmless.
    if (!_asked.insert(userId).second)
        co_return;
    RefreshSaveHistory();
    co_await Attempt(AskFromHistoryAsync(userId));
    // He must be out of _asked before the slots are drawn, or a failed request would leave him
    // hidden. After a success he is gone from the history and doesn't return.
    _asked.erase(userId);
    RefreshSaveHistory(); // if it has failed
}

Engine::Task<> SocialSearch::AskFromHistoryAsync(std::int64_t userId)
{
    if (!co_await _with.Online.PassAsync())
        co_return;
    const FriendshipResult result = co_await _with.Friends.SendFriendRequest(userId, false, "Save history");
    if (result == FriendshipResult::NoFreeFriendSlots)
        co_return co_await _with.Views.slotsFullPopup->Show();
    if (result != FriendshipResult::Success && !_with.Friends.IsFriend(userId))
        co_return _with.Online.SayItFailed(result);
    _with.History.RemoveFromPetSaves(userId);
    // Unless he asks others too, or has turned to something else meanwhile.
    if (_asked.size() == 1 && _with.View.searchButton->IsLive() && _with.View.SearchCode().empty())
        _with.Screen.ShowTab(SocialTab::Friends);
}

} // namespace Vorsk::World
