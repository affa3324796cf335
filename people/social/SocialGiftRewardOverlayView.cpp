/*
 * Shows a gift and its sender, then switches itself off. Both ways of showing go through Fill; one
 * ends with a touch, the other plays its clips and lets an event in them count the wallet up.
 */
#include "people/social/SocialGiftRewardOverlayView.h"

#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/GlobalInputHandler.h"

#include <boost/describe/enum_to_string.hpp>

#include <chrono>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

void SocialGiftRewardOverlayView::OnCreate()
{
    // Each event adds one to the number read back from the text: from 4, three events lead to 7.
    // So the text must hold a plain number before the clip starts, and ShowCollectedAsync sees to
    // that.
    if (walletText)
        _collected =
            selfAnim->On("IncrementWalletAmount", [this](bool)
                         { walletText->Content = std::to_string(std::stoi(walletText->Content) + 1); });
}

void SocialGiftRewardOverlayView::Fill(const ConsumableAmount& gift, const Online::UserProfile& sender)
{
    Owner().SetActive(true);
    // The enumerator's name is part of both text keys, so renaming one changes which texts are
    // looked up.
    const std::string name = boost::describe::enum_to_string(gift.Consumable, "");
    title->Content = _texts->GetMetaString("SocialGift_ReceivedTitle_" + name);
    subtitle->Content = _texts->GetMetaString("SocialGift_ReceivedSubtitle_" + name);
    _icons->CreateIcon(*rewardItem, gift);
    avatarContainer->SetUserProfile(sender);
}

Engine::Task<> SocialGiftRewardOverlayView::ShowUntilTouchedAsync(ConsumableAmount gift,
                                                                  Online::UserProfile sender)
{
    Fill(gift, sender);
    // Touches during this time don't count, so a tap meant for what was there before can't close
    // the gift.
    co_await Clock().DelayAsync(1500ms);
    co_await _touches->AwaitablePointerDown();
    Owner().SetActive(false);
}

Engine::Task<> SocialGiftRewardOverlayView::ShowCollectedAsync(ConsumableAmount gift,
                                                               Online::UserProfile sender, std::int32_t owned)
{
    walletText->Content = std::to_string(owned);
    Fill(gift, sender);
    co_await selfAnim->PlayAndWaitAsync(ShowClip);
    co_await Clock().DelayAsync(1s);
    co_await selfAnim->PlayAndWaitAsync(HideClip);
    Owner().SetActive(false);
    // Full again for the next showing, and set after switching off, so that the gift doesn't flash
    // up once more.
    canvasGroup->Alpha = 1;
}

} // namespace Vorsk::Shared
