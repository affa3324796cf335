/*
 * Turns an alert and the profiles of its sender, its receiver and the player into what a row
 * shows: icon, look, and a text key with the names to fill it. NewsOf chooses by type, and the
 * end-of-content types share the helpers of the plain ones with another look. About in the result
 * refers to one of the passed profiles, so these must outlive it.
 */
#include "world/screens/AlertNews.h"

#include "people/UserProfileExtensions.h"

namespace Vorsk::World
{

using enum Shared::AlertType;
using enum AlertLook;
using Shared::NameOf;
using Shared::PetNameOf;
using Shared::Online::UserProfile;

namespace
{

AlertNews Saved(AlertLook look, const UserProfile& from, const UserProfile& to, const UserProfile& player,
                const Shared::UISpriteLookup& sprites)
{
    if (to.id == player.id)
        return {to, sprites.helpIcon, look, "NotificationScreen_SelfSavedSelf", {PetNameOf(to)}};
    if (from.id == player.id)
        return {to, sprites.helpIcon, look, "NotificationScreen_SelfSavedOther", {NameOf(to), PetNameOf(to)}};
    return {to, sprites.helpIcon, look, "NotificationScreen_OtherSavedSelf", {NameOf(from), PetNameOf(to)}};
}

// Both texts name the receiver's pet, so the bait is that of the receiver's team in either case.
// The person changes: if the player is the sender, the row is about the receiver and Friendly,
// otherwise about the sender and Usual.
AlertNews Lured(const UserProfile& from, const UserProfile& to, const UserProfile& player,
                const Shared::UISpriteLookup& sprites)
{
    const Shared::SpriteAsset bait = sprites.RequestPetBaitIcon(Shared::TeamOf(to));
    if (from.id == player.id)
        return {to, bait, Friendly, "NotificationScreen_SelfLuredOther", {NameOf(to), PetNameOf(to)}};
    return {from, bait, Usual, "NotificationScreen_OtherLuredSelf", {NameOf(from), PetNameOf(to)}};
}

AlertNews Returned(AlertLook look, const UserProfile& to, const Shared::UISpriteLookup& sprites)
{
    return {to,
            sprites.coinStackSprite,
            look,
            "NotificationScreen_OtherReturnedHome",
            {PetNameOf(to), NameOf(to)}};
}

} // namespace

AlertNews NewsOf(Shared::AlertType type, const UserProfile& from, const UserProfile& to,
                 const UserProfile& player, const Shared::UISpriteLookup& sprites)
{
    // For news in which the receiver plays no part: the row is about the sender, whose name is the
    // one argument.
    const auto told = [&](Shared::SpriteAsset icon, AlertLook look, const char* key) {
        return AlertNews{from, std::move(icon), look, key, {NameOf(from)}};
    };
    switch (type)
    {
    case PetSaved:
        return Saved(Friendly, from, to, player, sprites);
    case PetSavedEndOfContent:
        return Saved(EndOfContent, from, to, player, sprites);
    case PetGrolted:
        return Lured(from, to, player, sprites);
    case PetGroltedEndOfContent:
    {
        AlertNews lured = Lured(from, to, player, sprites);
        // Lured has set Friendly or Usual by the direction; this replaces either, while person,
        // icon and text stay.
        lured.Look = EndOfContent;
        return lured;
    }
    case PetEndOfContent:
        return {from,
                sprites.RequestPetBaitIcon(Shared::TeamOf(from)),
                EndOfContent,
                "NotificationScreen_SelfLuredOther",
                {NameOf(from), PetNameOf(from)}};
    case PetReturned:
        // Sender and receiver of one team make it Friendly, two different teams Usual.
        return Returned(Shared::TeamOf(from) == Shared::TeamOf(to) ? Friendly : Usual, to, sprites);
    case PetReturnedEndOfContent:
        return Returned(EndOfContent, to, sprites);
    case LifeGathered:
        return told(sprites.RequestSprite(Shared::Online::Consumable::Life), Friendly,
                    "NotificationScreen_ReceivedLife");
    case SocialBooster: // is a gift
    case GiftReceived:
        return told(sprites.giftIconSprite, Friendly, "NotificationScreen_GiftReceived");
    case AgilityRacePositionChanged:
        return told(sprites.agilityRace, Usual, "NotificationScreen_AgilityLostPosition");
    case EnduranceRacePositionChanged:
        return told(sprites.enduranceRace, Usual, "NotificationScreen_EnduranceLostPosition");
    case AddedToBurnList:
        return told(sprites.burnList, Usual, "NotificationScreen_AddedToBurnList");
    }
    // Reached only by a value that has no case above. As the switch has no default, a compiler can
    // warn when a new type lacks its case.
    return told({}, Usual, "");
}

} // namespace Vorsk::World
