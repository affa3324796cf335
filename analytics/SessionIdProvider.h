#pragma once

#include "analytics/events/ISessionIdProvider.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"

#include <cstdint>

namespace Engine
{
struct IClock;
}

namespace Vorsk::Core
{
struct SharedEngineCallbacks;
}

namespace Vorsk::Shared
{

// Who comes back to the game after more than a quarter of an hour begins a new session, and so does every
// run.
class SessionIdProvider final : public Dorvik::Client::ISessionIdProvider
{
public:
    SessionIdProvider(const Engine::IClock& clock, const Core::SharedEngineCallbacks& callbacks);

    std::int64_t GetSession() override;
    std::int64_t NewSession() override;

private:
    void OnFocusedLost();
    void OnFocusedGained();

    const Engine::IClock& _clock;
    Engine::DateTime _time; // of the last look away
    std::int64_t _sessionId = 0;
    Engine::Connection _focusedLost;
    Engine::Connection _focusedGained;
};

} // namespace Vorsk::Shared
