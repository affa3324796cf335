#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "ui/controls/AnimatedView.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// An icon of the home screen for what runs out.
class BaseEventIconView : public AnimatedView
{
public:
    Engine::Ref<CountdownText> expirationText;
    Engine::Ref<ButtonView> iconButton;

    Engine::Event<> OnClicked;

    void SetExpiration(Engine::DateTime expiration) { expirationText->SetExpireDateTime(expiration); }

    void OnCreate() override;

private:
    Engine::Connection _clicked;
};
BOOST_DESCRIBE_STRUCT(BaseEventIconView, (AnimatedView), (expirationText, iconButton))

// With a badge for the discount.
class OfferEventIconView : public BaseEventIconView
{
public:
    Engine::Ref<Engine::Text> discountLabel; // may be missing

    void SetDiscount(int discount);
};
BOOST_DESCRIBE_STRUCT(OfferEventIconView, (BaseEventIconView), (discountLabel))

} // namespace Vorsk::Shared
