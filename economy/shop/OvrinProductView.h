#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/CountdownText.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

#include <cstddef>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

struct OvrinProductViewLayout
{
    Engine::Ref<Engine::Object> layout;
    Engine::Ref<Engine::Text> coinAmountText;
    std::vector<Engine::Ref<RewardItemView>> rewardItems;
};
BOOST_DESCRIBE_STRUCT(OvrinProductViewLayout, (), (layout, coinAmountText, rewardItems))

// The card of a product. The more it holds, the larger the layout.
class OvrinProductView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> priceText;
    Engine::Ref<Engine::Text> nameText;       // may be missing
    Engine::Ref<CountdownText> countdownText; // may be missing
    Engine::Ref<ButtonView> buyButton;
    std::vector<OvrinProductViewLayout> layouts;
    int CardsInRow = 1;

    Engine::Event<> OnBuyClicked;
    void NullOnBuyClicked() { OnBuyClicked.Clear(); }

    void SetPrice(const std::string& text) { priceText->Content = text; }
    void SetProductName(const std::string& text);
    void SetCoinAmount(int amount);
    // Another one than those that it supports shows nothing.
    void SetLayout(int layoutId);
    bool SupportsLayout(int layoutId) const { return layoutId < static_cast<int>(layouts.size()); }
    RewardItemView& GetRewardItemByIndex(int index) const;
    void HideAllRewardItemsInLayout();
    void SetOfferExpiration(Engine::DateTime time);

    void OnCreate() override;

private:
    const OvrinProductViewLayout& CurrentLayout() const { return layouts.at(_currentLayout); }

    std::size_t _currentLayout = 0;
    Engine::Connection _clicked;
};
BOOST_DESCRIBE_STRUCT(OvrinProductView, (),
                      (priceText, nameText, countdownText, buyButton, layouts, CardsInRow))

} // namespace Vorsk::Shared
