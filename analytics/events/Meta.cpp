/*
 * Reports what the player does outside the levels: each method names its arguments as fields and
 * makes one Submit call with the id of its event. Texts are optional and moved into their field; a
 * missing one is sent as null, so the number of fields does not depend on the call. Nothing is
 * checked or stored, so the order of steps in a purchase is up to the caller.
 */
#include "analytics/events/Meta.h"

#include <utility>

namespace Vorsk::Dorvik::Events
{

// newAmount comes before amount in the call and in the event. Both are integers, so a swap would
// not be noticed.
void Meta::LivesChanged(std::int64_t newAmount, std::int64_t amount, Text reason)
{
    Submit(11, {{"newAmount", newAmount}, {"amount", amount}, {"reason", std::move(reason)}});
}

// Nine integers in a row: a new part of the avatar cannot be added to this list, but needs an
// event with a new id.
void Meta::PlayerAvatar(std::int64_t headId, std::int64_t skinToneId, std::int64_t hairId,
                        std::int64_t hairColorId, std::int64_t eyeColorId, std::int64_t eyeBrowId,
                        std::int64_t accessoryId, std::int64_t facialHairId, std::int64_t facialHairColorId)
{
    Submit(22, {{"headId", headId},
                {"skinToneId", skinToneId},
                {"hairId", hairId},
                {"hairColorId", hairColorId},
                {"eyeColorId", eyeColorId},
                {"eyeBrowId", eyeBrowId},
                {"accessoryId", accessoryId},
                {"facialHairId", facialHairId},
                {"facialHairColorId", facialHairColorId}});
}

void Meta::PlayerPet(Text name, std::int64_t type, std::int64_t bodyId, std::int64_t patternId,
                     std::int64_t colorId)
{
    Submit(21, {{"name", std::move(name)},
                {"type", type},
                {"bodyId", bodyId},
                {"patternId", patternId},
                {"colorId", colorId}});
}

// localizedPrice is the one floating-point field of this class. WriteJson keeps it one: a price of
// 5 is written as 5.0. The currency travels in a field of its own, as the price is only a number.
void Meta::PurchaseCompleted(Text transactionId, std::int64_t sku, double localizedPrice, Text currency,
                             Text storeSpecificId)
{
    Submit(25, {{"transactionId", std::move(transactionId)},
                {"sku", sku},
                {"localizedPrice", localizedPrice},
                {"currency", std::move(currency)},
                {"storeSpecificId", std::move(storeSpecificId)}});
}

// A purchase sends this once for each step that the caller reports; transactionId is the field it
// shares with PurchaseCompleted.
void Meta::PurchaseFunnel(Text transactionId, std::int64_t sku, std::int64_t stepId, Text stepName)
{
    Submit(14, {{"transactionId", std::move(transactionId)},
                {"sku", sku},
                {"stepId", stepId},
                {"stepName", std::move(stepName)}});
}

// The four fields of PurchaseFunnel and a reason, under id 53, so that event 14 keeps its form.
void Meta::PurchaseFunnel2(Text transactionId, std::int64_t sku, std::int64_t stepId, Text stepName,
                           Text reason)
{
    Submit(53, {{"transactionId", std::move(transactionId)},
                {"sku", sku},
                {"stepId", stepId},
                {"stepName", std::move(stepName)},
                {"reason", std::move(reason)}});
}

// This event, SocialFriendRemoved and SocialPetGrolted have the same single field; only the ids
// 47, 45 and 46 tell them apart.
void Meta::SocialBurnlistAdd(std::int64_t targetUserId)
{
    Submit(47, {{"targetUserId", targetUserId}});
}

void Meta::SocialFriendRemoved(std::int64_t targetUserId)
{
    Submit(45, {{"targetUserId", targetUserId}});
}

// Names the user who sent the invite, while SocialInviteSent names the one who receives it. The
// field names differ accordingly and must not be made alike.
void Meta::SocialInviteAccepted(Text inviteType, std::int64_t userIdSender)
{
    Submit(44, {{"inviteType", std::move(inviteType)}, {"userIdSender", userIdSender}});
}

void Meta::SocialInviteSent(Text inviteType, std::int64_t receiverUserId, Text inviteOrigin)
{
    Submit(43, {{"inviteType", std::move(inviteType)},
                {"receiverUserId", receiverUserId},
                {"inviteOrigin", std::move(inviteOrigin)}});
}

void Meta::SocialPetGrolted(std::int64_t targetUserId)
{
    Submit(46, {{"targetUserId", targetUserId}});
}

// friendUserIds is one text, since a FieldValue cannot hold a list; the caller has to join the
// ids. The counts are sent as given and not compared with it.
void Meta::SocialStatus(std::int64_t numberOfFriends, Text friendUserIds, std::int64_t numFriendsFromInvites,
                        std::int64_t numFriendsViaCode, std::int64_t numAssignedFriends,
                        std::int64_t numOnBurnList)
{
    Submit(42, {{"numberOfFriends", numberOfFriends},
                {"friendUserIds", std::move(friendUserIds)},
                {"numFriendsFromInvites", numFriendsFromInvites},
                {"numFriendsViaCode", numFriendsViaCode},
                {"numAssignedFriends", numAssignedFriends},
                {"numOnBurnList", numOnBurnList}});
}

void Meta::UiInteraction(Text interactionName, Text interactionType)
{
    Submit(12, {{"interactionName", std::move(interactionName)},
                {"interactionType", std::move(interactionType)}});
}

} // namespace Vorsk::Dorvik::Events
