/*
 * Switches one status popup between its content for signing in and for signing out. Both public
 * calls go through Toggle, which keeps exactly one of the two roots active, and signing out also
 * fills in the name of the account's source.
 */
#pragma once

#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Localization.h"
#include "online/SignInSource.h"
#include "ui/popups/StatusPopupView.h"

#include <boost/describe/class.hpp>

#include <string>

namespace Vorsk::World
{

// Says that the player has signed in or out: settings/SignInStatus.
class SignInStatusPopupView : public Shared::StatusPopupView
{
public:
    Engine::Ref<Engine::Object> signedInContentRoot;
    Engine::Ref<Engine::Object> signedOutContentRoot;
    Engine::Ref<Engine::LocalizedText> signedOutText;

    void ToggleSignedIn() { Toggle(true); }
    void ToggleSignedOut(Shared::Online::SignInSource source)
    {
        Toggle(false);
        // Set anew at each sign-out, so that a popup used before does not show the name of an
        // earlier source.
        signedOutText->String = {"Meta", "SignIn_BeenSignedOut", {std::string(NamesOf(source).Text)}};
    }

private:
    void Toggle(bool isSignedIn)
    {
        signedInContentRoot->SetActive(isSignedIn);
        signedOutContentRoot->SetActive(!isSignedIn);
    }
};
BOOST_DESCRIBE_STRUCT(SignInStatusPopupView, (Shared::StatusPopupView),
                      (signedInContentRoot, signedOutContentRoot, signedOutText))

} // namespace Vorsk::World
