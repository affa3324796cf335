/*
 * Declares a ranking row whose parts and pictures are public fields and whose services arrive
 * through Construct. Construct has to run before Setup, which uses the services without checking
 * them. Setup leaves the chest, the reward, the buttons and the canvas group alone; they are for
 * the owner of the list.
 */
#pragma once

#include "engine/stage/Canvas.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "online/PlayerRecords.h"
#include "ui/controls/ButtonView.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/views/RewardItemView.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

// Declarations are enough here, as the row keeps only pointers to these types.
class AvatarFactory;
class IUserProfileManager;
struct UIFontMaterialLookup;

// A player's place, name and points: events/ShowRow. Whoever shows the list fills the chest.
class LeaderboardItemView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> placement;
    Engine::Ref<Engine::Text> amount;
    Engine::Ref<Engine::Text> profileName;
    Engine::Ref<Engine::Image> badgeIcon;
    Engine::Ref<Engine::Image> background;
    // Without it, Setup does not touch flagBoarder either.
    Engine::Ref<Engine::Image> flagImage; // may be missing
    Engine::Ref<Engine::Image> flagBoarder;
    Engine::Ref<Engine::Image> trophyBg;
    // Coloured by team, not by whether the row is the player's own.
    Engine::Ref<GradientImage> avatarBg; // may be missing
    Engine::Ref<Engine::Object> avatarTransform;
    Engine::Ref<RewardItemView> rewardItemView;
    Engine::Ref<ButtonView> chestButton;
    Engine::Ref<ButtonView> avatarFaceButton;
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    // The pictures come in pairs: the self one for the local user, the normal one for everyone
    // else.
    SpriteAsset selfBackground;
    SpriteAsset normalBackground;
    SpriteAsset selfFlagBorder;
    SpriteAsset noramlFlagBorder;
    SpriteAsset selfTrophyAmount;
    SpriteAsset normalTrophyAmount;
    // Needs at least one entry, because Setup always falls back on the last.
    SpriteList badgeBackgrounds; // by place; the last one is for all others

    // The index counts from 0.
    void Setup(int index, const Online::UserProfile& profile, std::int64_t value);

    ButtonView& ChestButton() const { return *chestButton; }

    // Stores the addresses only, so all five services must outlive the row.
    void Construct(const IUserProfileManager& profiles, AvatarFactory& avatars, Engine::Assets& assets,
                   const UIFontMaterialLookup& fontMaterials, const UIGradientLookup& gradients)
    {
        _profiles = &profiles;
        _avatars = &avatars;
        _assets = &assets;
        _fontMaterials = &fontMaterials;
        _gradients = &gradients;
    }

private:
    // Null until Construct has run, like the four below.
    const IUserProfileManager* _profiles = nullptr;
    AvatarFactory* _avatars = nullptr;
    Engine::Assets* _assets = nullptr;
    const UIFontMaterialLookup* _fontMaterials = nullptr;
    const UIGradientLookup* _gradients = nullptr;
};
// Lists the public fields for reflection by name, so a renamed field has to be changed here too.
// The private service pointers are left out, since Construct sets them.
BOOST_DESCRIBE_STRUCT(LeaderboardItemView, (),
                      (placement, amount, profileName, badgeIcon, background, flagImage, flagBoarder,
                       trophyBg, avatarBg, avatarTransform, rewardItemView, chestButton, avatarFaceButton,
                       canvasGroup, selfBackground, normalBackground, selfFlagBorder, noramlFlagBorder,
                       selfTrophyAmount, normalTrophyAmount, badgeBackgrounds))

} // namespace Vorsk::Shared
