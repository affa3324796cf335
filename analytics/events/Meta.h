/*
 * Lets the game report on lives, looks, purchases, friends and buttons through one method for each
 * event. An object holds only the producer and the group name, so the calls do not depend on each
 * other. The private base keeps Submit, and with it the choice of ids, out of the callers' reach.
 */
#pragma once

#include "analytics/events/EventGroup.h"

namespace Vorsk::Dorvik::Events
{

// What the player does around the levels: buttons, lives, purchases, friends.
class Meta final : EventGroup
{
public:
    // The producer is kept by reference and must outlive this object.
    explicit Meta(Client::IEventProducer& eventProducer)
        : EventGroup(eventProducer, "Meta")
    {
    }

    void LivesChanged(std::int64_t newAmount, std::int64_t amount, Text reason);
    // The arguments have the same type and are told apart by their order alone.
    void PlayerAvatar(std::int64_t headId, std::int64_t skinToneId, std::int64_t hairId,
                      std::int64_t hairColorId, std::int64_t eyeColorId, std::int64_t eyeBrowId,
                      std::int64_t accessoryId, std::int64_t facialHairId, std::int64_t facialHairColorId);
    void PlayerPet(Text name, std::int64_t type, std::int64_t bodyId, std::int64_t patternId,
                   std::int64_t colorId);
    void PurchaseCompleted(Text transactionId, std::int64_t sku, double localizedPrice, Text currency,
                           Text storeSpecificId);
    // Stays beside PurchaseFunnel2 with an id of its own; neither calls the other.
    void PurchaseFunnel(Text transactionId, std::int64_t sku, std::int64_t stepId, Text stepName);
    void PurchaseFunnel2(Text transactionId, std::int64_t sku, std::int64_t stepId, Text stepName,
                         Text reason);
    // The target is passed as a user id, here and in the two other events that take only a
    // targetUserId.
    void SocialBurnlistAdd(std::int64_t targetUserId);
    void SocialFriendRemoved(std::int64_t targetUserId);
    void SocialInviteAccepted(Text inviteType, std::int64_t userIdSender);
    void SocialInviteSent(Text inviteType, std::int64_t receiverUserId, Text inviteOrigin);
    void SocialPetGrolted(std::int64_t targetUserId);
    // Tells the state at the time of the call, not a change, so the caller has to supply all six
    // values each time.
    void SocialStatus(std::int64_t numberOfFriends, Text friendUserIds, std::int64_t numFriendsFromInvites,
                      std::int64_t numFriendsViaCode, std::int64_t numAssignedFriends,
                      std::int64_t numOnBurnList);
    void UiInteraction(Text interactionName, Text interactionType);
};

} // namespace Vorsk::Dorvik::Events
