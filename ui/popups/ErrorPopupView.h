/*
 * Declares the kinds of error that a player can be told of and the view that tells them. The view
 * leaves showing and hiding to the Popup on the same object and sets only the text. Construct has
 * to come before Show, and OnCreate before Show, Hide or IsVisible, since they go through the
 * pointers set there.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "ui/controls/ButtonView.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/Popup.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <array>
#include <cstdint>

namespace Vorsk::Shared
{

enum class ErrorPopupTypes : std::int32_t
{
    UnknownError = 0,
    SomethingWentWrong = 1,
    MissingSocketConnection = 2,
    EndOfContentCantStartError = 3,
    EndOfContentOpensLater = 4, // gets the time until then
    PrizeComesLater = 5,
    FriendHasNoPlace = 6,
    TooManyFriendRequests = 7
};
// The names become part of the text keys in Show, so renaming one changes its key, and one left
// out here gets the text of UnknownError.
BOOST_DESCRIBE_ENUM(ErrorPopupTypes, UnknownError, SomethingWentWrong, MissingSocketConnection,
                    EndOfContentCantStartError, EndOfContentOpensLater, PrizeComesLater, FriendHasNoPlace,
                    TooManyFriendRequests)

// Says what did not work: kit/ErrorPopup.
class ErrorPopupView : public Engine::Component
{
public:
    Engine::Ref<ButtonView> closeButton;
    Engine::Ref<ButtonView> continueButton;
    Engine::Ref<Engine::Text> titleText;

    void Show(ErrorPopupTypes type, const LocalizationUtil::Arguments& arguments = {});
    void Hide() { _popup->Hide(); }
    bool IsVisible() const { return _popup->IsShown(); }

    // Keeps only the address, so the texts must outlive this view.
    void Construct(const LocalizationUtil& texts) { _texts = &texts; }
    void OnCreate() override;

private:
    const LocalizationUtil* _texts = nullptr;
    Engine::Ref<Popup> _popup;
    std::array<Engine::Connection, 2> _clicks;
};
BOOST_DESCRIBE_STRUCT(ErrorPopupView, (), (closeButton, continueButton, titleText))

} // namespace Vorsk::Shared
