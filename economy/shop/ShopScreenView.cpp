#include "economy/shop/ShopScreenView.h"

#include "economy/shop/OvrinProductView.h"
#include "economy/shop/OvrinProductViewFactory.h"
#include "engine/stage/Stage.h"
#include "ui/popups/Popup.h"

namespace Vorsk::Shared
{

void ShopScreenView::OnCreate()
{
    if (closeButton)
        _closed = closeButton->AddListener([this] { Hide(); });
}

void ShopScreenView::Show()
{
    scrollRect->SetPosition({0, 1});
    closedText->SetActive(!Populated());
    Owner().SetActive(true);
}

void ShopScreenView::Hide()
{
    Owner().SetActive(false);
}

void ShopScreenView::AddProductView(const OvrinProduct& product,
                                    std::optional<Engine::DateTime> offerExpiration)
{
    OvrinProductView* view = _factory->Create(product, offerExpiration, *container);
    if (!view)
        return;
    const auto [card, isNew] = _productViews.try_emplace(product.Id);
    if (!isNew)
    {
        view->Owner().Destroy();
        throw Engine::ArgumentError("The shop has this product already.");
    }
    if (offerExpiration)
        view->SetOfferExpiration(*offerExpiration);
    if (view->CardsInRow > 1)
        view->Owner().SetParent(FindRow(view->CardsInRow), Engine::Keep::Local);
    card->second = {*view, view->OnBuyClicked.Connect([this, &product] { OnBuyClicked.Raise(product); })};
    closedText->SetActive(false);
}

// The last one that has room, or a new one.
Engine::Object& ShopScreenView::FindRow(int cardsInRow)
{
    // The card itself is still the last.
    const auto cards = container->Children();
    if (cards.size() > 1)
        if (Engine::Object& last = *cards[cards.size() - 2];
            !last.Find<OvrinProductView>() && static_cast<int>(last.Children().size()) < cardsInRow)
            return last;
    return Stage().Instantiate(row, *container);
}

void ShopScreenView::RemoveProductView(const OvrinProduct& product)
{
    const auto card = _productViews.find(product.Id);
    if (card == _productViews.end())
        return;
    card->second.View->Owner().Destroy();
    _productViews.erase(card);
}

void ShopScreenPopupView::Show()
{
    Owner().Get<Popup>().Show(); // first, or it takes itself for one that hasn't gone yet
    ShopScreenView::Show();
}

void ShopScreenPopupView::Hide()
{
    Owner().Get<Popup>().Hide();
}

} // namespace Vorsk::Shared
