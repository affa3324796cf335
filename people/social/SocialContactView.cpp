/*
 * Fills the slots of the friends' page and turns touches on them into events. OnCreate connects
 * the slots laid out with the page and EnsureCapacity those added later, both through Listen. A
 * handler looks up the slot's Profile at the moment of the touch, so the setters decide whom an
 * event names, and a slot whose profile was reset reports nobody. Construct has to come before the
 * animations that draw random numbers or spawn effects.
 */
#include "people/social/SocialContactView.h"

#include "economy/Consumables.h"
#include "engine/base/Record.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "ui/effects/CanvasEffectPlayer.h"

#include <algorithm>
#include <chrono>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;
using Online::PetType;

namespace
{

constexpr int slotsInRow = 3;
// From one slot to the next, across and down.
constexpr Engine::Vec2f slotDistance{336, 396};

// Rounds up, so that a row begun counts as a whole one: six slots give 8 / 3 = 2 rows, seven give
// 9 / 3 = 3.
int RowsOf(int slots)
{
    return (slots + slotsInRow - 1) / slotsInRow;
}

} // namespace

// Has to run once: a second run would connect the same buttons again and raise their events twice.
void SocialContactView::OnCreate()
{
    for (const auto& slots : {friendSlotByIndex, burnContactByIndex})
        for (const auto& slot : slots)
            Listen(*slot);
    for (const auto& entry : revengeHistoryContactByIndex)
    {
        Listen(*entry->slotView);
        _clicks.push_back(entry->button->AddListener(
            [this, entry]
            {
                // Looked up at the touch, so that the place reported is the one the entry has now,
                // not the one it had when it was connected.
                const auto place = std::ranges::find(revengeHistoryContactByIndex, entry);
                if (const auto player = entry->slotView->Profile)
                    OnRevengeHistoryClicked.Raise(int(place - revengeHistoryContactByIndex.begin()), *player);
            }));
    }
    for (const auto& entry : saveHistoryContactByIndex)
    {
        Listen(*entry->slotView);
        _clicks.push_back(entry->button->AddListener(
            [this, entry]
            {
                if (const auto player = entry->slotView->Profile)
                    OnSaveHistoryClicked.Raise(*player);
            }));
    }
    _clicks.push_back(giftButton->AddListener([this] { OnSendGiftClicked.Raise(); }));
}

// Several buttons lead to one event: the contact and the pending avatar both open the player, and
// both extra life icons ask for a life. The button of a free slot has no player to report, so it
// bypasses ListenTo and with it the check of IsExplaining.
void SocialContactView::Listen(SocialScreenSlotView& slot)
{
    ListenTo(*slot.contactButton, slot, OnContactClicked);
    ListenTo(slot.pendingAvatarContainer->GetButtonView(), slot, OnContactClicked);
    ListenTo(*slot.pendingRemoveButton, slot, OnRemovePendingClicked);
    ListenTo(*slot.extraLifeIcon, slot, OnExtraLifeClicked);
    ListenTo(*slot.extraLifeIconDisabled, slot, OnExtraLifeClicked);
    ListenTo(*slot.giftButton, slot, OnGiftClicked);
    _clicks.push_back(slot.availableButton->AddListener([this] { OnAvailableSlotClicked.Raise(); }));
}

// What is shown while the touch is answered may change, the touched player doesn't.
void SocialContactView::ListenTo(ButtonView& button, SocialScreenSlotView& slot, Engine::Event<Player>& event)
{
    // The slot and the event are captured by reference, so both have to live as long as the
    // connection.
    _clicks.push_back(button.AddListener(
        [this, &slot, &event]
        {
            if (const auto player = slot.Profile; player && !IsExplaining)
                event.Raise(*player);
        }));
}

