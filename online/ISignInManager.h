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

// Under this key stands the account that the player has just given up for another, where nobody can find it
// again.
constexpr auto givenUpAccountKey = "GivenUpAccount";

// Links the account to identities that the player has elsewhere, to find it again on another device.
class ISignInManager
{
public:
    virtual ~ISignInManager() = default;

    // Asks the player to sign in there; answers a token for BindAsync.
    virtual Engine::Task<Result<std::string>> SignInAsync(SignInSource source) = 0;
    // -1 while no profile is chosen.
    virtual Engine::Task<Result<BindResponse>> BindAsync(SignInSource source, std::string token,
                                                         std::int64_t selectedProfile) = 0;
    // Only this device forgets the link.
    virtual void SignOut(SignInSource source) = 0;
    virtual const SignInData& GetSignInData() const = 0;

    Engine::Event<> OnSingInDataUpdated;
};

} // namespace Vorsk::Shared::Online
