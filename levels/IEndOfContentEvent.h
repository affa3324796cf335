#pragma once

#include "engine/base/Event.h"

#include <cstdint>
#include <optional>

namespace Vorsk::Shared
{

// The event for those who have played all levels, as far as levels ask about it. It comes in rounds, each
// with stages of its own.
class IEndOfContentEvent
{
public:
    virtual ~IEndOfContentEvent() = default;

    // The player has joined a round, here or on another device.
    Engine::Event<> OnRoundBegan;

    // When the player's instance of the event ends, as a Unix time in milliseconds. Nothing without one.
    virtual std::optional<std::int64_t> EndsAt() const = 0;
    // What the player has won in the round that he has joined, on all his devices. Nothing when it is over.
    virtual std::optional<std::int64_t> Points() const = 0;
};

} // namespace Vorsk::Shared
