#pragma once

#include "economy/Rewards.h"

#include <cstdint>
#include <optional>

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
        EndOfContentManager& Pets;
        WorldEventManager& Events;
        UserStatsManager& Stats;
        ICurrencyInventory& Inventory;
        const RewardDataController& Rewards;
    };

    explicit GrandShow(const Parties& parties)
        : _with(parties)
    {
    }

    bool HasEntered() const;
    // False when it doesn't take place.
    bool Enter();
    // There are new levels.
    void Leave();

    // Everybody goes home, and the rewards for points begin anew. Answers what the place has won, counted
    // from 1; nothing when it has won nothing.
    std::optional<Reward> EndRound(std::int64_t place);
    // The last one may have ended on another device.
    void BeginRound();

private:
    void StartAnew();
    std::optional<Reward> PayPlace(std::int64_t place);

    const Parties _with;
};

} // namespace Vorsk::Shared
