#include "people/PetCollector.h"

#include "people/AlertManager.h"
#include "people/ExtraLifeManager.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"

#include <cstdint>

namespace Vorsk::Shared
{

PetHomecoming PetCollector::Collect()
{
    const PetCaptureResult captured = _pets.TryCapturePet();
    if (!captured.Success())
    {
        const auto meal = _pets.Progress(); // goes on by itself
        return {};
    }
    const std::int64_t owner = captured.CollectedPet->UserId;
    const bool bringsLife = _extraLives.TryReceiveExtraLife(owner);
    if (bringsLife)
        _alerts.AddAlert(AlertType::LifeGathered, owner, _profiles.LocalUserId());
    return {.BringsLife = bringsLife, .IsRevenge = captured.WasRevenged};
}

} // namespace Vorsk::Shared