// Takes the first slot as the pattern for the others, so at least one must exist; FriendSlot
// throws otherwise. With enough slots already there, the loop is skipped and the heights grow by
// nothing.
void SocialContactView::EnsureCapacity(int wantedCapacity)
{
    const Engine::Vec3f first = FriendSlot(0).Owner().LocalPosition;
    // Counted before slots are added, since the growth below is the difference.
    const int rows = RowsOf(FriendSlotCount());
    while (FriendSlotCount() < wantedCapacity)
    {
        const int place = FriendSlotCount();
        Engine::Object& slot = Stage().Instantiate(friendSlot, *friendListContainer);
        const auto& pattern = FriendSlot(0).Rect();
        slot.Get<Engine::Rect>().AnchorMin = pattern.AnchorMin;
        slot.Get<Engine::Rect>().AnchorMax = pattern.AnchorMax;
        // Fills row by row, with y falling downwards. Place 7 is column 7 % 3 = 1 in row 7 / 3 =
        // 2, so it lies 336 to the right of the first slot and 792 below it.
        slot.LocalPosition = {first.x + float(place % slotsInRow) * slotDistance.x,
                              first.y - float(place / slotsInRow) * slotDistance.y, first.z};
        friendSlotByIndex.emplace_back(slot.Get<SocialScreenSlotView>());
        // Comes after the slot has joined the list, where FriendSlot looks it up.
        Listen(FriendSlot(place));
    }
    // Goes by rows and not by slots: from six to seven slots the list grows by 396, from seven to
    // nine not at all.
    const float growth = float(RowsOf(FriendSlotCount()) - rows) * slotDistance.y;
    friendList->SizeDelta.y += growth;
    friendListContainer->Get<Engine::Rect>().SizeDelta.y += growth;
}

void SocialContactView::SetSlotData(int index, PetType playerTeam, Player profile, std::int64_t lastSeenLevel)
{
    SocialScreenSlotView& slot = FriendSlot(index);
    // A negative level stands for none seen yet, and the present one takes its place. Zero counts
    // as seen.
    slot.SetContact(playerTeam, profile, lastSeenLevel < 0 ? profile.level : lastSeenLevel);
    slot.ToggleUnlocked();
}

void SocialContactView::ToggleSlotAvailable(int index, bool invites)
{
    FriendSlot(index).ToggleEmptySlot();
    FriendSlot(index).invitation->SetActive(invites);
}

void SocialContactView::SetSocialCoins(std::int32_t amount)
{
    // One text for both places, so that the button and the overlay can't show different amounts.
    const std::string coins =
        std::to_string(amount) + "/" + std::to_string(MaxAmount(Consumable::SocialCoin));
    giftButton->SetButtonLabel(coins);
    sendGiftOverlay->socialCoinLabel->Content = coins;
}

Engine::Task<> SocialContactView::MoveInAsync(SocialScreenSlotView& slot)
{
    co_await slot.UnlockAnimated();
    if (!slot.HasActiveFriend())
        co_return; // he has left again
    slot.Express(AvatarViewAnimation::Waving, false);
    Burst(slot.Owner());
}

void SocialContactView::TriggerSocialShowAnimation(int index)
{
    // With draws spread evenly from 0 to 1, about one call in ten moves the friend: 0.1 * 0.5 = 5
    // % wave and 5 % make the peace sign.
    if (_random->Sample() < 0.1)
        FriendSlot(index).Express(
            _random->Sample() < 0.5 ? AvatarViewAnimation::Waving : AvatarViewAnimation::Peace, false);
}

Engine::Task<> SocialContactView::AnimateBackToSocialProgress(int index, std::int64_t level)
{
    SocialScreenSlotView& slot = FriendSlot(index);
    // The label is set whoever is in the slot; what depends on the friend is the burst.
    slot.SetLevelLabel(level);
    if (slot.HasActiveFriend()) // who is still moving in has a burst of his own
        Burst(slot.levelLabelRect->Owner());
    // Holds the caller back for a moment, so that slots awaited one after another change in turn.
    co_await Clock().DelayAsync(300ms);
}

// Only where the player sees it: he may give a gift meanwhile, read another tab or have scrolled on.
void SocialContactView::Burst(const Engine::Object& place)
{
    const Engine::Vec3f middle = place.WorldPosition();
    // The parent of the scrolling list is the part of the page that is in sight. A slot cut off at
    // its edge still counts while its middle is inside.
    const auto& list = friendList->Owner().Parent()->Get<Engine::Rect>();
    if (Mode != SocialContactViewMode::Normal || !place.IsActive() || !list.Contains({middle.x, middle.y}))
        return;
    _effects->SpawnAndForget(CanvasParticleType::MetaBarFillComplete, middle,
                             CanvasParticleRenderOrder::Front, CanvasParticleRenderOrder::Back);
}

void SocialContactView::TriggerLivesFullAnimation(int index)
{
    Start(ShowFullLivesAsync(*FriendSlot(index).fullLivesAnimation));
}

Engine::Task<> SocialContactView::ShowFullLivesAsync(Engine::ClipPlayer& animation)
{
    animation.Owner().SetActive(true);
    // Stopping first takes a clip that is under way back to its start. A second call meanwhile
    // thus restarts it, and both calls wait for the same clip to end.
    animation.Stop();
    animation.Play();
    // Whatever refreshes its window only lets it begin anew.
    co_await Clock().WaitUntilAsync([&animation] { return !animation.IsPlaying(); });
    animation.Owner().SetActive(false);
}

