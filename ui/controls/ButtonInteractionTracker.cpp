/*
 * Reports clicks on the button of the same object: OnCreate listens to its ButtonView, and each
 * click that reaches the regular listeners makes Track send two enum names. A click taken by an
 * override callback is not reported.
 */
#include "ui/controls/ButtonInteractionTracker.h"

#include "engine/stage/Object.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/enum_to_string.hpp>

namespace Vorsk::Shared
{

void ButtonInteractionTracker::OnCreate()
{
    _clicked = Owner().Get<ButtonView>().AddListener([this] { Track(); });
}

void ButtonInteractionTracker::Track()
{
    using boost::describe::enum_to_string;
    // The second argument is what goes out when the value has no described name.
    _metaTracker->UiInteraction(enum_to_string(elementName, "Unknown"),
                                enum_to_string(interaction, "Clicked"));
}

} // namespace Vorsk::Shared
