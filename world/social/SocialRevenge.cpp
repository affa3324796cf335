/*
 * Fills the revenge tab with two lists, the targets the player has chosen and the players who
 * caught his pet, and moves somebody from the second to the first. Showing the tab draws what is
 * known at once and draws again when missing profiles have come. RefreshRevengeTargets does all
 * the drawing; its flag tells whether entries slide or just appear. The World lock, held while an
 * entry flies, keeps refreshes caused by profile updates from disturbing it.
 */
#include "world/social/SocialRevenge.h"

#include "engine/stage/Stage.h"
#include "events/PetWhereabouts.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserInteractionHistoryManager.h"
#include "people/UserProfileExtensions.h"
#include "people/social/SocialContactView.h"
#include "ui/screen/UIUtils.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/cards/SocialProfileController.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/WorldUIController.h"
#include "world/social/SocialScreenController.h"

#include <algorithm>
#include <chrono>
#include <iterator>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::SocialSlotWithButtonView;
using Shared::StateLock;
using Shared::Online::PetType;
using Shared::Online::UserProfile;

namespace
{

constexpr float slideFrom = 300;

} // namespace

void SocialRevenge::Start()
{
    _connections.push_back(_with.Screen.OnTabShown.Connect(
        [this](SocialTab tab)
        {
            // Leaving the tab, or showing it again, ends a search still under way, so an old one
            // can't cause a late refresh.
            _showing.End();
            if (tab == SocialTab::Revenge)
                _showing.Start(ShowAllAsync());
        }));
    _connections.push_back(
        _with.Profiles.OnUserProfileUpdated.Connect([this](const UserProfile&) { FollowProfiles(); }));
    _connections.push_back(_with.Cards.OnNewRevengeTarget.Connect([this] { OnNewRevengeTarget(); }));
    _connections.push_back(_with.Contacts.OnRevengeHistoryClicked.Connect(
        [this](int index, const UserProfile& player) { _tasks.Start(AddAsync(index, player)); }));
}

// Who isn't at hand follows as soon as the server has told who he is.
Engine::Task<> SocialRevenge::ShowAllAsync()
{
    std::vector<std::int64_t> players = _with.History.Players().PlayerPetCatchers;
    std::ranges::copy(_with.SaveLure.CollectedPets().RevengeTargets, std::back_inserter(players));
    // One search covers both lists. If it is done already, the refresh below has shown everybody
    // and no second one is needed.
    auto search = _with.Profiles.FindUserProfiles(std::move(players));
    RefreshRevengeTargets(false);
    if (search.IsDone())
        co_return;
    co_await std::move(search);
    FollowProfiles();
}

void SocialRevenge::FollowProfiles()
{
    // Each update starts the wait afresh, so a burst of profiles ends in one refresh. It has a
    // scope of its own because ShowAllAsync calls this from within _showing.
    _following.End();
    _following.Start(FollowProfilesAsync());
}

Engine::Task<> SocialRevenge::FollowProfilesAsync()
{
    // Rows must not change under a finger. While AddAsync holds the World lock this refresh is
    // dropped, as AddAsync draws the lists itself.
    co_await Shared::UntilNobodyTouches(_with.Stage);
    if (_with.Screen.IsOpen() && !_with.Input.IsLocked(StateLock::World)) // nothing flies
        RefreshRevengeTargets(false);
}

