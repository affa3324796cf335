#pragma once

#include <cstdint>
#include <optional>

namespace Vorsk::Shared
{

// The event for those who have played all levels, as far as levels ask about it.
class IEndOfContentEvent
{
public:
    virtual ~IEndOfContentEvent() = default;

    // When the player's instance of the event ends, as a Unix time in milliseconds. Nothing without one.
    virtual std::optional<std::int64_t> EndsAt() const = 0;
};

} // namespace Vorsk::Shared
