#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "online/PlayerRecords.h"
#include "people/cards/AvatarContainerView.h"

#include <boost/describe/class.hpp>

#include <chrono>
#include <functional>
#include <string>

namespace Vorsk::Shared
{

class LocalizationUtil;

// A band that sweeps over the screen with a few words: home/Banner, and for gifts and revenge
// home/GiftBanner and home/RevengeBanner.
class MetaSwipe : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> mainText;
    Engine::Ref<Engine::ClipPlayer> animation;
    Engine::Ref<AvatarContainerView> avatarView; // only where a player is shown
    Engine::Ref<Engine::Image> iconImage;        // only where something flies from it

    Engine::Task<> Play(std::string text);
    Engine::Task<> PlayRevenged(Online::UserProfile player);
    // What a gift does begins while it is announced.
    Engine::Task<> PlaySocialBooster1(std::function<void()> action);
    Engine::Task<> PlaySocialBooster2(std::function<void()> action);

    void Construct(const LocalizationUtil& texts) { _texts = &texts; }

private:
    Engine::Task<> SweepAsync(std::string text, std::chrono::milliseconds actionAt,
                              std::function<void()> action);
    Engine::Task<> RevengeAsync(Online::UserProfile player);

    const LocalizationUtil* _texts = nullptr;
};
BOOST_DESCRIBE_STRUCT(MetaSwipe, (), (mainText, animation, avatarView, iconImage))

} // namespace Vorsk::Shared
