#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Sprite.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Timeline.h"
#include "online/PlayerRecords.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/UISpriteLookup.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// The way into a level in which the player lures somebody's pet: loading/Lure and loading/Show.
class LureLoadingScreen : public Engine::Component
{
public:
    // Each gets a figure from the caller before the screen is shown.
    Engine::Ref<Engine::Rect> _firstAvatarContainer;  // the player's
    Engine::Ref<Engine::Rect> _secondAvatarContainer; // the owner's
    Engine::Ref<Engine::TimelinePlayer> _director;
    Engine::Asset<Engine::Timeline> transitionShowTimeline;
    Engine::Asset<Engine::Timeline> transitionHideTimeline;
    Engine::Ref<Engine::Text> _playerName;
    Engine::Ref<Engine::Text> _opponentName;
    Engine::Ref<Engine::Text> _petName;
    Engine::Ref<PetColorPattern> _catColorPattern;
    Engine::Ref<PetColorPattern> _dogColorPattern;
    Engine::Ref<Engine::Image> _baitImage;
    Engine::Asset<Engine::Sprite> _dogBaitSprite;
    Engine::Asset<Engine::Sprite> _catBaitSprite;
    // For an owner on whom the player takes revenge.
    Engine::Ref<Engine::Object> firePortrait;
    Engine::Ref<Engine::Object> revengeTargetText;
    Engine::Ref<Engine::Image> selfPetIcon;
    Engine::Ref<Engine::Image> enemyPetIcon;

    // Ends a second after the last movement, or with a tap, which jumps to the last picture.
    Engine::Task<> Show(Online::UserProfile player, Online::PlayerPet pet, Online::UserProfile opponent,
                        bool isBurnTarget)
    {
        return Run(ShowAsync(std::move(player), std::move(pet), std::move(opponent), isBurnTarget));
    }
    Engine::Task<> Hide() { return Run(HideAsync()); }

    void Construct(const UISpriteLookup& spriteLookup, const PetFactory& pets)
    {
        _spriteLookup = &spriteLookup;
        _pets = &pets;
    }

private:
    Engine::Task<> ShowAsync(Online::UserProfile player, Online::PlayerPet pet, Online::UserProfile opponent,
                             bool isBurnTarget);
    Engine::Task<> HideAsync();

    const UISpriteLookup* _spriteLookup = nullptr;
    const PetFactory* _pets = nullptr;
};
BOOST_DESCRIBE_STRUCT(LureLoadingScreen, (),
                      (_firstAvatarContainer, _secondAvatarContainer, _director, transitionShowTimeline,
                       transitionHideTimeline, _playerName, _opponentName, _petName, _catColorPattern,
                       _dogColorPattern, _baitImage, _dogBaitSprite, _catBaitSprite, firePortrait,
                       revengeTargetText, selfPetIcon, enemyPetIcon))

} // namespace Vorsk::Shared
