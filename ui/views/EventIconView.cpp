#include "ui/views/EventIconView.h"

#include "engine/stage/Object.h"

#include <string>

namespace Vorsk::Shared
{

void BaseEventIconView::OnCreate()
{
    _clicked = iconButton->AddListener([this] { OnClicked.Raise(); });
}

Engine::Task<> BaseEventIconView::Show(bool animate)
{
    animator->Stop();
    Owner().SetActive(true);
    if (animate)
        co_await animator->PlayAndWaitAsync(inClip);
}

Engine::Task<> BaseEventIconView::Hide(bool animate)
{
    animator->Stop();
    // Shown again meanwhile, it stays.
    if (!animate || co_await Run(animator->PlayAndWaitAsync(outClip)))
        Owner().SetActive(false);
}

void OfferEventIconView::SetDiscount(int discount)
{
    if (!discountLabel)
        return;
    discountLabel->Content = std::to_string(discount) + "%";
    discountLabel->Owner().Parent()->SetActive(discount > 0);
}

} // namespace Vorsk::Shared
