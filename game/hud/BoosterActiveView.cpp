/*
 * Finds a booster's text by its position in InGameBoosters, so both string lists must follow that
 * order.
 */
#include "game/hud/BoosterActiveView.h"

#include <algorithm>

namespace Vorsk::Game
{

std::string BoosterActiveView::Find(const std::vector<Engine::LocalizedString>& strings,
                                    Shared::Consumable booster) const
{
    const auto& all = Shared::CurrencyGroup::InGameBoosters;
    const auto found = std::ranges::find(all, booster);
    // A list shorter than the group makes at throw.
    return found == all.end() ? "" : _texts->Get(strings.at(static_cast<std::size_t>(found - all.begin())));
}

} // namespace Vorsk::Game
