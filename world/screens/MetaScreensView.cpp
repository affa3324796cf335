/*
 * Slides home's strip of pages and switches single pages on and off. EnableScreenRange only
 * switches pages on, so those that were passed stay active until DisableAllScreensBut is called.
 */
#include "world/screens/MetaScreensView.h"

#include "engine/stage/Object.h"

#include <algorithm>

namespace Vorsk::World
{

void MetaScreensView::EnableScreenRange(MetaScreenId start, MetaScreenId end)
{
    const auto [first, last] = std::minmax(start, end);
    for (std::size_t page = 0; page < screens.size(); ++page)
    {
        const auto id = static_cast<MetaScreenId>(page);
        screens[page]->TakesTouches = id == end;
        if (first <= id && id <= last)
            screens[page]->Owner().SetActive(true);
    }
}

void MetaScreensView::DisableAllScreensBut(MetaScreenId id)
{
    for (std::size_t page = 0; page < screens.size(); ++page)
        screens[page]->Owner().SetActive(page == static_cast<std::size_t>(id));
}

void MetaScreensView::Move(float pages)
{
    canvasMoveTransform->AnchorMin.x = -pages;
    // Both anchors shift alike, so the strip keeps its width: for -2 they are 2 and 3.
    canvasMoveTransform->AnchorMax.x = 1 - pages;
}

} // namespace Vorsk::World
