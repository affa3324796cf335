#include "world/plugins/NurtureWorldPlugin.h"

#include "economy/GameToWorldContext.h"
#include "events/CollectionManager.h"
#include "events/EndOfContentManager.h"
#include "events/NurtureYard.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventBarView.h"
#include "events/nurture/GoldenHeartPopupView.h"
#include "levels/FeatureUnlockManager.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/plugins/ThankYouCardController.h"
#include "world/plugins/WorldPluginManager.h"
#include "world/screens/EventBars.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/WorldUIController.h"
#include "world/unlocks/HomeLessons.h"
#include "world/yard/HomeView.h"
#include "world/yard/LuredPet.h"
#include "world/yard/NurtureVisuals.h"
#include "world/yard/YardPets.h"

#include <algorithm>
#include <chrono>
#include <iterator>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::CollectedPet;
using Shared::FeatureId;
using Shared::GameToWorldContext;
using Shared::Online::EventId;

Engine::Task<> NurtureWorldPlugin::Configure(Shared::Online::PluginConfig)
{
    if (!_with->EndOfContent.IsInEndOfContent() &&
        _with->Features.HasUnlocked(FeatureId::NurtureEvent, false))
    {
        _with->Plugins.RegisterPlugin(EventId::Nurture, *this);
        _with->Feeding.SetNurtureMode();
        SetUpYard();
    }
    else // nobody will celebrate what the last level has brought
        _with->TopArea.ToggleGoldenHeart(_with->SaveLure.IsYardFull(), false, false);
    co_return;
}

const Shared::YardGain& NurtureWorldPlugin::Gain() const
{
    return _with->Collection.Yard();
}

bool NurtureWorldPlugin::TeachesNow() const
{
    return _with->Lessons.IsDue(FeatureId::NurtureEvent);
}

bool NurtureWorldPlugin::HasFed() const
{
    const auto state = _with->Events.GetWorldEventState(EventId::Nurture);
    return state && state->TotalCollected() > 0;
}

// The player's own pet may have been rescued before the first sign-in gave him an id.
std::int64_t NurtureWorldPlugin::OwnerOf(const CollectedPet& pet) const
{
    return pet.UserId == 0 ? _with->Profiles.LocalUserId() : pet.UserId;
}

void NurtureWorldPlugin::SetUpYard()
{
    if (TeachesNow())
    {
        _with->Yard.ShowPlayerPet(false);
        _with->OwnPet.HideGrolter();
        _with->Feeding.HideNurtureBowl();
        return;
    }
    SetUpBowl();
    Start(_with->Feeding.PlayNurture());
    Start(_with->Pets.ShowPetPlatforms(false));
    PlaceGuests();
    const std::vector<std::int64_t> former = FormerGuests();
    for (const std::int64_t owner : former)
        _with->Pets.SetupViewForCollectedPet(owner);
    if (!former.empty())
        Start(_with->Thanks.Preload());
}

std::vector<std::int64_t> NurtureWorldPlugin::FormerGuests() const
{
    const Shared::SaveLureData& yard = _with->SaveLure.CollectedPets();
    std::vector<std::int64_t> owners;
    for (const auto* pets : {&yard.FormerSavedPets, &yard.FormerLuredPets})
        std::ranges::transform(*pets, std::back_inserter(owners), &CollectedPet::UserId);
    return owners;
}

void NurtureWorldPlugin::SetUpBowl()
{
    if (Gain().Captured.Success())
        return; // it is about to come
    if (const auto& fed = Gain().ProgressedPet)
    {
        const int before = fed->RemainingFoodAmount() + 1;
        _with->Feeding.SetNurtureBowlPet(OwnerOf(*fed), before, before);
    }
    else if (const auto eating = _with->SaveLure.GetEatingPet())
        _with->Feeding.SetNurtureBowlPet(OwnerOf(*eating), eating->RemainingFoodAmount(),
                                         eating->RemainingFoodAmount());
}

