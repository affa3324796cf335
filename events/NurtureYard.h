#pragma once

#include "engine/base/Event.h"
#include "people/SaveLureManager.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace Vorsk::Shared
{

class AlertManager;
class IExtraLifeManager;
class IFeatureUnlockManager;
class IUserProfileManager;
class WorldEventManager;
struct GameToWorldContext;

// What a finished meal has credited to the feeding event.
struct CollectData
{
    std::int32_t PreviousRewardLevel = 0;
    std::int32_t CurrentRewardLevel = 0;
    std::int32_t CollectedAmount = 0;
    bool WasFinished = false; // all of the event's rewards had been reached before
};

// What a won level has changed in the yard, for home to show.
struct YardGain
{
    PetCaptureResult Captured = {};
    bool BringsLife = false;                        // from the owner of that pet, a friend
    std::optional<CollectedPet> ProgressedPet = {}; // as it is after its portion
    std::optional<CollectData> Meal = {};           // when that was its last one
    bool GoldenHeartActivated = false;              // the yard is full since this level
};

// What comes along with a pet.
struct PetHomecoming
{
    bool BringsLife = false; // from its owner, a friend
    bool IsRevenge = false;
};

// The yard, where pets eat that won levels have brought. Each won level brings one more, or else gives a
// portion to the pet whose turn it is. All go home when the period of the feeding event ends.
class NurtureYard
{
public:
    NurtureYard(SaveLureManager& pets, IExtraLifeManager& extraLives, AlertManager& alerts,
                const IUserProfileManager& profiles, const IFeatureUnlockManager& features,
                WorldEventManager& events);

    // To tell at the end of the level, before anything is booked.
    PetHomecoming Expect(const GameToWorldContext& level) const;
    // Once for each won level: a second call would feed a second portion.
    YardGain Settle(const GameToWorldContext& level);

    // Once the event's period is over: sends everybody home and begins the next one, in which counts what the
    // player brings.
    void EndPeriod();
    // Answers who thanks the player for the last period, the owners of rescued pets that have eaten. Nothing
    // when nobody has left since it was last asked.
    std::optional<std::vector<std::int64_t>> ClosePeriod();

private:
    bool IsOpenFor(const GameToWorldContext& level) const;

    SaveLureManager& _pets;
    IExtraLifeManager& _extraLives;
    AlertManager& _alerts;
    const IUserProfileManager& _profiles;
    const IFeatureUnlockManager& _features;
    WorldEventManager& _events;
    Engine::Connection _ended;
};

} // namespace Vorsk::Shared
