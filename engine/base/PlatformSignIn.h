#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <string>

// Sign-in with an identity that the player has with somebody else.
namespace Engine
{

struct SignInAnswer
{
    std::string Token = {};
    std::string Error = {}; // empty when the player has signed in
};

class IGoogleSignIn
{
public:
    virtual ~IGoogleSignIn() = default;
    virtual Task<SignInAnswer> SignInAsync() = 0;
};

class IAppleSignIn
{
public:
    virtual ~IAppleSignIn() = default;
    // Asks for the full name and the e-mail address.
    virtual Task<SignInAnswer> SignInAsync() = 0;
};

class IFacebookSignIn
{
public:
    virtual ~IFacebookSignIn() = default;

    virtual bool IsInitialised() const = 0;
    virtual Task<> InitialiseAsync() = 0;
    virtual void ActivateApp() = 0;
    // The answer has no token when the player has not signed in after all.
    virtual Task<SignInAnswer> SignInAsync(std::string permission) = 0;

    // Its own screen now covers the game, or no longer does.
    Event<bool> OnGameHidden;
};

// Null stands for what the platform doesn't offer. A desktop offers none.
struct PlatformSignIn
{
    IGoogleSignIn* Google = nullptr;
    IAppleSignIn* Apple = nullptr;
    IFacebookSignIn* Facebook = nullptr;

    bool IsOffered() const { return Google || Apple || Facebook; }
};

} // namespace Engine
