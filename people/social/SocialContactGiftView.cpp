/*
 * Keeps a growing pool of friend windows in the gift list and reports which friend is touched.
 * Arrange has to come first: it adds windows until there are enough and hands them to
 * Shared::Arrange with the friends. SetFriend then fills one window by its place, and throws for a
 * place beyond the pool, while ClearFriends empties the rest. A window that isn't needed is
 * switched off and kept for later, and its missing profile is what tells Find and the click
 * handler that nobody is there.
 */
#include "people/social/SocialContactGiftView.h"

#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"

#include <algorithm>

namespace Vorsk::Shared
{

void SocialContactGiftView::AddSlot()
{
    auto& added = Stage().Instantiate(friendSlot, *friendListContainer).Get<SocialScreenSlotView>();
    _slots.emplace_back(added);
    _clicks.push_back(added.contactButton->AddListener(
        [this, &added]
        {
            // Read at the touch and not when the listener is added, since one window shows
            // different friends in turn.
            if (const auto player = added.Profile)
                OnFriendClicked.Raise(*player);
        }));
}

// With a window to spare, so that who arrives doesn't get that of who has just left.
void SocialContactGiftView::Arrange(const std::vector<Online::UserProfile>& friends)
{
    hint->String.Key = friends.empty() ? "Gift_NoFriends" : "Gift_TapFriend";
    // With <= the pool ends up one larger than the list: three friends make four windows, none
    // make one.
    while (_slots.size() <= friends.size())
        AddSlot();
    Shared::Arrange(_slots, friends);
}

SocialScreenSlotView& SocialContactGiftView::SetFriend(int place, const Engine::Rect& window,
                                                       Online::PetType playerTeam,
                                                       const Online::UserProfile& profile)
{
    constexpr float roomBelow = 760; // the last row must come up from behind the gift
    SocialScreenSlotView& slot = *_slots.at(std::size_t(place));
    slot.Rect().AnchorMin = window.AnchorMin;
    slot.Rect().AnchorMax = window.AnchorMax;
    slot.Owner().LocalPosition = window.Owner().LocalPosition;
    // The window set last decides the height, so the lowest row has to come last. At y = -396 the
    // list becomes 760 + 396 = 1156 high.
    friendList->SizeDelta.y = roomBelow - slot.Owner().LocalPosition.y;
    slot.Owner().SetActive(true);
    slot.SetContact(playerTeam, profile, profile.level);
    slot.ToggleUnlocked();
    slot.HideAllGiftStates();
    return slot;
}

void SocialContactGiftView::ClearFriends(int place)
{
    for (; place < std::ssize(_slots); ++place)
    {
        // Without this, Find would still return a hidden window for a friend who has gone.
        _slots[std::size_t(place)]->Profile.reset();
        _slots[std::size_t(place)]->Owner().SetActive(false);
    }
}

SocialScreenSlotView* SocialContactGiftView::Find(std::int64_t userId) const
{
    // The profile is tested before its id is read, because spare windows have none.
    const auto found = std::ranges::find_if(_slots, [userId](const auto& slot)
                                            { return slot->Profile && slot->Profile->id == userId; });
    return found == _slots.end() ? nullptr : found->Get();
}

void SocialContactGiftView::ToggleOffer(bool isShown)
{
    constexpr float offerHeight = 500;
    ovrinProductView->Owner().SetActive(isShown);
    productDarken->SetActive(isShown);
    // Lifts the lower edge of the viewport by the height of the offer, so that the last friends
    // can still be scrolled into sight. The left edge keeps its value.
    scrollViewport->SetOffsetMin({scrollViewport->OffsetMin().x, isShown ? offerHeight : 0});
}

void SocialContactGiftView::BounceSocialCoinLabel()
{
    // A bounce still under way is brought to its end first, so that the next one starts from the
    // resting size.
    Engine::FinishTweens(socialCoinContainer->Owner());
    Engine::PunchScale(socialCoinContainer->Owner(), {0.4f, 0.4f, 0.4f}, 0.3f, 2);
}

} // namespace Vorsk::Shared
