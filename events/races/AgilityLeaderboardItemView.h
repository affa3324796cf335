#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Coloring.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "engine/stage/motion/Skeleton.h"
#include "online/PlayerRecords.h"
#include "ui/controls/ButtonView.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

#include <string>

namespace Vorsk::Shared
{

class AvatarFactory;
class IUserProfileManager;
class PetFactory;

// The lane of a racer, on which the pet runs as far as its owner has come: events/HurdleRow and
// events/RunRow. It decides nothing about places.
class AgilityLeaderboardItemView : public Engine::Component
{
public:
    // Levels won, in front of the pet or, near the finish, behind it.
    Engine::Ref<Engine::Object> amountGo;
    Engine::Ref<Engine::Text> amount;
    Engine::Ref<Engine::Object> amount2Go;
    Engine::Ref<Engine::Text> amount2;
    Engine::Ref<Engine::Image> badgeIcon;
    Engine::Ref<Engine::Image> badgeIcon2;
    Engine::Ref<Engine::Image> flagImage; // may be missing
    Engine::Ref<GradientImage> profileBorder;
    Engine::Ref<GradientImage> flagBorder;
    Engine::Ref<Engine::Image> placementIcon;
    Engine::Ref<Engine::Image> fullGrassBackground;
    Engine::Ref<Engine::Object> ownBackground;
    Engine::Ref<Engine::Object> hurdles; // one a level; may be missing
    Engine::Ref<Engine::Object> petHolder;
    Engine::Ref<Engine::Object> petHolderParent; // moves along the lane
    Engine::Ref<Engine::Object> startPosition;
    Engine::Ref<Engine::Object> profileBg;
    Engine::Ref<Engine::Object> profileHook;
    Engine::Ref<Engine::Object> petMoveContainer;
    Engine::Ref<Engine::Object> profileBgContainer;
    Engine::Ref<ButtonView> button;
    Engine::Asset<Engine::Coloring> blueMat;  // own team
    Engine::Asset<Engine::Coloring> redMat;   // other team
    Engine::Asset<Engine::Coloring> greenMat; // the player
    SpriteAsset selfBadge;
    SpriteAsset otherBadge;
    SpriteAsset backgroundLight;
    SpriteAsset backgroundDark;
    // By place, from 0.
    SpriteList placementSpriteIcons;
    SpriteList placementSpriteIconsUnFilled; // at the finish
    std::string runningAnimation;
    Engine::Ref<Engine::ClipPlayer> badgeAnimation;
    Engine::Ref<Engine::Image> badgeImage;
    Engine::Ref<Engine::Text> badgeText;
    float baseAnimationDelay = 400; // milliseconds, like the next two
    float animationOffset = 100;
    float tweenDuration = 1000;

    // Puts a racer on the lane. His pet stands as far along as he has come.
    void Setup(int levelsCompleted, int maxLevels, const Online::UserProfile& profile);
    // Nobody runs here.
    void DisableItem() { Toggle(false); }
    void SwapBackground(bool isDark);

    // Without an icon for the place, or at -1, none is shown.
    void SetupPlacement(int placement);
    void SetupFinalPlacement(int placement);
    void DisableFinalPlacement() { badgeAnimation->Owner().SetActive(false); }

    // The pet comes running from the start, the later the higher the index, plays the first clip once when
    // there is one, and stays in the other.
    Engine::Task<> AnimateIn(std::string preIdle, std::string idle, int index);

    // Of the racer who was here last.
    Engine::Skeleton& Pet() const { return *_pet; }
    Engine::Object& PetHolder() const { return *petHolder; }
    ButtonView& FullButton() const { return *button; }

    void Construct(Engine::Assets& assets, const IUserProfileManager& profiles, const PetFactory& pets,
                   AvatarFactory& avatars)
    {
        _assets = &assets;
        _profiles = &profiles;
        _pets = &pets;
        _avatars = &avatars;
    }

private:
    void Toggle(bool isRacing);
    void SetupHurdles(int levelsCompleted, int maxLevels);
    void SetupPetParentPosition(int activeScore, int raceMaxScore);

    Engine::Assets* _assets = nullptr;
    const IUserProfileManager* _profiles = nullptr;
    const PetFactory* _pets = nullptr;
    AvatarFactory* _avatars = nullptr;
    Engine::Ref<Engine::Skeleton> _pet;
};
BOOST_DESCRIBE_STRUCT(AgilityLeaderboardItemView, (),
                      (amountGo, amount, amount2Go, amount2, badgeIcon, badgeIcon2, flagImage, profileBorder,
                       flagBorder, placementIcon, fullGrassBackground, ownBackground, hurdles, petHolder,
                       petHolderParent, startPosition, profileBg, profileHook, petMoveContainer,
                       profileBgContainer, button, blueMat, redMat, greenMat, selfBadge, otherBadge,
                       backgroundLight, backgroundDark, placementSpriteIcons, placementSpriteIconsUnFilled,
                       runningAnimation, badgeAnimation, badgeImage, badgeText, baseAnimationDelay,
                       animationOffset, tweenDuration))

} // namespace Vorsk::Shared
