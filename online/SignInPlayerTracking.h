#pragma once

#include "analytics/events/PlayerLifecycle.h"
#include "engine/base/Event.h"
#include "online/ISignInService.h"

#include <cstdint>

namespace Vorsk::Shared::Online
{

// Tells the analytics when the player turns out to be another one.
class SignInPlayerTracking
{
public:
    SignInPlayerTracking(ISignInService& signInService, Dorvik::Events::PlayerLifecycle& playerLifecycle)
        : _userChanged(signInService.OnUserIdOverride.Connect([&playerLifecycle](std::int64_t oldUser)
                                                              { playerLifecycle.UserIdChanged2(oldUser); }))
    {
    }

private:
    Engine::Connection _userChanged;
};

} // namespace Vorsk::Shared::Online
