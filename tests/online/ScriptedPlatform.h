/*
 * One object plays Google, Apple and Facebook: the SignInAsync without arguments overrides that of
 * both Google and Apple. Each sign-in waits for Answer and so does not end until a test completes
 * it.
 */
#pragma once

#include "engine/base/Completion.h"
#include "engine/base/PlatformSignIn.h"

#include <string>

namespace Vorsk::Shared::Online
{

// The player answers each platform as the test has set it.
struct ScriptedPlatform final : Engine::IGoogleSignIn, Engine::IAppleSignIn, Engine::IFacebookSignIn
{
    Engine::Task<Engine::SignInAnswer> SignInAsync() override { co_return co_await Answer; }

    bool IsInitialised() const override { return IsReady; }
    Engine::Task<> InitialiseAsync() override
    {
        // The task ends either way; a test makes the platform fail by leaving IsReady false.
        IsReady = CanInitialise;
        co_return;
    }
    void ActivateApp() override { Calls += "active "; }
    Engine::Task<Engine::SignInAnswer> SignInAsync(std::string permission) override
    {
        Calls += permission;
        co_return co_await Answer;
    }

    Engine::Completion<Engine::SignInAnswer> Answer;
    bool IsReady = false;
    bool CanInitialise = true;
    std::string Calls;
};

} // namespace Vorsk::Shared::Online