void SocialRevenge::RefreshRevengeTargets(bool revengeTargetAdded)
{
    Shared::SocialContactView& view = _with.Contacts;
    const UserProfile& player = _with.Profiles.PlayerUserProfile();
    const PetType team = Shared::TeamOf(player);
    const std::vector<UserProfile> targets = _with.SaveLure.GetRevengeTargets();
    // Targets fill the places from the left, which AddAsync relies on when it picks the place to
    // fly to.
    for (int place = 0; place < std::ssize(view.burnContactByIndex); ++place)
        if (place < std::ssize(targets))
            view.SetRevengeTarget(place, team, targets[std::size_t(place)], false);
        else
            view.SetEmptyRevengeTarget(place);

    const std::vector<UserProfile> catchers = _with.History.GetPlayerPetCatchers();
    view.lastCatchers->SetActive(!catchers.empty());
    view.noCatchers->SetActive(catchers.empty());
    // Made-up players aren't listed, but they lure pets too.
    view.noCatchersText->String = {.Key = _with.Whereabouts.IsAway() ? "Revenge_Away" : "Revenge_Empty",
                                   .Arguments = {Shared::PetNameOf(player)}};
    // The emptied entry is moved to the end and those behind it move up. From A, empty, C, D comes
    // A, C, D, empty: C and D keep their views and can slide from where they stand.
    auto& entries = view.revengeHistoryContactByIndex;
    if (revengeTargetAdded)
        if (const auto left =
                std::ranges::find_if(entries, [](const auto& entry) { return entry->IsEmpty(); });
            left != entries.end())
            std::rotate(left, left + 1, entries.end());
    for (int place = 0; place < std::ssize(entries); ++place)
    {
        if (place >= std::ssize(catchers))
        {
            view.SetEmptyRevengeHistory(place);
            continue;
        }
        const SocialSlotWithButtonView& entry = *entries[std::size_t(place)];
        // An empty entry about to get a catcher has no old place to slide from. It starts
        // slideFrom beyond its slot, so a slot at x 900 lets it come in from 1200.
        if (revengeTargetAdded && entry.IsEmpty())
        {
            Engine::Vec3f start =
                view.revengeHistoryContactLayoutRects[std::size_t(place)]->Owner().WorldPosition();
            start.x += slideFrom;
            entry.rect->Owner().SetWorldPosition(start);
        }
        const UserProfile& catcher = catchers[std::size_t(place)];
        view.SetRevengeHistory(place, team, catcher, revengeTargetAdded);
        // Who is on the list may have lured it again.
        entry.button->Owner().SetActive(!_with.SaveLure.IsRevengeTarget(catcher.id));
    }
}

// The profile is taken by value, since the click's reference may not last through the waits.
Engine::Task<> SocialRevenge::AddAsync(int index, UserProfile player)
{
    const auto lock = _with.Input.DisableInput(StateLock::World);
    // Counted before the target is added: with two targets at 0 and 1, the new one flies to 2.
    const auto free = int(_with.SaveLure.GetRevengeTargets().size());
    if (!_with.SaveLure.AddRevengeTarget(player.id))
    {
        // Started apart, so that the lock is released now and not when the popup closes.
        _tasks.Start(_with.Views.slotsFullPopup->Show(
            Engine::LocalizedString{.Table = "Meta", .Key = "RevengeSlotsFullDescription"}));
        co_return;
    }
    co_await _with.Contacts.AnimateToRevengeTarget(index, free);
    // The refresh finds the gap by looking for an empty entry, so this has to come before it. The
    // lock is then kept for another half second while the entries slide.
    _with.Contacts.SetEmptyRevengeHistory(index);
    RefreshRevengeTargets(true);
    co_await _with.Stage.Clock.DelayAsync(500ms);
}

void SocialRevenge::OnNewRevengeTarget()
{
    if (_with.Screen.IsOpen())
        _tasks.Start(ShowNewTargetAsync());
}

Engine::Task<> SocialRevenge::ShowNewTargetAsync()
{
    const auto lock = _with.Input.DisableInput(StateLock::Social);
    // Showing the tab starts a full refresh that draws the new target too. His place is emptied
    // after that, so that he can appear in it once the player has arrived.
    _with.Screen.ShowTab(SocialTab::Revenge);
    const std::vector<UserProfile> targets = _with.SaveLure.GetRevengeTargets();
    // The newest target is the last: of three, number 2. With none it is -1, and nothing is
    // emptied or filled.
    const int newest = int(targets.size()) - 1;
    if (newest >= 0)
        _with.Contacts.SetEmptyRevengeTarget(newest);
    co_await _with.Navigation.NavigateTo(MetaScreenId::Social);
    if (newest >= 0)
        _with.Contacts.SetRevengeTarget(newest, Shared::TeamOf(_with.Profiles.PlayerUserProfile()),
                                        targets.back(), true);
}

} // namespace Vorsk::World
