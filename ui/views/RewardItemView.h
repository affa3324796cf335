/*
 * Shows a reward as a picture with a number, a time or neither, and has a factory that chooses
 * which from the reward. A Setup method replaces what the one before showed, so an item can be
 * dressed again. The methods use the public references without a check, so these have to be filled
 * before a call.
 */
#pragma once

#include "core/audio/AudioService.h"
#include "economy/Consumables.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "ui/lookups/UISpriteLookup.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Vorsk::Shared
{

// Something won or bought, with its number or the time that it lasts: kit/RewardItem.
class RewardItemView : public Engine::Component
{
public:
    Engine::Ref<Engine::Image> baseImage;
    Engine::Ref<Engine::Rect> _rect;
    // The object of this rect is switched on and off, while the words go into quantityText.
    Engine::Ref<Engine::Rect> labelQuantity;
    Engine::Ref<Engine::Rect> labelDuration;
    Engine::Ref<Engine::Text> quantityText;
    Engine::Ref<Engine::Text> durationText;
    std::vector<Engine::Ref<Engine::Object>> particles;
    Engine::Ref<Engine::Object> content;
    Engine::Ref<Engine::ClipPlayer> animator;
    Engine::Asset<Engine::Clip> spawnClip;
    Engine::Asset<Engine::Clip> idleClip;
    Engine::Asset<Engine::Clip> claimClip;

    void SetupBase(SpriteAsset sprite);
    void SetupQuantity(SpriteAsset sprite, const std::string& text);
    // Changes the number and keeps the picture, but still hides the duration label.
    void SetupQuantity(const std::string& text);
    void SetupDuration(SpriteAsset sprite, const std::string& text);
    // Makes a square on the image's own object: 80 gives 80 by 80.
    void SetBaseSize(float size) { baseImage->Owner().Get<Engine::Rect>().SetSize({size, size}); }
    void OverrideIconSize(float size) { SetBaseSize(size); }
    Engine::Rect& GetRect() const { return *_rect; }

    // Appears, and rests after that.
    void PlayAnimation(Audio::IAudioService& audioService);
    // Unlike PlayAnimation, this can be awaited, and it is over when the wait for the clip ends.
    Engine::Task<> PlayClaimAnimation() { co_await animator->PlayAndWaitAsync(claimClip); }

private:
    void ShowLabels(bool quantity, bool duration);
    Engine::Task<> AppearAsync();
};
BOOST_DESCRIBE_STRUCT(RewardItemView, (),
                      (baseImage, _rect, labelQuantity, labelDuration, quantityText, durationText, particles,
                       content, animator, spawnClip, idleClip, claimClip))

// Dresses reward items.
class RewardIconFactory
{
public:
    explicit RewardIconFactory(const UISpriteLookup& spriteLookup)
        : _spriteLookup(spriteLookup)
    {
    }

    void CreateIcon(RewardItemView& rewardItemView, const ConsumableAmount& ca) const;
    void CreateChest(RewardItemView& view, int tier) const;
    void CreateChestOpen(RewardItemView& view, int tier) const;

private:
    // Held by reference, so the lookup has to outlive the factory.
    const UISpriteLookup& _spriteLookup;
};

} // namespace Vorsk::Shared
