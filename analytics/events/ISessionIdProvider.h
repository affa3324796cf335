#pragma once

#include "engine/base/Event.h"

#include <cstdint>

namespace Vorsk::Dorvik::Client
{

// A session is a stretch of play: what happens in it carries its id, which is never 0.
class ISessionIdProvider
{
public:
    virtual ~ISessionIdProvider() = default;

    // Begins a session when there is none.
    virtual std::int64_t GetSession() = 0;
    virtual std::int64_t NewSession() = 0;

    // Tells the id of each further session.
    const Engine::Event<std::int64_t>& SessionChangeCallback() const { return _sessionChanged; }

protected:
    Engine::Event<std::int64_t> _sessionChanged;
};

} // namespace Vorsk::Dorvik::Client
