#include "economy/shop/OvrinProductView.h"

#include "ui/screen/ExtensionMethods.h"

namespace Vorsk::Shared
{

void OvrinProductView::OnCreate()
{
    _clicked = buyButton->AddListener([this] { OnBuyClicked.Raise(); });
}

void OvrinProductView::SetProductName(const std::string& text)
{
    if (nameText)
        nameText->Content = text;
}

void OvrinProductView::SetCoinAmount(int amount)
{
    CurrentLayout().coinAmountText->Content = WithThousandsApart(amount);
}

void OvrinProductView::SetLayout(int layoutId)
{
    _currentLayout = static_cast<std::size_t>(layoutId);
    for (std::size_t index = 0; index < layouts.size(); ++index)
        layouts[index].layout->SetActive(index == _currentLayout);
}

RewardItemView& OvrinProductView::GetRewardItemByIndex(int index) const
{
    return *CurrentLayout().rewardItems.at(static_cast<std::size_t>(index));
}

void OvrinProductView::HideAllRewardItemsInLayout()
{
    for (const auto& item : CurrentLayout().rewardItems)
        item->Owner().SetActive(false);
}

void OvrinProductView::SetOfferExpiration(Engine::DateTime time)
{
    if (!countdownText)
        return;
    countdownText->SetExpireDateTime(time);
    countdownText->Owner().Parent()->SetActive(true);
}

} // namespace Vorsk::Shared
