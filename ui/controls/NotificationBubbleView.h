#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"

#include <boost/describe/class.hpp>

#include <string>

namespace Vorsk::Shared
{

// How much waits for the player behind a button: kit/Badge.
class NotificationBubbleView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> _amount;

    // It is there only while something waits.
    void SetAmount(int amount)
    {
        Owner().SetActive(amount > 0);
        _amount->Content = std::to_string(amount);
    }
};
BOOST_DESCRIBE_STRUCT(NotificationBubbleView, (), (_amount))

} // namespace Vorsk::Shared
