#include "app/HomeView.h"

#include "engine/stage/Stage.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Vorsk::Shared
{

void HomeView::ShowCoins(std::int32_t coins)
{
    if (std::exchange(_coins, coins) == -1)
        _shownCoins = static_cast<float>(coins);
    Coins->UpdateCoinLabel(static_cast<int>(std::lround(_shownCoins)));
}

void HomeView::OnUpdate()
{
    const float missing = static_cast<float>(_coins) - _shownCoins;
    if (missing == 0)
        return;
    const float step = std::max(1.0f, std::abs(missing) * 6 * Stage().Clock.DeltaSeconds());
    _shownCoins =
        std::abs(missing) <= step ? static_cast<float>(_coins) : _shownCoins + std::copysign(step, missing);
    Coins->UpdateCoinLabel(static_cast<int>(std::lround(_shownCoins)));
}

} // namespace Vorsk::Shared
