#include "world/FirstPetFlow.h"

#include "core/Attempt.h"
#include "core/storage/Storage.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Clip.h"
#include "levels/start/PlayButtonView.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"
#include "people/pets/creator/PetCreatorController.h"
#include "people/pets/creator/Registration.h"
#include "ui/screen/WorldInputToggler.h"
#include "ui/tutorial/ArrowPointerSystem.h"
#include "world/screens/MetaNavigationController.h"
#include "world/yard/HomeScreenController.h"
#include "world/yard/NextLevelButton.h"
#include "world/yard/OwnHouse.h"
#include "world/yard/WorldGeometryContainer.h"

#include <chrono>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::StateLock;

namespace
{

// Goes on when the player leaves home meanwhile.
Engine::Task<> KeepPetAsync(Shared::IUserProfileManager& profiles, Shared::SaveLureManager& pets,
                            Shared::Online::PlayerPet pet)
{
    co_await profiles.SavePet(std::move(pet));
    pets.LoadRemoteTargets();
    profiles.RefreshPlayer();
}

} // namespace

Engine::Task<> FirstPetFlow::ShowPetCreatorAsync()
{
    co_await Attempt(MakePetAsync());
    {
        const auto lock = _with.Input.DisableInput(StateLock::World);
        _with.NextLevel.SetUpPlayButton();
        _with.Home.ToggleHomeUI(true, true, false);
        co_await _with.Stage.Clock.DelayAsync(150ms);
        co_await _with.House.UnlockHome();
        co_await _with.Stage.Clock.DelayAsync(600ms);
        _with.Input.ClearAllStates(); // whatever still locks it, he plays now
    }
    _with.Arrow.ShowArrowPointerOnScreen(_with.PlayButton.Owner(), _with.Camera, {0, -430}, 180);
    // There is nothing to point at on the other pages.
    const Engine::Connection away =
        _with.Navigation.OnNavigationStarted.Connect([&](MetaScreenId) { _with.Arrow.HideArrowPointer(); });
    co_await Shared::AwaitClick(_with.PlayButton);
    _with.Arrow.HideArrowPointer();
}

// In a place of its own, since only new players ever see it. He looks up from one garden, and down into the
// other.
Engine::Task<> FirstPetFlow::MakePetAsync()
{
    if (Shared::HasValidPet(&_with.Player.Data()))
        co_return; // the server has told meanwhile
    const Engine::Ref<Engine::Object> yard = _with.Geometry.Owner();
    co_await yard->Get<Engine::ClipPlayer>().PlayAndWaitAsync("LookUp");
    const Engine::Ref<Engine::Object> workshop = _with.Stage.Instantiate(
        _with.Services.Get<Engine::Assets>().Get<Engine::Template>("people/pets/Workshop"),
        _with.Stage.Root());
    yard->SetActive(false);
    const Shared::DeferredAction goHome(
        [=]
        {
            if (workshop)
                workshop->Destroy();
            if (!yard)
                return;
            yard->SetActive(true);
            yard->Get<Engine::ClipPlayer>().Play("LookDown");
        });
    Engine::Scope services([&](Engine::ContainerBuilder& builder)
                           { Shared::InstallPetCreator(builder, *workshop); },
                           &_with.Services);
    // Until the creator is ready, or the player leaves home before.
    const auto lock = _with.Input.DisableInput(StateLock::PetLock);
    Engine::Completion<> isOver;
    const auto endIfKnown = [&]
    {
        if (Shared::HasValidPet(&_with.Player.Data()))
            isOver.Complete();
    };
    const Engine::Connection remembered =
        _with.Player.OnDataUpdated.Connect([&](const Shared::Online::UserProfile&) { endIfKnown(); });
    endIfKnown(); // since he has looked up
    Engine::TaskScope making;
    making.Start(OfferPetsAsync(services.Get<Shared::PetCreatorController>(), isOver));
    co_await isOver;
    co_await workshop->Get<Engine::ClipPlayer>().PlayAndWaitAsync("Out");
}

Engine::Task<> FirstPetFlow::OfferPetsAsync(Shared::PetCreatorController& creator,
                                            Engine::Completion<>& isOver)
{
    co_await Attempt(ChoosePetAsync(creator));
    isOver.Complete();
}

Engine::Task<> FirstPetFlow::ChoosePetAsync(Shared::PetCreatorController& creator)
{
    const Shared::PetCreatorResult made = co_await creator.CreatePetAsync();
    _with.App.Start(KeepPetAsync(_with.Profiles, _with.SaveLure, *made.PlayerPet));
    co_await _with.Stage.Clock.DelayAsync(250ms); // until the pedestals are gone; the pet is kept by then
}

} // namespace Vorsk::World
