/*
 * Puts a pet on a coloured pedestal and takes it off again, raising its sorting order meanwhile
 * and restoring it afterwards; an _order of -1 means that none is stored.
 */
#include "people/pets/PetView.h"

#include <utility>

namespace Vorsk::Shared
{

Engine::Task<> PetView::ActivePedestal(PedestalColor color)
{
    Engine::Skeleton& figure = *Animator->Figure;
    // Cleared before the wait, so a call that comes during the hiding clip can already step onto
    // the next pedestal.
    if (std::exchange(_isOnPedestal, false))
    {
        // Unless it steps on the next one meanwhile.
        if (co_await Clips->PlayAndWaitAsync(HidePedestal))
            figure.SortingOrder = std::exchange(_order, -1);
        co_return;
    }
    if (color == PedestalColor::None)
        co_return;
    _isOnPedestal = true;
    // After a hiding clip that was cut short the old order is still stored and must be kept. From
    // 5 the pedestal gets 6 and the figure 7; storing that 7 would lift the figure to 9 the next
    // time.
    if (_order == -1)
        _order = figure.SortingOrder;
    figure.SortingOrder = _order + 2;
    RedPedestal->SortingOrder = BluePedestal->SortingOrder = _order + 1;
    RedPedestal->Owner().SetActive(color == PedestalColor::Red);
    BluePedestal->Owner().SetActive(color == PedestalColor::Blue);
    Clips->Play(ShowPedestal);
}

} // namespace Vorsk::Shared
