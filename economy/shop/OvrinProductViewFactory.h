#pragma once

#include "economy/store/ProductCatalogue.h"
#include "engine/base/DateTime.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Template.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

#include <optional>
#include <string>

namespace Vorsk::Shared
{

class LocalizationUtil;
class OvrinIAPManager;
class OvrinProductView;

// The cards of the shop: content/lookups/ShopCards.json.
struct OvrinProductViewHolder
{
    Engine::Asset<Engine::Template> large;
    Engine::Asset<Engine::Template> small;
    Engine::Asset<Engine::Template> largeSpecial;
    Engine::Asset<Engine::Template> largePermanentSpecial;
};
BOOST_DESCRIBE_STRUCT(OvrinProductViewHolder, (), (large, small, largeSpecial, largePermanentSpecial))

// Makes and fills the cards of products.
class OvrinProductViewFactory
{
public:
    OvrinProductViewFactory(const OvrinIAPManager& iapManager, const OvrinProductViewHolder& cards,
                            const UISpriteLookup& sprites, const LocalizationUtil& texts)
        : _iapManager(iapManager)
        , _cards(cards)
        , _icons(sprites)
        , _texts(texts)
    {
    }

    // Null for a product that no card can hold. Offers run out.
    OvrinProductView* Create(const OvrinProduct& product, std::optional<Engine::DateTime> offerExpiration,
                             Engine::Object& parent) const;
    void FillView(OvrinProductView& view, const OvrinProduct& product) const;
    void FillViewWithoutItems(OvrinProductView& view, const OvrinProduct& product) const;

    // As the store writes it; empty when it doesn't sell the product.
    std::string GetPriceText(const OvrinProduct& product) const;
    std::string GetName(const OvrinProduct& product) const;
    const RewardIconFactory& Icons() const { return _icons; }

private:
    void FillItems(OvrinProductView& view, const OvrinProduct& product) const;

    const OvrinIAPManager& _iapManager;
    const OvrinProductViewHolder& _cards;
    RewardIconFactory _icons;
    const LocalizationUtil& _texts;
};

// The first coins of a product, or 0.
int CoinsOf(const OvrinProduct& product);

} // namespace Vorsk::Shared
