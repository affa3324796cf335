#include "people/pets/PetView.h"

#include <utility>

namespace Vorsk::Shared
{

Engine::Task<> PetView::ActivePedestal(PedestalColor color)
{
    Engine::Skeleton& figure = *Animator->Figure;
    if (std::exchange(_isOnPedestal, false))
    {
        co_await Clips->PlayAndWaitAsync(HidePedestal);
        figure.SortingOrder = _order;
        co_return;
    }
    if (color == PedestalColor::None)
        co_return;
    _isOnPedestal = true;
    _order = figure.SortingOrder;
    figure.SortingOrder = _order + 2;
    RedPedestal->SortingOrder = BluePedestal->SortingOrder = _order + 1;
    RedPedestal->Owner().SetActive(color == PedestalColor::Red);
    BluePedestal->Owner().SetActive(color == PedestalColor::Blue);
    Clips->Play(ShowPedestal);
}

} // namespace Vorsk::Shared
