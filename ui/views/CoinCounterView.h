#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "ui/controls/AnimatedView.h"
#include "ui/controls/ButtonView.h"
#include "ui/screen/Navigation.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

class ICurrencyInventory;

// The player's coins: kit/CoinCounter. A touch leads to the shop.
class CoinCounterView : public AnimatedView
{
public:
    Engine::Ref<Engine::Rect> iconRect;
    Engine::Ref<Engine::Text> amount;
    Engine::Ref<Engine::Rect> content;
    Engine::Ref<ButtonView> button;

    void UpdateCoinLabel(int label);
    // What is in the wallet, for as long as the connection lives.
    Engine::Connection Follow(const ICurrencyInventory& wallet);
    int GetLastSetAmount() const { return _lastSetAmount; }
    // Where coins fly to.
    Engine::Rect& GetRectIcon() const { return *iconRect; }

    void Construct(IShopController& shopController, INavigation& navigation)
    {
        _shopController = &shopController;
        _navigation = &navigation;
    }
    void OnStart() override;

private:
    IShopController* _shopController = nullptr;
    INavigation* _navigation = nullptr;
    int _lastSetAmount = 0;
    Engine::Connection _clicked;
};
BOOST_DESCRIBE_STRUCT(CoinCounterView, (AnimatedView), (iconRect, amount, content, button))

} // namespace Vorsk::Shared
