/*
 * Teaches the player two things on the friends' page: who the first friend is, and how a gift is
 * sent. Step 1 hides the first slot; step 2 reveals it, explains it and sends the player home once
 * the home tab is tapped. Both lessons lock input from start to end and lift the lock just where a
 * button has to be pressed. Panels and the things they point at hang on the dimmer while they are
 * explained, and are detached again afterwards.
 */
#include "world/social/SocialLessons.h"

#include "engine/base/WaitAtMost.h"
#include "engine/stage/Stage.h"
#include "people/IFriendManager.h"
#include "people/social/SocialContactView.h"
#include "people/social/SocialScreenView.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/screen/GlobalInputHandler.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/NavBarView.h"
#include "world/social/SocialScreenController.h"

#include <chrono>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::StateLock;

Engine::Task<bool> SocialLessons::ShowUnlockFeatureModal()
{
    if (!_with.Screen.IsOpen() || _with.Friends.Friends().empty())
        co_return false;
    // His face may come a moment later than his name on the list. Without it there is nothing to show.
    const auto hasFace = [this] { return !_with.Friends.FriendProfiles().empty(); };
    if (!co_await Engine::WaitAtMost(_with.Stage.Clock, 1s, hasFace))
        co_return false;
    // The named object keeps input enabled until the popup has been awaited. A temporary would be
    // gone before Show began.
    const auto input = _with.Input.EnableInput(StateLock::WorldEntry);
    co_await _with.Opening.Show();
    co_return true;
}

void SocialLessons::UnlockFirstFriendStep1()
{
    // The refresh comes first, because RefreshFriendSlots returns at once while a tutorial runs.
    // The slot is then hidden for RevealFirstFriend to bring in.
    _with.Screen.RefreshFriendSlots();
    _with.Screen.SetRunningTutorial(true);
    _with.Contacts.ToggleSlotAvailable(0, false);
}

Engine::Task<> SocialLessons::UnlockFirstFriendStep2()
{
    const auto lock = _with.Input.DisableInput(StateLock::Social);
    co_await _with.Screen.RevealFirstFriend();
    co_await ShowTutorial();
    // With the flag down, the refresh catches up on changes to the list held back during the
    // lesson. RevealFirstFriend has recorded the friend's level, so his slot isn't hidden again as
    // never seen.
    _with.Screen.SetRunningTutorial(false);
    _with.Screen.RefreshFriendSlots();
    co_await _with.Navigation.NavigateTo(MetaScreenId::Home);
}

Engine::Task<> SocialLessons::UnlockSocialCoin()
{
    const auto lock = _with.Input.DisableInput(StateLock::Social);
    _with.Screen.BackToSocial(); // who is new moves in, to get a gift
    co_await ShowSocialCoinTutorial();
    co_await _with.Navigation.NavigateTo(MetaScreenId::Home);
}

Engine::Task<> SocialLessons::SayAsync(Shared::TutorialPanelView& panel)
{
    _with.Dimmer.AttachAsChild(panel.Owner());
    panel.Tap->SetActive(true);
    panel.Show();
    co_await _with.Stage.Clock.DelayAsync(500ms); // a hasty tap would end it unread
    co_await _with.Touches.AwaitablePointerDown();
    _with.Dimmer.Detach(panel.Owner());
    panel.Close();
}

Engine::Task<> SocialLessons::ShowTutorial()
{
    _with.Contacts.IsExplaining = true;
    // Held across all the waits below. The slots aren't refilled meanwhile, since
    // RefreshFriendSlots does nothing during this tutorial.
    Shared::SocialScreenSlotView& first = _with.Contacts.FriendSlot(0);
    _with.Dimmer.AttachAsChild(first.Owner());
    co_await _with.Dimmer.EnableDimmer(false);
    co_await SayAsync(*_with.Contacts.tutorial1);
    first.ToggleExtraLife(true, false);
    co_await SayAsync(*_with.Contacts.tutorial3);
    first.ToggleExtraLife(false, false);

    Engine::Object& home = _with.NavBar.homeTab->Owner();
    Shared::TutorialPanelView& wayHome = *_with.Contacts.tutorial4;
    _with.Dimmer.DuplicateAttachAsChild(home);
    _with.Dimmer.AttachAsChild(wayHome.Owner());
    wayHome.Show();
    {
        // Step 2 still holds its Social lock, so input is enabled just for this one click. The
        // block ends before the panels are cleared away.
        const auto entry = _with.Input.EnableInput(StateLock::WorldEntry);
        const auto page = _with.Input.EnableInput(StateLock::Social);
        co_await Shared::AwaitClick(*_with.NavBar.homeTab->button);
    }
    _with.Dimmer.Detach(wayHome.Owner());
    wayHome.Close();
    _with.Dimmer.Detach(home);
    _with.Dimmer.Detach(first.Owner());
    // Started, not awaited: the way home begins while the dimmer is still going.
    _with.Dimmer.Start(_with.Dimmer.DisableDimmer(true));
    _with.Contacts.IsExplaining = false;
}

Engine::Task<> SocialLessons::ShowSocialCoinTutorial()
{
    _with.Contacts.IsExplaining = true;
    Engine::Object& give = _with.Contacts.giftButton->Owner();
    Shared::TutorialPanelView& panel = *_with.Contacts.tutorialBooster1;
    _with.Dimmer.DuplicateAttachAsChild(give);
    co_await _with.Dimmer.EnableDimmer(false);
    _with.Dimmer.AttachAsChild(panel.Owner());
    panel.Show();
    Engine::Object& arrow = *_with.Contacts.giftButtonArrow;
    _with.Dimmer.AttachAsChild(arrow);
    arrow.SetActive(true);
    const auto entry = _with.Input.EnableInput(StateLock::WorldEntry);
    const auto page = _with.Input.EnableInput(StateLock::Social);
    co_await Shared::AwaitClick(*_with.Contacts.giftButton);
    _with.Dimmer.Detach(give);
    _with.Dimmer.Detach(panel.Owner());
    panel.Close();
    _with.Dimmer.Detach(arrow);
    arrow.SetActive(false);
    co_await _with.Dimmer.DisableDimmer(true);
    _with.Contacts.IsExplaining = false;
    // The way home in UnlockSocialCoin has to wait until the gift is sent or given up. Input stays
    // enabled here, as the player still has a friend to choose.
    while (_with.Contacts.Mode == Shared::SocialContactViewMode::SendGift)
        co_await _with.Stage.Clock.NextFrame();
}

} // namespace Vorsk::World
