/*
 * Keeps the player's house in step with the stored profile: the pet in its yard, or a placeholder
 * while there is none, and the bowl dressed to match. Start draws this once and then follows each
 * change of the profile. While UnlockHomeAsync unpacks a new house, _isUnpacking holds those
 * redraws back, and one redraw at its end catches up.
 */
#include "world/yard/OwnHouse.h"

#include "core/storage/Storage.h"
#include "engine/stage/Stage.h"
#include "events/nurture/NurtureBowlView.h"
#include "levels/start/PlayPopupController.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"
#include "people/pets/PetAnimator.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/HomeView.h"
#include "world/yard/WorldGeometryContainer.h"

#include <chrono>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::Online::UserProfile;

void OwnHouse::Start()
{
    ShowOwnPet();
    _playerChanged =
        _with.Player.OnDataUpdated.Connect([this](const UserProfile&) { _tasks.Start(FollowPlayerAsync()); });
}

void OwnHouse::ShowOwnPet()
{
    const UserProfile& player = _with.Profiles.PlayerUserProfile();
    _hasPet = Shared::HasValidPet(&player);
    _with.Geometry.HousePlaceholder->SetActive(!_hasPet);
    if (_hasPet)
        _with.Yard.Init(*player.pet);
    else
        _with.Yard.MoveOut();
    _with.Bowl.Dress(player);
}

// Who signs in late has another pet, or none. The house of one that was just made is about to unpack itself.
Engine::Task<> OwnHouse::FollowPlayerAsync()
{
    // While no pet is shown, the change may be the pet just made. The second gives UnlockHomeAsync
    // time to set _isUnpacking; otherwise the finished house would show before it unpacks.
    if (!_hasPet)
        co_await _with.Stage.Clock.DelayAsync(1s);
    if (!_isUnpacking)
        ShowOwnPet();
}

Engine::Task<> OwnHouse::UnlockHomeAsync()
{
    const auto pet = _with.Profiles.PlayerUserProfile().pet; // another player may sign in meanwhile
    if (!pet)
        co_return;
    _isUnpacking = true;
    const Engine::Ref<Engine::Object> yard = _with.Geometry.Owner();
    // Lowers the flag before redrawing from the profile as it is by then, which covers the changes
    // that FollowPlayerAsync passed over.
    const Shared::DeferredAction moveIn(
        [this, yard]
        {
            _isUnpacking = false;
            if (yard) // the player may have left home
                ShowOwnPet();
        });
    const auto type = pet->type;
    Engine::Object& figure =
        *(type == Shared::Online::PetType::Cat ? _with.Geometry.Cat : _with.Geometry.Dog).Pet;
    // Coloured before the house opens, so that the pet comes out in its own look.
    HomeView::SetPetColorAndPattern(figure, pet->colorId, pet->patternId);
    co_await _with.Stage.Clock.DelayAsync(100ms);
    co_await _with.Sequences.PlayPetHouseUnlocked(*pet);
    figure.Get<Shared::PetAnimator>().TriggerRandomMetaIdle();
}

void OwnHouse::BringPetHome()
{
    if (!_with.SaveLure.IsPlayerPetLured())
        return;
    if (!_with.SaveLure.IsPlayerPetEating()) // or it has been rescued
        _with.SaveLure.TrySavePet(_with.Profiles.PlayerUserProfile(), _with.PlayPopup.CollectMultiplier(1));
    // Reached whether or not there was a save to try.
    _with.Yard.ShowPlayerPet(true);
}

} // namespace Vorsk::World
