#pragma once

#include "core/SerializedDictionary.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Coloring.h"
#include "engine/stage/Sprite.h"
#include "online/EventId.h"
#include "online/PlayerRecords.h"
#include "online/ProgressRecords.h"
#include "switcher/board/GridItemType.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

// The pictures that screens choose by a value of the game. They stand in content/lookups/UISprites.json.
namespace Vorsk::Shared
{

using SpriteAsset = Engine::Asset<Engine::Sprite>;
using SpriteList = std::vector<SpriteAsset>;

// The index into petIconsSprites.
enum class PetIconSprite : std::int32_t
{
    DogFriendly = 0,
    CatFriendly = 1,
    DogEnemy = 2,
    CatEnemy = 3
};

using UISpriteDictionary = Core::SerializedDictionary<Online::Consumable, SpriteAsset>;
using UIPieceSpriteDictionary = Core::SerializedDictionary<Switcher::GridItemTypeColor, SpriteAsset>;
using UIStreakSpriteDictionary = Core::SerializedDictionary<int, SpriteAsset>;
using UIItemCollectionSpriteDictionary = Core::SerializedDictionary<Switcher::GridItemType, SpriteList>;

struct UIItemSprites
{
    UISpriteDictionary UISprite; // currencies and boosters
    UISpriteDictionary UIShadowSprite;
    UIPieceSpriteDictionary UICouisinPiece;
    UIStreakSpriteDictionary UIStreakSprites;
    UIItemCollectionSpriteDictionary UIItemCollection; // of what flies to its goal, picture by picture
    SpriteAsset outOfHealth;
    SpriteAsset addMovesSprite;
    SpriteAsset cousinSprite;
    SpriteAsset coinStackSprite;
    SpriteAsset giftIconSprite;
    SpriteAsset lockIcon;
    SpriteAsset hammerBoosterText;
    SpriteAsset gloveBoosterText;
    SpriteAsset rockerBoosterText;
    SpriteAsset wandBoosterText;
    SpriteAsset bomb;
    SpriteAsset greenPiece;
};
BOOST_DESCRIBE_STRUCT(UIItemSprites, (),
                      (UISprite, UIShadowSprite, UICouisinPiece, UIStreakSprites, UIItemCollection,
                       outOfHealth, addMovesSprite, cousinSprite, coinStackSprite, giftIconSprite, lockIcon,
                       hammerBoosterText, gloveBoosterText, rockerBoosterText, wandBoosterText, bomb,
                       greenPiece))

// Chests by their tier.
struct UIChestSprites
{
    SpriteList chestSprites;
    SpriteList chestTierSprites;
    SpriteList chestTierOpenSprites;
    SpriteList chestTierSmudgeSprites;
};
BOOST_DESCRIBE_STRUCT(UIChestSprites, (),
                      (chestSprites, chestTierSprites, chestTierOpenSprites, chestTierSmudgeSprites))

// The player's own team is blue, the other one red. Where a list has a cat's and a dog's, the cat's is first.
struct UIPetSprites
{
    SpriteList petIconsSprites;
    SpriteList petBaitIconsSprites;
    SpriteList petGemSprites; // blue cat, blue dog, red cat, red dog
    SpriteAsset savedPetStamp;
    SpriteAsset groltedPetStamp;
    SpriteAsset teamCatRed;
    SpriteAsset teamCatBlue;
    SpriteAsset teamDogRed;
    SpriteAsset teamDogBlue;
    SpriteAsset teamCatRedBowl;
    SpriteAsset teamCatBlueBowl;
    SpriteAsset teamDogRedBowl;
    SpriteAsset teamDogBlueBowl;
    SpriteAsset noAvatarIcon;
    SpriteList avatarBgs;
    std::vector<Engine::Asset<Engine::Coloring>> avatarMats;
};
BOOST_DESCRIBE_STRUCT(UIPetSprites, (),
                      (petIconsSprites, petBaitIconsSprites, petGemSprites, savedPetStamp, groltedPetStamp,
                       teamCatRed, teamCatBlue, teamDogRed, teamDogBlue, teamCatRedBowl, teamCatBlueBowl,
                       teamDogRedBowl, teamDogBlueBowl, noAvatarIcon, avatarBgs, avatarMats))

struct UIEventSprites
{
    SpriteAsset nurtureEvent;
    SpriteAsset agilityRace;
    SpriteAsset enduranceRace;
    SpriteAsset burnList;
    // By the look of the level: normal, hard, very hard, with a pet.
    SpriteList multi2X;
    SpriteList multi3X;
    SpriteList multi4X;
};
BOOST_DESCRIBE_STRUCT(UIEventSprites, (),
                      (nurtureEvent, agilityRace, enduranceRace, burnList, multi2X, multi3X, multi4X))

struct UIControlSprites
{
    SpriteAsset helpIcon;
    SpriteAsset defaultEndIcon;
    SpriteAsset enabledToggle;
    SpriteAsset disabledToggle;
    SpriteAsset grayButton;
    SpriteAsset addIconPlus;
    SpriteAsset vibrationOn;
    SpriteAsset sfxOn;
    SpriteAsset musicOn;
    SpriteAsset vibrationOff;
    SpriteAsset sfxOff;
    SpriteAsset musicOff;
    SpriteAsset buttonBaseNormal;
    SpriteAsset buttonBasePet;
    SpriteAsset buttonBaseHard;
    SpriteAsset buttonBaseSuperHard;
    SpriteAsset buttonNormal;
    SpriteAsset buttonPet;
    SpriteList toolTipSprites;
    SpriteList panelBgs;
    // Progress bars are put together from these.
    SpriteAsset backgroundEndSprite;
    SpriteAsset backgroundMidSprite;
    SpriteAsset backgroundDashSprite;
    SpriteAsset fillEndSprite;
    SpriteAsset fillMidSprite;
    SpriteAsset fillDashSprite;
    SpriteAsset fillMidCoin;
    SpriteAsset backgroundMidCoin;
};
BOOST_DESCRIBE_STRUCT(UIControlSprites, (),
                      (helpIcon, defaultEndIcon, enabledToggle, disabledToggle, grayButton, addIconPlus,
                       vibrationOn, sfxOn, musicOn, vibrationOff, sfxOff, musicOff, buttonBaseNormal,
                       buttonBasePet, buttonBaseHard, buttonBaseSuperHard, buttonNormal, buttonPet,
                       toolTipSprites, panelBgs, backgroundEndSprite, backgroundMidSprite,
                       backgroundDashSprite, fillEndSprite, fillMidSprite, fillDashSprite, fillMidCoin,
                       backgroundMidCoin))

// All of them, and the rules by which some are chosen. A request answers nothing where there is no picture.
// Every pet that is no cat counts as a dog.
struct UISpriteLookup : UIItemSprites, UIChestSprites, UIPetSprites, UIEventSprites, UIControlSprites
{
    // An infinite booster looks like an ordinary one. Raises an error for a currency without a picture.
    SpriteAsset RequestSprite(Online::Consumable currency) const;
    SpriteAsset RequestChestSprite(Switcher::GridColor color) const;
    const SpriteList* RequestItemCollectionSprite(Switcher::GridItemType type) const;
    SpriteAsset RequestRewardChestSprite(int tier, bool open) const;
    SpriteAsset RequestRewardChestSpriteSmudge(int tier) const;
    SpriteAsset RequestStreakSprite(int idx) const;
    SpriteAsset RequestPetGem(Online::PetType type, bool isRed) const;
    SpriteAsset RequestPetIcon(PetIconSprite iconSprite) const;
    SpriteAsset RequestPetBaitIcon(Online::PetType type) const;
    SpriteAsset RequestEnemyPetIcon(Online::PetType type) const;
    // As a player whose own pet is `self` sees it.
    SpriteAsset RequestPetIcon(Online::PetType type, Online::PetType self) const;
    SpriteAsset RequestEventPetIcon(Online::PetType type, Online::PetType self, Online::EventId id) const;
    SpriteAsset RequestCollectionSprite(Switcher::GridItemTypeColor key) const;
    SpriteAsset RequestInGameBoosterTextIcon(Online::Consumable boosterTypes) const;
    // The icon of a player's pet as another player sees it; nothing unless both have one.
    SpriteAsset RequestPetIcon(const Online::UserProfile& profile, const Online::UserProfile& self) const;
};
BOOST_DESCRIBE_STRUCT(UISpriteLookup,
                      (UIItemSprites, UIChestSprites, UIPetSprites, UIEventSprites, UIControlSprites), ())

} // namespace Vorsk::Shared
