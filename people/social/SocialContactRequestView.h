/*
 * Declares the row for one friend request and the list that holds such rows. The list passes
 * touches on as events and doesn't act on them: whoever listens decides when to call RemoveItem.
 * The empty notice and the number in the bubble aren't refreshed by adding or removing rows
 * either, so MaybeToggleNoRequests and UpdateNotificationCount have to be called after a change.
 * Construct must come before the first update that finds a row.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "online/IInboxManager.h"
#include "online/PlayerRecords.h"
#include "people/cards/AvatarContainerView.h"
#include "ui/controls/ButtonView.h"
#include "ui/controls/NotificationBubbleView.h"

#include <boost/describe/class.hpp>

#include <array>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{

// Somebody at the door: friends/Request.
class FriendRequestItemView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> timestampText;
    Engine::Ref<AvatarContainerView> avatarView;
    Engine::Ref<Engine::Text> nameText;
    Engine::Ref<ButtonView> declineButton;
    Engine::Ref<ButtonView> acceptButton;

    // Kept as a time and not as text, because the age shown is worked out anew at each update.
    Engine::DateTime AskedAt;
    // In the order accept, decline, avatar. The last stays empty until the row has its data.
    std::array<Engine::Connection, 3> Clicks;
};
BOOST_DESCRIBE_STRUCT(FriendRequestItemView, (),
                      (timestampText, avatarView, nameText, declineButton, acceptButton))

// Who wants to be the player's friend, one row for each message.
class SocialContactRequestView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> requestListContainer;
    Engine::Asset<Engine::Template> requestItemPrefab;
    Engine::Ref<Engine::Object> noRequestsDisplay;
    Engine::Ref<NotificationBubbleView> notificationBubble;

    Engine::Event<Online::MessageId> OnAcceptClicked;
    Engine::Event<Online::MessageId> OnDeclineClicked;
    Engine::Event<const Online::UserProfile&> OnRequestClicked;

    // Nobody sees it before it has its data.
    void CreateRequestItem(Online::MessageId messageId);
    // Also shows a row again that ToggleItem has hidden.
    void UpdateItemData(Online::MessageId messageId, const Online::UserProfile& profile,
                        Engine::DateTime timestamp);
    // A hidden row remains in the list: Messages still returns it, and it still counts as a
    // request for MaybeToggleNoRequests.
    void ToggleItem(Online::MessageId messageId, bool isShown);
    void RemoveItem(Online::MessageId messageId);
    // A copy, so rows may be removed while going through it.
    std::vector<Online::MessageId> Messages() const;
    void Clear();
    void MaybeToggleNoRequests() { noRequestsDisplay->SetActive(_requestItems.empty()); }
    void UpdateNotificationCount(int amount) { notificationBubble->SetAmount(amount); }

    // Keeps a pointer, so the provider has to outlive this view.
    void Construct(const Core::IDateTimeProvider& dates) { _dates = &dates; }
    void OnUpdate() override;

private:
    // Ties a view to its message, as the view itself doesn't know which one it shows.
    struct Row
    {
        Online::MessageId Message;
        Engine::Ref<FriendRequestItemView> View;
    };

    FriendRequestItemView* Find(Online::MessageId messageId) const;

    const Core::IDateTimeProvider* _dates = nullptr;
    std::vector<Row> _requestItems;
};
BOOST_DESCRIBE_STRUCT(SocialContactRequestView, (),
                      (requestListContainer, requestItemPrefab, noRequestsDisplay, notificationBubble))

} // namespace Vorsk::Shared
