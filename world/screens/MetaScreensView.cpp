#include "world/screens/MetaScreensView.h"

#include <algorithm>

namespace Vorsk::World
{

void MetaScreensView::EnableScreenRange(MetaScreenId start, MetaScreenId end)
{
    const auto [first, last] = std::minmax(static_cast<std::size_t>(start), static_cast<std::size_t>(end));
    for (std::size_t page = first; page <= last; ++page)
        screens[page]->SetActive(true);
}

void MetaScreensView::DisableAllScreensBut(MetaScreenId id)
{
    for (std::size_t page = 0; page < screens.size(); ++page)
        screens[page]->SetActive(page == static_cast<std::size_t>(id));
}

void MetaScreensView::Move(float pages)
{
    canvasMoveTransform->AnchorMin.x = -pages;
    canvasMoveTransform->AnchorMax.x = 1 - pages;
}

} // namespace Vorsk::World
