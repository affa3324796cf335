/*
 * Holds the controls of one event's panel and writes mainDescription into descriptionText whenever
 * OnShow runs. Both hooks are virtual, so a subclass that overrides OnShow has to call this one or
 * set the text itself.
 */
#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Localization.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// What one event says in the popup in which players join it: events/Join...
class GenericEventPanelView : public Engine::Component
{
public:
    Engine::Ref<ButtonView> joinButton;
    Engine::Ref<ButtonView> closeButton;
    Engine::Ref<Engine::LocalizedText> descriptionText;
    Engine::Ref<Engine::LocalizedText> smallDescriptionText; // may be missing
    Engine::Ref<CountdownText> countdownText;
    Engine::LocalizedString mainDescription;

    // Uses descriptionText without a check, so unlike smallDescriptionText it has to be set.
    virtual void OnShow() { descriptionText->String = mainDescription; }
    virtual void OnHide() {}
};
BOOST_DESCRIBE_STRUCT(GenericEventPanelView, (),
                      (joinButton, closeButton, descriptionText, smallDescriptionText, countdownText,
                       mainDescription))

} // namespace Vorsk::Shared
