#include "world/HomePet.h"

#include "analytics/TutorialFunnelManager.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "core/storage/Storage.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "levels/FeatureUnlockManager.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"
#include "people/pets/PetFactory.h"
#include "people/pets/creator/PetCreatorController.h"
#include "people/pets/creator/Registration.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/HomeView.h"

#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;
using Online::PetType;

namespace
{

// Goes on when the player leaves home meanwhile.
Engine::Task<> KeepAsync(Engine::Scope& app, Online::PlayerPet pet)
{
    auto& profiles = app.Get<IUserProfileManager>();
    co_await profiles.SavePet(std::move(pet));
    app.Get<SaveLureManager>().LoadRemoteTargets();
    profiles.RefreshPlayer();
}

} // namespace

HomePet::HomePet(Engine::Scope& app, HomeView& view)
    : _app(app)
    , _view(view)
{
}

void HomePet::Start()
{
    const Online::UserProfile& player = _app.Get<IUserProfileManager>().PlayerUserProfile();
    if (HasValidPet(&player))
        Show(*player.pet);
    else if (_app.Get<IFeatureUnlockManager>().HasUnlocked(FeatureId::Pet, false))
        _tasks.Start(MakeAsync());
    _updated = _app.Get<IMutableStorage<Online::UserProfile>>().OnDataUpdated.Connect(
        [this](const Online::UserProfile& known) { Follow(known); });
}

// The server may know another pet than this device, also while the player is making one, or another player
// has signed in.
void HomePet::Follow(const Online::UserProfile& player)
{
    const bool isMaking = !_tasks.IsEmpty();
    if (Engine::RecordsEqual(player.pet, _pet) || (isMaking && (_pet || !HasValidPet(&player))))
        return;
    _tasks.End();
    if (_figure)
        _figure->Destroy();
    _pet.reset();
    if (HasValidPet(&player))
        Show(*player.pet);
}

Engine::Task<> HomePet::MakeAsync()
{
    _app.Get<TutorialFunnelManager>().TutorialFunnel(TutorialFunnelSteps::PetCreatorStart);
    const Online::PlayerPet pet = co_await ChooseAsync();
    if (PetAnimator* figure = Show(pet))
        co_await ComeRunningAsync(*figure);
}

Engine::Task<Online::PlayerPet> HomePet::ChooseAsync()
{
    auto& stage = _app.Get<Engine::Stage>();
    const Engine::Ref<Engine::Object> home = _view.Owner();
    const Engine::Ref<Engine::Object> place = stage.Instantiate(
        _app.Get<Engine::Assets>().Get<Engine::Template>("people/pets/Workshop"), stage.Root());
    home->SetActive(false);
    const DeferredAction goHome(
        [=]
        {
            if (place)
                place->Destroy();
            if (home)
                home->SetActive(true);
        });
    Engine::Scope workshop(
        [&](Engine::ContainerBuilder& builder)
        {
            builder.Single<LazyPrefabLoader>();
            builder.Single<WorldInputToggler>();
            InstallPetCreator(builder, *place);
        },
        &_app);
    // Until the creator is ready, or the player leaves home before.
    const auto lock = workshop.Get<WorldInputToggler>().DisableInput(StateLock::PetLock);
    const PetCreatorResult made = co_await workshop.Get<PetCreatorController>().CreatePetAsync();
    // The server may have remembered the pet of a player who is back on a new device.
    const Online::UserProfile& player = _app.Get<IUserProfileManager>().PlayerUserProfile();
    const bool isBack = HasValidPet(&player);
    const Online::PlayerPet pet = isBack ? *player.pet : *made.PlayerPet;
    if (!isBack)
        _app.Get<Engine::TaskScope>().Start(KeepAsync(_app, pet));
    co_await stage.Clock.DelayAsync(500ms); // until the pedestals are gone
    co_return pet;
}

Engine::Task<> HomePet::ComeRunningAsync(PetAnimator& pet)
{
    constexpr float speed = 311; // at which its feet don't slide
    constexpr float seconds = 2;
    Engine::Object& place = _view.Pet->Owner();
    const float home = place.LocalPosition.x;
    place.LocalPosition.x -= speed * seconds;
    _view.Pet->SetEnabled(false); // it has no time for the player yet
    pet.SetTrigger(PetAnimationTrigger::Run);
    _app.Get<Audio::IAudioService>().PlayEvent(Audio::AudioEvents::PetArriveMeta);
    co_await Engine::MoveXTo(place, home, seconds).Ease(Engine::Ease::Linear);
    _view.Pet->SetEnabled(true);
    pet.TriggerRandomMetaIdle();
    pet.BeGladOnce();
}

PetAnimator* HomePet::Show(const Online::PlayerPet& pet)
{
    Engine::Object* figure = _app.Get<PetFactory>().GetUIPet(pet, _view.Pet->Owner());
    if (!figure)
        return nullptr;
    _pet = pet;
    _figure = *figure;
    figure->Get<Engine::Rect>().Stretch();
    auto& animator = figure->Get<PetAnimator>();
    animator.TriggerRandomMetaIdle();
    _touched = _view.Pet->PetClicked.Connect(
        [this, &animator, type = pet.type](PetType)
        {
            _app.Get<Core::VorskHaptics>().LightHaptic();
            _app.Get<Audio::IAudioService>().PlayEvent(type == PetType::Cat
                                                           ? Audio::AudioEvents::PetSelectedHomeCat
                                                           : Audio::AudioEvents::PetSelectedHomeDog);
            animator.BeGladOnce();
        });
    return &animator;
}

} // namespace Vorsk::Shared
