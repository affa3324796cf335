/*
 * Keeps a row for each friend request, in the order of creation, and finds it again by its message
 * id. CreateRequestItem adds the row hidden, UpdateItemData fills and shows it once the profile is
 * there, and OnUpdate keeps its age current. A call for a row that has been removed meanwhile does
 * nothing, so answers and late data may come in either order.
 */
#include "people/social/SocialContactRequestView.h"

#include "core/DateTimeProvider.h"
#include "engine/stage/Stage.h"
#include "people/UserProfileExtensions.h"
#include "ui/screen/ExtensionMethods.h"

#include <algorithm>

namespace Vorsk::Shared
{

using Online::MessageId;

FriendRequestItemView* SocialContactRequestView::Find(MessageId messageId) const
{
    const auto row = std::ranges::find(_requestItems, messageId, &Row::Message);
    return row == _requestItems.end() ? nullptr : row->View.Get();
}

void SocialContactRequestView::CreateRequestItem(MessageId messageId)
{
    auto& item =
        Stage().Instantiate(requestItemPrefab, requestListContainer->Owner()).Get<FriendRequestItemView>();
    item.Owner().SetActive(false);
    // The handlers hold the message id and not a position, which would shift as other rows are
    // erased. This fills the first two connections; the third waits for the profile.
    item.Clicks = {item.acceptButton->AddListener([this, messageId] { OnAcceptClicked.Raise(messageId); }),
                   item.declineButton->AddListener([this, messageId] { OnDeclineClicked.Raise(messageId); })};
    _requestItems.push_back({messageId, item});
}

// The player may have answered meanwhile.
void SocialContactRequestView::UpdateItemData(MessageId messageId, const Online::UserProfile& profile,
                                              Engine::DateTime timestamp)
{
    FriendRequestItemView* item = Find(messageId);
    if (!item)
        return;
    item->Owner().SetActive(true);
    item->avatarView->SetUserProfile(profile);
    // Has a fixed place in the array, so that a second update replaces the connection instead of
    // adding one. The handler owns a copy of the profile, as the reference ends with this call.
    item->Clicks[2] =
        item->avatarView->GetButtonView().AddListener([this, profile] { OnRequestClicked.Raise(profile); });
    item->nameText->Content = NameOf(profile);
    item->AskedAt = timestamp;
}

// Some wait for days, and the player looks in more than once.
void SocialContactRequestView::OnUpdate()
{
    for (const Row& row : _requestItems)
        row.View->timestampText->Content = ToAgoString(_dates->UtcNow() - row.View->AskedAt);
}

void SocialContactRequestView::ToggleItem(MessageId messageId, bool isShown)
{
    if (FriendRequestItemView* item = Find(messageId))
        item->Owner().SetActive(isShown);
}

void SocialContactRequestView::RemoveItem(MessageId messageId)
{
    // The object goes before the row, since the row holds the reference through which it is found.
    if (FriendRequestItemView* item = Find(messageId))
        item->Owner().Destroy();
    std::erase_if(_requestItems, [&](const Row& row) { return row.Message == messageId; });
}

std::vector<MessageId> SocialContactRequestView::Messages() const
{
    // Sized beforehand, because transform writes over existing elements and doesn't append.
    std::vector<MessageId> messages(_requestItems.size());
    std::ranges::transform(_requestItems, messages.begin(), &Row::Message);
    return messages;
}

void SocialContactRequestView::Clear()
{
    // Taken from the back, so that no other row has to move. The id is passed by value and so
    // outlives the row it came from.
    while (!_requestItems.empty())
        RemoveItem(_requestItems.back().Message);
}

} // namespace Vorsk::Shared
