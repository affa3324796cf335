/*
 * Dresses a reward item and plays its appearance. The factory fetches a sprite and hands it to a
 * Setup method, which sets the picture and any text and ends in ShowLabels, so that a dressed item
 * shows a number or a time but not both. PlayAnimation is a step of its own and touches neither
 * picture nor labels.
 */
#include "ui/views/RewardItemView.h"

#include "ui/screen/ExtensionMethods.h"

#include <chrono>
#include <sstream>

namespace Vorsk::Shared
{

namespace
{

// "24h", "1.5h", "30m"
std::string WriteDuration(ConsumableAmount::TimeSpan duration)
{
    // Fractions of an hour are kept: 90 minutes are 1.5 and give "1.5h", while 45 minutes are
    // 0.75, below one, and give "45m".
    const double hours = std::chrono::duration<double, std::ratio<3600>>(duration).count();
    std::ostringstream text;
    // The usual six digits would turn 100 minutes into 1.66667h; 15 digits give 1.66666666666667h.
    text.precision(15);
    if (hours >= 1)
        text << hours << "h";
    else
        text << std::chrono::duration<double, std::ratio<60>>(duration).count() << "m";
    return text.str();
}

} // namespace

void RewardItemView::ShowLabels(bool quantity, bool duration)
{
    labelQuantity->Owner().SetActive(quantity);
    labelDuration->Owner().SetActive(duration);
}

void RewardItemView::SetupBase(SpriteAsset sprite)
{
    baseImage->Picture = std::move(sprite);
    ShowLabels(false, false);
}

void RewardItemView::SetupQuantity(SpriteAsset sprite, const std::string& text)
{
    baseImage->Picture = std::move(sprite);
    SetupQuantity(text);
}

void RewardItemView::SetupQuantity(const std::string& text)
{
    quantityText->Content = text;
    ShowLabels(true, false);
}

void RewardItemView::SetupDuration(SpriteAsset sprite, const std::string& text)
{
    baseImage->Picture = std::move(sprite);
    durationText->Content = text;
    ShowLabels(false, true);
}

void RewardItemView::PlayAnimation(Audio::IAudioService& audioService)
{
    content->LocalScale = {};
    for (const auto& each : particles)
        each->SetActive(true);
    Owner().SetActive(true);
    audioService.PlayEvent(Audio::AudioEvents::RewardAppear);
    Start(AppearAsync());
}

Engine::Task<> RewardItemView::AppearAsync()
{
    // The idle clip follows when the wait reports true; otherwise no other clip is started here.
    if (co_await animator->PlayAndWaitAsync(spawnClip))
        animator->Play(idleClip);
}

void RewardIconFactory::CreateIcon(RewardItemView& rewardItemView, const ConsumableAmount& ca) const
{
    SpriteAsset sprite = _spriteLookup.RequestSprite(ca.Consumable);
    // A duration wins over an amount. Without one, 99 gives "x99" and 100 gives "100", since the x
    // is for amounts up to 99.
    if (ca.Duration != ca.Duration.zero())
        rewardItemView.SetupDuration(std::move(sprite), WriteDuration(ca.Duration));
    else
        rewardItemView.SetupQuantity(std::move(sprite),
                                     (ca.Amount <= 99 ? "x" : "") + WithThousandsApart(ca.Amount));
}

void RewardIconFactory::CreateChest(RewardItemView& view, int tier) const
{
    view.SetupBase(_spriteLookup.RequestRewardChestSprite(tier, false));
}

void RewardIconFactory::CreateChestOpen(RewardItemView& view, int tier) const
{
    view.SetupBase(_spriteLookup.RequestRewardChestSprite(tier, true));
}

} // namespace Vorsk::Shared
