/*
 * Chooses pictures by values of the game, such as a currency, a tier or a pet. They come from
 * lists by index, from dictionaries by key or from single members. Where an index or key finds
 * nothing, the helpers At and Find answer null, while RequestSprite uses at() instead. For two
 * profiles, the pets are turned into a PetIconSprite, which is the index into petIconsSprites.
 */
#include "ui/lookups/UISpriteLookup.h"

#include "economy/Consumables.h"

namespace Vorsk::Shared
{

namespace
{

using Online::Consumable;
using Online::PetType;
using Switcher::GridColor;
using Switcher::GridItemType;

// An index outside the list answers null. Negative ones are tested before the cast, which would
// turn -1 into a huge number.
SpriteAsset At(const SpriteList& sprites, int index)
{
    return index >= 0 && std::size_t(index) < sprites.size() ? sprites[std::size_t(index)] : nullptr;
}

template <class Dictionary>
SpriteAsset Find(const Dictionary& sprites, const typename Dictionary::key_type& key)
{
    const auto found = sprites.find(key);
    return found == sprites.end() ? nullptr : found->second;
}

// A profile without a pet record is treated like one whose pet is not chosen.
PetType PetOf(const Online::UserProfile& profile)
{
    return profile.pet ? profile.pet->type : PetType::NotChosen;
}

} // namespace

SpriteAsset UISpriteLookup::RequestSprite(Consumable currency) const
{
    // An infinite booster is looked up under its ordinary counterpart, so the dictionary needs no
    // entry of its own for it.
    return UISprite.at(IsInfiniteBooster(currency) ? ToNonInfinite(currency) : currency);
}

SpriteAsset UISpriteLookup::RequestChestSprite(GridColor color) const
{
    // The green chest stands second; every other colour shares the first.
    return At(chestSprites, color == GridColor::Green ? 1 : 0);
}

// Points into the dictionary itself, so the answer lasts no longer than this lookup and its entry.
const SpriteList* UISpriteLookup::RequestItemCollectionSprite(GridItemType type) const
{
    const auto found = UIItemCollection.find(type);
    return found == UIItemCollection.end() ? nullptr : &found->second;
}

SpriteAsset UISpriteLookup::RequestRewardChestSprite(int tier, bool open) const
{
    return At(open ? chestTierOpenSprites : chestTierSprites, tier);
}

SpriteAsset UISpriteLookup::RequestRewardChestSpriteSmudge(int tier) const
{
    return At(chestTierSmudgeSprites, tier);
}

SpriteAsset UISpriteLookup::RequestStreakSprite(int idx) const
{
    return Find(UIStreakSprites, idx);
}

SpriteAsset UISpriteLookup::RequestPetGem(PetType type, bool isRed) const
{
    // Red moves two places on and a dog one: a red dog gives 2 + 1 = 3.
    return At(petGemSprites, (isRed ? 2 : 0) + (type == PetType::Cat ? 0 : 1));
}

SpriteAsset UISpriteLookup::RequestPetIcon(PetIconSprite iconSprite) const
{
    return At(petIconsSprites, int(iconSprite));
}

SpriteAsset UISpriteLookup::RequestPetBaitIcon(PetType type) const
{
    return At(petBaitIconsSprites, type == PetType::Cat ? 0 : 1);
}

SpriteAsset UISpriteLookup::RequestEnemyPetIcon(PetType type) const
{
    return type == PetType::Cat ? teamCatRed : teamDogRed;
}

SpriteAsset UISpriteLookup::RequestPetIcon(PetType type, PetType self) const
{
    if (type != self)
        return RequestEnemyPetIcon(type);
    return type == PetType::Cat ? teamCatBlue : teamDogBlue;
}

SpriteAsset UISpriteLookup::RequestEventPetIcon(PetType type, PetType self, Online::EventId id) const
{
    if (id != Online::EventId::Nurture)
        return nullptr;
    if (type == self)
        return type == PetType::Cat ? teamCatBlueBowl : teamDogBlueBowl;
    return type == PetType::Cat ? teamCatRedBowl : teamDogRedBowl;
}

SpriteAsset UISpriteLookup::RequestCollectionSprite(Switcher::GridItemTypeColor key) const
{
    if (key == Switcher::GridItemTypeColor{GridItemType::Bomb, GridColor::None})
        return bomb;
    if (key == Switcher::GridItemTypeColor{GridItemType::Piece, GridColor::Green})
        return greenPiece;
    return nullptr;
}

SpriteAsset UISpriteLookup::RequestInGameBoosterTextIcon(Consumable boosterTypes) const
{
    switch (boosterTypes)
    {
    case Consumable::InGameBooster1:
        return hammerBoosterText;
    case Consumable::InGameBooster2:
        return gloveBoosterText;
    case Consumable::InGameBooster3:
        return rockerBoosterText;
    case Consumable::InGameBooster4:
        return wandBoosterText;
    default:
        return nullptr;
    }
}

SpriteAsset UISpriteLookup::RequestPetIcon(const Online::UserProfile& profile,
                                           const Online::UserProfile& self) const
{
    const PetType pet = PetOf(profile);
    const PetType own = PetOf(self);
    // Checked first, since NotChosen would otherwise pass for a dog below.
    if (pet == PetType::NotChosen || own == PetType::NotChosen)
        return nullptr;
    // A cat seen by a dog's owner gives 1 + 2 = 3, CatEnemy. The cast also selects the overload
    // that reads the list.
    return RequestPetIcon(PetIconSprite((pet == PetType::Cat ? 1 : 0) + (pet == own ? 0 : 2)));
}

} // namespace Vorsk::Shared
