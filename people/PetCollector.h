#pragma once

namespace Vorsk::Shared
{

class AlertManager;
class IExtraLifeManager;
class IUserProfileManager;
class SaveLureManager;

// What comes along with a pet.
struct PetHomecoming
{
    bool BringsLife = false; // from its owner, a friend
    bool IsRevenge = false;
};

// A won level brings home the pet that it was about, and a life if its owner is a friend, or feeds one that
// is here.
class PetCollector
{
public:
    PetCollector(SaveLureManager& pets, IExtraLifeManager& extraLives, AlertManager& alerts,
                 const IUserProfileManager& profiles)
        : _pets(pets)
        , _extraLives(extraLives)
        , _alerts(alerts)
        , _profiles(profiles)
    {
    }

    PetHomecoming Collect();

private:
    SaveLureManager& _pets;
    IExtraLifeManager& _extraLives;
    AlertManager& _alerts;
    const IUserProfileManager& _profiles;
};

} // namespace Vorsk::Shared
