#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Covers the screen while the store works: shop/ShopLoadingScreen. A store may take hours, so after a while
// the player can go on without it.
class ShopLoadingScreenView : public Engine::Component
{
public:
    Engine::Ref<ButtonView> leaveButton;
    float SecondsBeforeLeaving = 8;

    void Show();
    void Hide();

    // The player doesn't want to wait any longer.
    Engine::Event<> OnLeaveClicked;

    void OnCreate() override;

private:
    Engine::Task<> OfferToLeaveAsync();

    Engine::Connection _clicked;
    Engine::TaskScope _wait;
};
BOOST_DESCRIBE_STRUCT(ShopLoadingScreenView, (), (leaveButton, SecondsBeforeLeaving))

} // namespace Vorsk::Shared
