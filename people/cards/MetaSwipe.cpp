/*
 * Shows a band with a few words for a while and hides it again. The plain text and the two
 * boosters share SweepAsync, which runs by fixed times, while RevengeAsync lasts as long as its
 * clip. Texts, actions and profiles are passed by value, so that the coroutines still own them
 * after a wait.
 */
#include "people/cards/MetaSwipe.h"

#include "engine/stage/Object.h"
#include "people/UserProfileExtensions.h"
#include "ui/lookups/LocalizationUtil.h"

#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

Engine::Task<> MetaSwipe::Play(std::string text)
{
    return Run(SweepAsync(std::move(text), 0ms, [] {}));
}

// The action starts about 1400 ms after the call, 250 + 1150, and the band goes at 1750.
Engine::Task<> MetaSwipe::PlaySocialBooster1(std::function<void()> action)
{
    return Run(
        SweepAsync(_texts->GetMetaString("SocialGift_Activate_SocialBooster1"), 1150ms, std::move(action)));
}

Engine::Task<> MetaSwipe::PlaySocialBooster2(std::function<void()> action)
{
    return Run(
        SweepAsync(_texts->GetMetaString("SocialGift_Activate_SocialBooster2"), 750ms, std::move(action)));
}

Engine::Task<> MetaSwipe::PlayRevenged(Online::UserProfile player)
{
    return Run(RevengeAsync(std::move(player)));
}

Engine::Task<> MetaSwipe::SweepAsync(std::string text, std::chrono::milliseconds actionAt,
                                     std::function<void()> action)
{
    // No actionAt may exceed this, as the last wait is the difference: 1500 - 750 leaves 750 ms.
    constexpr auto length = 1500ms;
    co_await Clock().DelayAsync(250ms);
    mainText->Content = std::move(text);
    Owner().SetActive(true);
    animation->Play();
    co_await Clock().DelayAsync(actionAt);
    action();
    co_await Clock().DelayAsync(length - actionAt);
    Owner().SetActive(false);
}

Engine::Task<> MetaSwipe::RevengeAsync(Online::UserProfile player)
{
    mainText->Content = _texts->GetMetaString("RevengeSuccess", {NameOf(player)});
    Owner().SetActive(true);
    // Has to precede Avatar(), which gives none until a profile with a face has been set.
    avatarView->SetUserProfile(player);
    // Not awaited: the avatar moves beside the band, and the clip alone decides when the band
    // goes.
    if (AvatarView* avatar = avatarView->Avatar())
        avatar->Start(avatar->PlayAnimationAsync(AvatarViewAnimation::Angry2, true, false));
    co_await animation->PlayAndWaitAsync();
    Owner().SetActive(false);
}

} // namespace Vorsk::Shared
