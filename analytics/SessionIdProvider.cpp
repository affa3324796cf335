/*
 * Hands out the number of the current session and replaces it after a long absence. The number is
 * drawn when it is first asked for, and that first draw raises no event; only NewSession does.
 * Losing the focus notes the time, and gaining it compares.
 */
#include "analytics/SessionIdProvider.h"

#include "core/SharedEngineCallbacks.h"
#include "engine/base/Clock.h"

#include <chrono>
#include <limits>
#include <random>

namespace Vorsk::Shared
{

namespace
{

// Nobody can foresee it, and no two players get the same.
std::int64_t MakeId()
{
    std::random_device random;
    // Starts at 1 because 0 in _sessionId means that none has been drawn yet.
    return std::uniform_int_distribution<std::int64_t>(1, std::numeric_limits<std::int64_t>::max())(random);
}

} // namespace

SessionIdProvider::SessionIdProvider(const Engine::IClock& clock,
                                     const Core::SharedEngineCallbacks& callbacks)
    : _clock(clock)
    , _time(clock.UtcNow())
    , _focusedLost(callbacks.OnFocusedLost.Connect([this] { OnFocusedLost(); }))
    , _focusedGained(callbacks.OnFocusedGained.Connect([this] { OnFocusedGained(); }))
{
}

std::int64_t SessionIdProvider::GetSession()
{
    if (_sessionId == 0)
        _sessionId = MakeId();
    return _sessionId;
}

std::int64_t SessionIdProvider::NewSession()
{
    _sessionId = MakeId();
    // Comes after the new number is stored, since listeners may call GetSession.
    _sessionChanged.Raise(_sessionId);
    return _sessionId;
}

void SessionIdProvider::OnFocusedLost()
{
    _time = _clock.UtcNow();
}

void SessionIdProvider::OnFocusedGained()
{
    // Exactly 900 seconds keep the session, 901 begin a new one.
    if (_clock.UtcNow() - _time > std::chrono::seconds(900))
        NewSession();
}

} // namespace Vorsk::Shared
