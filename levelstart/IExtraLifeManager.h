#pragma once

#include <cstdint>

namespace Vorsk::Shared
{

// The lives that friends have sent and the player hasn't used yet.
class IExtraLifeManager
{
public:
    virtual ~IExtraLifeManager() = default;

    virtual bool CanReceiveExtraLifeFrom(std::int64_t fromUserId) const = 0;
    virtual int SumExtraLives() const = 0;
    // Turns as many into lives as there is room for, and answers how many.
    virtual int ClaimExtraLives() = 0;
};

} // namespace Vorsk::Shared
