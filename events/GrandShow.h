#pragma once

#include "economy/Rewards.h"
#include "online/PlayerMemory.h"

#include <cstdint>
#include <optional>
#include <utility>

namespace Vorsk::Shared
{

class EndOfContentManager;
class ICurrencyInventory;
class UserStatsManager;
class WorldEventManager;

// The player's way through the show after the last level. He enters it once, and joins one round after the
// other; each has its own stages, points and caught pets, and a prize for the first ten places. All of it is
// booked here, before home shows anything.
class GrandShow
{
public:
    struct Parties
    {
        EndOfContentManager& EndOfContent;
        WorldEventManager& Events;
        UserStatsManager& Stats;
        ICurrencyInventory& Inventory;
        const RewardDataController& Payouts;
        const Online::ICurrentUser& User;
    };

    explicit GrandShow(const Parties& parties)
        : _with(parties)
        , _prize(parties.User)
    {
    }

    bool HasEntered() const;
    // False when it doesn't take place.
    bool Enter();
    // There are new levels.
    void Leave();

    // Everybody goes home, and the rewards for points begin anew. Places are counted from 1, and the first
    // ten win a prize.
    void EndRound(std::int64_t place);
    // The last one may have ended on another device.
    void BeginRound();

    struct PlacePrize
    {
        Reward Prize = {};
        std::int32_t Place = 0;
    };
    // What the last round has brought, for whoever shows it. It is in the wallet already.
    std::optional<PlacePrize> TakePrize() { return std::exchange(*_prize, std::nullopt); }

private:
    void StartAnew();
    void PayPlace(std::int64_t place);

    const Parties _with;
    Online::PlayerMemory<std::optional<PlacePrize>> _prize;
};

} // namespace Vorsk::Shared
