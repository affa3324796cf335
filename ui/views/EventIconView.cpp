/*
 * Passes a press of the icon's button on as the icon's own event, and shows the discount badge
 * just for a discount above zero.
 */
#include "ui/views/EventIconView.h"

#include "engine/stage/Object.h"

#include <string>

namespace Vorsk::Shared
{

void BaseEventIconView::OnCreate()
{
    _clicked = iconButton->AddListener([this] { OnClicked.Raise(); });
}

void OfferEventIconView::SetDiscount(int discount)
{
    if (!discountLabel)
        return;
    discountLabel->Content = std::to_string(discount) + "%";
    discountLabel->Owner().Parent()->SetActive(discount > 0);
}

} // namespace Vorsk::Shared
