#include "ui/views/CoinCounterView.h"

#include "ui/screen/ExtensionMethods.h"

namespace Vorsk::Shared
{

namespace
{

constexpr int shopPage = 0;

} // namespace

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
