#pragma once

#include "core/storage/Backend.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "online/SignInRecords.h"
#include "online/SignInSource.h"

#include <cstdint>
#include <string>

namespace Vorsk::Shared::Online
{

// The device's account on the backend.
class ISignInService : public ICurrentUser
{
public:
    virtual bool IsSignedIn() const = 0;
    // The answer to the last login.
    virtual const LoginResponse& Login() const = 0;

    virtual Engine::Task<Result<LoginResponse>> SignIn() = 0;
    // Forgets the login but not the player.
    virtual void SignOut() = 0;
    // Forgets the player until the game starts again.
    virtual void ResetUserId() = 0;

    // Links the account to an identity that the player has elsewhere. -1 while no profile is chosen.
    virtual Engine::Task<Result<BindResponse>> Bind(SignInSource source, std::string token,
                                                    std::int64_t selectedProfile) = 0;

    // Raised after every login: whether the player was unknown before, and whether the account is new.
    Engine::Event<bool, bool> OnNewSignIn;
    // A login has brought another player than the one given here.
    Engine::Event<std::int64_t> OnUserIdOverride;
};

} // namespace Vorsk::Shared::Online
