#pragma once

#include "online/PlayerRecords.h"

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

class IFriendManager;
class LifeManager;

namespace Online
{
class ExtraLifeOnlineOffline;
}

// Lives that friends have given for their pets' rescue. The player holds one of each friend at most, and
// turns them into real ones when he needs them.
class IExtraLifeManager
{
public:
    virtual ~IExtraLifeManager() = default;

    virtual const std::vector<Online::PlayerId>& ExtraLives() const = 0;
    virtual bool TryReceiveExtraLife(std::int64_t fromUserId) = 0;
    virtual bool TryConsumeExtraLife(std::int64_t fromUserId) = 0;
    virtual int SumExtraLives() const = 0;
    // As many as fit, the oldest first. Answers how many.
    virtual int ClaimExtraLives() = 0;
    virtual bool CanReceiveExtraLifeFrom(std::int64_t fromUserId) const = 0;
};

class ExtraLifeManager final : public IExtraLifeManager
{
public:
    ExtraLifeManager(Online::ExtraLifeOnlineOffline& storage, LifeManager& lives,
                     const IFriendManager& friends);

    const std::vector<Online::PlayerId>& ExtraLives() const override;
    bool TryReceiveExtraLife(std::int64_t fromUserId) override;
    bool TryConsumeExtraLife(std::int64_t fromUserId) override;
    int SumExtraLives() const override { return static_cast<int>(ExtraLives().size()); }
    int ClaimExtraLives() override;
    bool CanReceiveExtraLifeFrom(std::int64_t fromUserId) const override;

private:
    Online::ExtraLifeOnlineOffline& _storage;
    LifeManager& _lives;
    const IFriendManager& _friends;
};

} // namespace Vorsk::Shared
