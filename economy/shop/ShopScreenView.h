#pragma once

#include "economy/store/ProductCatalogue.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/interface/ScrollView.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <map>
#include <optional>

namespace Vorsk::Shared
{

class OvrinProductView;
class OvrinProductViewFactory;

// The products with their prices. A scene may have one as a page.
class ShopScreenView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> container;
    Engine::Ref<ButtonView> closeButton; // may be missing
    Engine::Ref<Engine::ScrollView> scrollRect;
    Engine::Asset<Engine::Template> row;    // for cards that stand side by side
    Engine::Ref<Engine::Object> closedText; // while nothing is sold

    Engine::Event<const OvrinProduct&> OnBuyClicked;

    // From the top.
    virtual void Show();
    virtual void Hide();

    bool Populated() const { return !_productViews.empty(); }
    void AddProductView(const OvrinProduct& product, std::optional<Engine::DateTime> offerExpiration);
    void RemoveProductView(const OvrinProduct& product);

    void Construct(const OvrinProductViewFactory& factory) { _factory = &factory; }
    void OnCreate() override;

private:
    struct Card
    {
        Engine::Ref<OvrinProductView> View;
        Engine::Connection Clicked;
    };

    Engine::Object& FindRow(int cardsInRow);

    const OvrinProductViewFactory* _factory = nullptr;
    std::map<OvrinProductId, Card> _productViews;
    Engine::Connection _closed;
};
BOOST_DESCRIBE_STRUCT(ShopScreenView, (), (container, closeButton, scrollRect, row, closedText))

// Lies over whatever is open: shop/ShopPopup.
class ShopScreenPopupView : public ShopScreenView
{
public:
    void Show() override;
    void Hide() override;

    void Construct(const OvrinProductViewFactory& factory) { ShopScreenView::Construct(factory); }
};
BOOST_DESCRIBE_STRUCT(ShopScreenPopupView, (ShopScreenView), ())

} // namespace Vorsk::Shared