void NurtureWorldPlugin::PlaceGuests()
{
    const bool isAway = _with->SaveLure.IsPlayerPetLured();
    const bool isEating = _with->SaveLure.IsPlayerPetEating();
    _with->Yard.ShowPlayerPet(!isAway && !isEating);
    if (isAway && !isEating)
        _with->OwnPet.ShowGrolter(_with->SaveLure.GetPlayerPetLuredId(), false);
    else
        _with->OwnPet.HideGrolter();

    const auto& fed = Gain().ProgressedPet;
    const std::int64_t player = _with->Profiles.LocalUserId();
    if (fed && OwnerOf(*fed) == player)
        _with->Feeding.SetHomePetToNurtureStartPoint();
    for (const CollectedPet& pet : _with->SaveLure.CollectedPets().AllPets())
        if (pet.FinishedEating() && OwnerOf(pet) != player && (!fed || fed->UserId != pet.UserId))
            _with->Pets.SetupViewForCollectedPet(pet.UserId);
}

Engine::Task<> NurtureWorldPlugin::OnEventHandout(const GameToWorldContext&, Engine::Completion<>& skip)
{
    if (_with->Features.UnlocksAtCurrentLevel(FeatureId::NurtureEvent))
        _with->Bars.ShowEventIconOnFeatureUnlock(FeatureId::NurtureEvent);
    if (TeachesNow())
        co_return;
    if (const auto& captured = Gain().Captured.CollectedPet)
        co_return co_await WelcomeAsync(*captured, skip);
    const auto& fed = Gain().ProgressedPet;
    if (!fed)
        co_return;
    _with->Feeding.SetNurtureBowlPet(OwnerOf(*fed), fed->RemainingFoodAmount() + 1,
                                     fed->RemainingFoodAmount());
    Start(_with->Feeding.PlayNurture());
    if (const auto& meal = Gain().Meal)
        co_await CreditMealAsync(*meal, skip);
    if (!fed->FinishedEating())
        co_return;
    if (_with->Lessons.IsDue(FeatureId::FirstFeeding))
        co_await ExplainFirstMealAsync();
    Engine::Task<> takesPlace = Run(TakePlaceAsync(*fed));
    if (!skip.IsDone() || Gain().GoldenHeartActivated)
        co_await std::move(takesPlace);
    else
        Start(std::move(takesPlace));
}

Engine::Task<> NurtureWorldPlugin::WelcomeAsync(const CollectedPet& pet, Engine::Completion<>& skip)
{
    _with->Feeding.SetNurtureBowlPet(OwnerOf(pet), 0, pet.RemainingFoodAmount());
    co_await _with->Feeding.PlayNurture(&skip);
    if (Gain().BringsLife)
        Start(_with->Feeding.GatheredHeartAnimation());
    if (Gain().Captured.WasRevenged && !skip.IsDone())
        co_await _with->Pets.ShowRevenge(pet.UserId);
}

// After a skip the summary says how much it was.
Engine::Task<> NurtureWorldPlugin::CreditMealAsync(const Shared::CollectData& meal,
                                                   const Engine::Completion<>& skip)
{
    Shared::EventBarView* bar = _with->Views.QueryEventView(EventId::Nurture);
    const auto event = _with->Events.GetWorldEvent(EventId::Nurture);
    const auto state = _with->Events.GetWorldEventState(EventId::Nurture);
    if (skip.IsDone() || !bar || !event || !state)
        co_return;
    const auto fly = [&]
    {
        return _with->Effects.EventSequence({.Event = *event,
                                             .Bar = *bar,
                                             .Collected = meal.CollectedAmount,
                                             .Start = _with->Feeding.GuestPosition(),
                                             .TextSize = 100.0f,
                                             .Update = {{.PreviousRewardLevel = meal.PreviousRewardLevel,
                                                         .TotalCollected = state->TotalCollected()}}});
    };
    if (meal.WasFinished)
    {
        Start(fly());
        co_return;
    }
    co_await bar->ExtendCollectionBar();
    co_await fly();
    co_await bar->RetractCollectionBar();
}

