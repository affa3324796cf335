#pragma once

#include "online/IInboxManager.h"
#include "people/AlertManager.h"
#include "people/IUserProfileManager.h"

namespace Vorsk::Shared
{

// Notes who means to prank the player.
class RevengeNews
{
public:
    RevengeNews(Online::IInboxManager& inbox, AlertManager& alerts, const IUserProfileManager& profiles)
        : _inbox(inbox)
    {
        _inbox.RegisterHandler<Online::AddedToRevengeListMessage>(
            [&](const Online::MessageId& id, const Online::AddedToRevengeListMessage& message)
            {
                if (_inbox.HasSeenMessage(id))
                    return true;
                _inbox.MarkMessageAsSeen(id); // the server may not hear that it is to be deleted
                alerts.AddAlert(AlertType::AddedToBurnList, message.fromUserId, profiles.LocalUserId());
                return true;
            });
    }
    ~RevengeNews() { _inbox.UnregisterHandler<Online::AddedToRevengeListMessage>(); }

private:
    Online::IInboxManager& _inbox;
};

} // namespace Vorsk::Shared
