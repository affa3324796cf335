/*
 * Declares the overlay that presents one gift, in a form closed by a touch and in one that leaves
 * by itself. The public methods hand private coroutines to Run and return a task that ends when
 * the overlay is gone. Construct has to come before either, since filling in the gift needs the
 * texts and the icons.
 */
#pragma once

#include "economy/Consumables.h"
#include "engine/base/Task.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/motion/Clip.h"
#include "online/PlayerRecords.h"
#include "people/cards/AvatarContainerView.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

class GlobalInputHandler;
class LocalizationUtil;

// What was in a friend's gift: friends/GiftReceived, and with the number owned friends/GiftCollected.
class SocialGiftRewardOverlayView : public Engine::Component
{
public:
    // May be unset where no number is shown. ShowCollected needs it.
    Engine::Ref<Engine::Text> walletText;
    Engine::Ref<Engine::Text> title;
    Engine::Ref<Engine::Text> subtitle;
    Engine::Ref<RewardItemView> rewardItem;
    // Plays both clips, and its event drives the number in walletText.
    Engine::Ref<Engine::ClipPlayer> selfAnim;
    Engine::Ref<AvatarContainerView> avatarContainer;
    Engine::Asset<Engine::Clip> HideClip;
    Engine::Asset<Engine::Clip> ShowClip;
    Engine::Ref<Engine::CanvasGroup> canvasGroup;

    // Until the player touches the screen, once he has had time to look.
    Engine::Task<> ShowUntilTouched(ConsumableAmount gift, Online::UserProfile sender)
    {
        // The sender is taken by value and moved on, because the coroutine is still running when
        // the caller's own variables may be gone.
        return Run(ShowUntilTouchedAsync(gift, std::move(sender)));
    }
    // Goes by itself. So many the player had before.
    Engine::Task<> ShowCollected(ConsumableAmount gift, Online::UserProfile sender, std::int32_t owned)
    {
        return Run(ShowCollectedAsync(gift, std::move(sender), owned));
    }

    // Stores pointers, so all three have to outlive the overlay.
    void Construct(const LocalizationUtil& texts, const RewardIconFactory& icons, GlobalInputHandler& touches)
    {
        _texts = &texts;
        _icons = &icons;
        _touches = &touches;
    }
    void OnCreate() override;

private:
    Engine::Task<> ShowUntilTouchedAsync(ConsumableAmount gift, Online::UserProfile sender);
    Engine::Task<> ShowCollectedAsync(ConsumableAmount gift, Online::UserProfile sender, std::int32_t owned);
    // References are enough here, as it finishes without waiting.
    void Fill(const ConsumableAmount& gift, const Online::UserProfile& sender);

    const LocalizationUtil* _texts = nullptr;
    const RewardIconFactory* _icons = nullptr;
    GlobalInputHandler* _touches = nullptr;
    // Kept in a member so that the connection lasts beyond OnCreate. It stays empty without a
    // walletText.
    Engine::Connection _collected;
};
BOOST_DESCRIBE_STRUCT(SocialGiftRewardOverlayView, (),
                      (walletText, title, subtitle, rewardItem, selfAnim, avatarContainer, HideClip, ShowClip,
                       canvasGroup))

} // namespace Vorsk::Shared
