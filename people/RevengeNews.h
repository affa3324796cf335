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
            [&](const Online::MessageId&, const Online::AddedToRevengeListMessage& message)
            {
                alerts.AddAlert(AlertType::AddedToBurnList, message.fromUserId, profiles.LocalUserId());
                return true;
            });
    }
    ~RevengeNews() { _inbox.UnregisterHandler<Online::AddedToRevengeListMessage>(); }

private:
    Online::IInboxManager& _inbox;
};

} // namespace Vorsk::Shared
