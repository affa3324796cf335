#pragma once

#include "engine/base/Clock.h"

#include <algorithm>
#include <chrono>
#include <cstdint>

namespace Vorsk::Dorvik::Client
{

// A bucket of tokens: so many lines a second may be uploaded, after a pause at most a second's worth at once.
class RateLimiter
{
public:
    RateLimiter(const Engine::IClock& clock, std::int32_t tokensPerSecond)
        : TokensPerSecond(tokensPerSecond)
        , _clock(clock)
        , _available(tokensPerSecond)
        , _lastRefill(Now())
    {
    }

    std::int32_t TokensPerSecond;

    bool Peek(std::int64_t tokens)
    {
        if (tokens < 1)
            return true;
        RefillTokens();
        return _available >= tokens;
    }

    bool ShouldThrottle(std::int64_t tokens)
    {
        if (!Peek(tokens))
            return true;
        _available -= std::max<std::int64_t>(tokens, 0);
        return false;
    }

private:
    std::chrono::milliseconds Now() const
    {
        return std::chrono::duration_cast<std::chrono::milliseconds>(_clock.Monotonic());
    }

    // Waits for whole tokens; what has accrued beyond them is lost.
    void RefillTokens()
    {
        const auto now = Now();
        const std::int64_t elapsed = std::min<std::int64_t>((now - _lastRefill).count(), 1000);
        const std::int64_t accrued = elapsed * TokensPerSecond / 1000;
        if (accrued < 1)
            return;
        _available = std::min<std::int64_t>(_available + accrued, TokensPerSecond);
        _lastRefill = now;
    }

    const Engine::IClock& _clock;
    std::int64_t _available;
    std::chrono::milliseconds _lastRefill;
};

} // namespace Vorsk::Dorvik::Client