// Unless the yard had no room for it.
Engine::Task<> NurtureWorldPlugin::TakePlaceAsync(CollectedPet pet)
{
    co_await _with->Feeding.StopNurture();
    const std::int64_t owner = OwnerOf(pet);
    const std::vector<CollectedPet> guests = _with->SaveLure.CollectedPets().AllPets();
    if (owner != _with->Profiles.LocalUserId() &&
        std::ranges::find(guests, pet.UserId, &CollectedPet::UserId) == guests.end())
        co_return;
    co_await _with->Feeding.NurtureTriggerPetRunIn(owner);
    _with->Pets.TriggerPetHappyAnimationAll(owner);
}

Engine::Task<> NurtureWorldPlugin::OnPostEventHandout(const GameToWorldContext& level)
{
    if (TeachesNow())
        co_await TeachAsync();
    else if (_with->Lessons.IsDue(FeatureId::FirstFeeding) && HasFed())
    {
        const Shared::DeferredAction lock = _with->Input.DisableInput(Shared::StateLock::WorldEntry);
        co_await ExplainFirstMealAsync(); // the game was closed before its end
    }
    co_await EndRoundAsync();
    if (!level.Empty)
        SendGuestsHome();
    if (Gain().GoldenHeartActivated && _with->SaveLure.IsYardFull())
        co_await CelebrateFullYardAsync();
}

Engine::Task<> NurtureWorldPlugin::TeachAsync()
{
    const Shared::DeferredAction lock = _with->Input.DisableInput(Shared::StateLock::Tutorial);
    Start(_with->Pets.ShowPetPlatforms(true)); // the bowl comes meanwhile
    const auto& pet = _with->Profiles.PlayerUserProfile().pet;
    co_await _with->Feeding.RunBowlIntro(pet ? pet->type : Shared::Online::PetType::Cat);
    if (const auto eating = _with->SaveLure.GetEatingPet())
    {
        _with->Feeding.SetNurtureBowlPet(OwnerOf(*eating), 0, eating->RemainingFoodAmount());
        Start(_with->Feeding.PlayNurture());
        co_await Clock().DelayAsync(3500ms);
    }
    else
        PlaceGuests();
    co_await _with->Feeding.TriggerNurtureTutorial();
    _with->Lessons.Finish(FeatureId::NurtureEvent);
}

Engine::Task<> NurtureWorldPlugin::ExplainFirstMealAsync()
{
    co_await Clock().DelayAsync(1s);
    co_await _with->Feeding.TriggerNurtureFirstFeedingPopup();
    _with->Lessons.Finish(FeatureId::FirstFeeding);
}

// Who has come since then stays.
Engine::Task<> NurtureWorldPlugin::EndRoundAsync()
{
    const std::vector<std::int64_t> former = FormerGuests();
    const auto thankful = _with->NurtureYard.ClosePeriod();
    if (!thankful)
        co_return;
    co_await _with->Thanks.StartThankYouCardSequence(Shared::UserIdListToProfiles(_with->Profiles, *thankful),
                                                     [&]
                                                     {
                                                         for (const std::int64_t owner : former)
                                                             _with->Yard.TriggerPetRunOut(owner);
                                                     });
}

void NurtureWorldPlugin::SendGuestsHome()
{
    for (const std::int64_t owner : _with->SaveLure.MaybeTriggerCaughtPetReturn(false))
        _with->Yard.TriggerPetRunOut(owner);
}

Engine::Task<> NurtureWorldPlugin::CelebrateFullYardAsync()
{
    const auto round = _with->Events.FindParticipation(EventId::Nurture);
    if (!round || round->SeenPopup)
        co_return _with->TopArea.ToggleGoldenHeart(true, true, false);
    const auto popup = co_await _with->Popups.LoadAsync<Shared::GoldenHeartPopupView>();
    co_await popup->ShowUntilTakenAsync(round->End);
    popup->HideAndHandOutReward();
    _with->Events.SeenPopup(EventId::Nurture);
    co_await Clock().DelayAsync(500ms);
    if (_with->SaveLure.IsYardFull()) // midnight may have passed, or a pet have left
        _with->TopArea.ToggleGoldenHeart(true, true, true);
}

} // namespace Vorsk::World
