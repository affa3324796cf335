#pragma once

#include "economy/shop/ShopLoadingScreenView.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "ui/popups/StatusPopupView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// How purchases go: shop/ShopStatus.
class ShopScreenStatusPopupHolder : public Engine::Component
{
public:
    Engine::Ref<ShopLoadingScreenView> loadingView;
    Engine::Ref<StatusPopupView> successView;
    Engine::Ref<StatusPopupView> failView;
    Engine::Ref<StatusPopupView> pendingView; // the store hasn't answered yet
};
BOOST_DESCRIBE_STRUCT(ShopScreenStatusPopupHolder, (), (loadingView, successView, failView, pendingView))

} // namespace Vorsk::Shared
