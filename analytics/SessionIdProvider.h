#pragma once

#include "analytics/events/ISessionIdProvider.h"
#include "engine/base/DateTime.h"

#include <cstdint>

namespace Engine
{
struct IClock;
}

namespace Vorsk::Shared
{

// Who comes back to the game after more than a quarter of an hour begins a new session, and so does every
// run.
class SessionIdProvider final : public Dorvik::Client::ISessionIdProvider
{
public:
    explicit SessionIdProvider(const Engine::IClock& clock);

    std::int64_t GetSession() override;
    std::int64_t NewSession() override;

    // The application tells when the player looks away from the game, and when they look at it again.
    void OnFocusedLost();
    void OnFocusedGained();

private:
    const Engine::IClock& _clock;
    Engine::DateTime _time; // of the last look away
    std::int64_t _sessionId = 0;
};

} // namespace Vorsk::Shared
