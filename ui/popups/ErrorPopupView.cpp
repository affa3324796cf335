/*
 * Shows an error popup whose text is chosen by the error's type; either button hides it.
 */
#include "ui/popups/ErrorPopupView.h"

#include "engine/stage/Object.h"

#include <boost/describe/enum_to_string.hpp>

namespace Vorsk::Shared
{

void ErrorPopupView::OnCreate()
{
    _popup = Owner().Get<Popup>();
    _clicks = {closeButton->AddListener([this] { Hide(); }), continueButton->AddListener([this] { Hide(); })};
}

void ErrorPopupView::Show(ErrorPopupTypes type, const LocalizationUtil::Arguments& arguments)
{
    _popup->ShowInFront();
    // FriendHasNoPlace asks for Error_FriendHasNoPlace; a value without a described name falls
    // back to Error_UnknownError.
    titleText->Content = _texts->GetSharedString(
        std::string("Error_") + boost::describe::enum_to_string(type, "UnknownError"), arguments);
}

} // namespace Vorsk::Shared
