/*
 * Turns clicks on tab buttons into one event that carries the tab's index, and shows the tab that
 * its owner then sets.
 */
#include "ui/controls/TabbedView.h"

namespace Vorsk::Shared
{

void TabbedView::OnCreate()
{
    for (const TabbedViewTabData& tab : tabData)
        _clicks.push_back(tab.tabButton->AddListener([this, index = static_cast<int>(_clicks.size())]
                                                     { _onTabClicked.Raise(index); }));
}

// Raises no event, so a click handler may call it. An index outside the row switches every tab off
// and leaves the title as it was.
void TabbedView::SetTab(int index)
{
    int place = 0;
    for (const TabbedViewTabData& tab : tabData)
    {
        const bool isChosen = place++ == index;
        tab.tabOn->SetActive(isChosen);
        tab.tabOff->SetActive(!isChosen);
        tab.tabContent->SetActive(isChosen);
        tab.tabBg->SetSprite(isChosen ? 0 : 1);
        if (isChosen)
            titleTextEvent->String = tab.titleKey;
    }
}

} // namespace Vorsk::Shared