void SocialContactView::SetRevengeTarget(int index, PetType playerTeam, Player target, bool animate)
{
    SocialScreenSlotView& slot = *burnContactByIndex.at(std::size_t(index));
    // Taken over before comparing, so that a new time of last being seen doesn't by itself make
    // the target look changed and play the animation again.
    if (slot.Profile)
        slot.Profile->lastSeen = target.lastSeen;
    if (slot.Profile && Engine::RecordsEqual(*slot.Profile, target))
        return;
    slot.SetContact(playerTeam, target, target.level);
    if (animate)
        slot.Start(slot.UnlockAnimated());
    else
        slot.ToggleUnlocked();
    // Follows at once in both cases, as the animated unlocking is started without being waited
    // for.
    slot.ToggleBurn();
}

void SocialContactView::SetEmptyRevengeTarget(int index)
{
    SocialScreenSlotView& slot = *burnContactByIndex.at(std::size_t(index));
    // Lets the next SetRevengeTarget fill the slot afresh, even with the same player.
    slot.Profile.reset();
    slot.ToggleEmptySlot();
}

void SocialContactView::SetRevengeHistory(int index, PetType playerTeam, Player target, bool animateMove)
{
    // Players beyond the last entry are left out, so the caller may pass more than the page has
    // room for.
    if (index >= std::ssize(revengeHistoryContactByIndex))
        return;
    SocialSlotWithButtonView& entry = *revengeHistoryContactByIndex[std::size_t(index)];
    entry.Owner().SetActive(true);
    entry.slotView->SetContact(playerTeam, target, target.level);
    entry.slotView->ToggleUnlocked();
    const Engine::Rect& place = *revengeHistoryContactLayoutRects.at(std::size_t(index));
    if (animateMove)
        entry.MoveToRect(place);
    else
    {
        // A move still running would carry the entry away from the place set next.
        Engine::KillTweens(entry.rect->Owner());
        entry.rect->Owner().SetWorldPosition(place.Owner().WorldPosition());
    }
}

void SocialContactView::SetEmptyRevengeHistory(int index)
{
    SocialSlotWithButtonView& entry = *revengeHistoryContactByIndex.at(std::size_t(index));
    entry.slotView->Profile.reset();
    // Undoes what AnimateToRevengeTarget leaves behind, the contact flown away and the button
    // shrunk to nothing. Without it the next player in this entry would appear in the wrong place
    // and without a button.
    entry.slotView->contactItemRect->Owner().LocalPosition = {};
    entry.button->Owner().LocalScale = {1, 1, 1};
    entry.Owner().SetActive(false);
}

Engine::Task<> SocialContactView::AnimateToRevengeTarget(int index, int emptyIndex)
{
    SocialSlotWithButtonView& entry = *revengeHistoryContactByIndex.at(std::size_t(index));
    Engine::Object& flying = entry.slotView->contactItemRect->Owner();
    const Engine::Vec3f target =
        burnContactByIndex.at(std::size_t(emptyIndex))->contactItemRect->Owner().WorldPosition();
    // The axes move separately, so that x can have an ease of its own.
    Engine::MoveWorldXTo(flying, target.x, 0.3f).Ease(Engine::Ease::InQuad);
    Engine::MoveWorldYTo(flying, target.y, 0.3f);
    Engine::ScaleTo(entry.button->Owner(), 0, 0.2f);
    // As long as the flight of 0.3 seconds; the two have to change together. The entry stays
    // displaced until SetEmptyRevengeHistory puts it back.
    co_await Clock().DelayAsync(300ms);
}

void SocialContactView::SetSaveHistory(int index, PetType playerTeam, Player target)
{
    if (index >= std::ssize(saveHistoryContactByIndex))
        return;
    SocialSlotWithButtonView& entry = *saveHistoryContactByIndex[std::size_t(index)];
    entry.Owner().SetActive(true);
    entry.slotView->SetContact(playerTeam, target, target.level);
    entry.slotView->ToggleUnlocked();
}

void SocialContactView::SetEmptySaveHistory(int index)
{
    // Unlike the setter, which ignores a place beyond the list, this throws.
    SocialSlotWithButtonView& entry = *saveHistoryContactByIndex.at(std::size_t(index));
    entry.slotView->Profile.reset();
    entry.Owner().SetActive(false);
}

} // namespace Vorsk::Shared
