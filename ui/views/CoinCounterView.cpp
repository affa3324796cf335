#include "ui/views/CoinCounterView.h"

#include <cstdlib>

namespace Vorsk::Shared
{

namespace
{

constexpr int shopPage = 0;

} // namespace

std::string WithThousandsApart(int number)
{
    std::string text = std::to_string(number);
    const int digits = number < 0 ? 1 : 0;
    for (int place = static_cast<int>(text.size()) - 3; place > digits; place -= 3)
        text.insert(static_cast<std::size_t>(place), 1, ' ');
    return text;
}

void CoinCounterView::UpdateCoinLabel(int label)
{
    _lastSetAmount = label;
    amount->Content = WithThousandsApart(label);
}

void CoinCounterView::OnStart()
{
    _clicked = button->AddListener(
        [this]
        {
            if (_navigation->CanNavigate())
                _navigation->NativeNavigate(shopPage);
            else
                _shopController->Start(false, true);
        });
}

} // namespace Vorsk::Shared
