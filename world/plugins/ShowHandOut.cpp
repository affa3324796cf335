#include "world/plugins/ShowHandOut.h"

#include "core/Debug.h"
#include "core/audio/AudioService.h"
#include "engine/base/WithToken.h"
#include "engine/stage/Stage.h"
#include "events/CollectionManager.h"
#include "events/EndOfContentManager.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventBarView.h"
#include "people/IUserProfileManager.h"
#include "ui/screen/UIUtils.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/yard/HomeView.h"
#include "world/yard/LuredPet.h"
#include "world/yard/YardPets.h"

#include <chrono>
#include <string>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Audio::AudioEvents;
using Shared::Online::EventId;

namespace
{

constexpr float numberSize = 100;

} // namespace

const Shared::ShowGain& ShowHandOut::Gain() const
{
    return _with.Collection.Show();
}

std::optional<std::int64_t> ShowHandOut::Newcomer() const
{
    const Shared::EndOfContentCapture& capture = Gain().Capture;
    return capture.IsCaptured && !capture.IsOwnPet
               ? std::optional(_with.Collection.Level().SaveLureTarget->id) // the list may be empty by now
               : std::nullopt;
}

void ShowHandOut::Prepare(Shared::EventBarView& bar)
{
    _isPrepared = true;
    if (const auto state = _with.Events.GetWorldEventState(EventId::EndOfContent))
        bar.SetBarData(*_with.Events.GetWorldEvent(EventId::EndOfContent),
                       state->Before(IsBarFull() ? 0 : Gain().Points), false, false);
    if (Gain().Capture.IsOwnPet)
        _with.Yard.ShowPlayerPet(false);
    if (const auto& left = Gain().WentHome)
        _with.Pets.SetupViewForCollectedPet(*left);
    const std::optional<std::int64_t> newcomer = Newcomer();
    for (const std::int64_t owner : _with.EndOfContent.CaughtPets())
        if (owner != newcomer)
            _with.Pets.SetupViewForCollectedPet(owner);
}

void ShowHandOut::Finish(Shared::EventBarView& bar)
{
    if (!std::exchange(_isPrepared, false))
        return;
    if (const auto state = _with.Events.GetWorldEventState(EventId::EndOfContent))
        bar.SetBarData(*_with.Events.GetWorldEvent(EventId::EndOfContent), *state, false, false);
    MovePetsAtOnce();
}

Engine::Task<> ShowHandOut::PlayAsync(Shared::EventBarView& bar, Engine::Completion<>& skip)
{
    _isPrepared = false;
    if (!co_await ShowOwnPointAsync(bar, skip))
        co_return MovePetsAtOnce();
    co_await MovePetsAsync();
    if (Gain().Points > 1)
        co_await ShowPointsOfPetsAsync(bar);
    if (const auto place = _with.EndOfContent.GetRankUpPlacement())
        bar.UpdateEndOfContentPlacement(std::to_string(*place), true);
    if (IsBarFull())
        co_return;
    co_await _with.Stage.Clock.DelayAsync(800ms);
    co_await bar.RetractCollectionBar();
}

bool ShowHandOut::IsBarFull() const
{
    const auto state = _with.Events.GetWorldEventState(EventId::EndOfContent);
    return !state || (state->Finished() && !_with.Collection.Rewards().contains(EventId::EndOfContent));
}

std::int32_t ShowHandOut::Total() const
{
    const auto state = _with.Events.GetWorldEventState(EventId::EndOfContent);
    return state ? state->TotalCollected() : 0;
}

Engine::Task<> ShowHandOut::FillBarAsync(Shared::EventBarView& bar, std::int32_t from, std::int32_t to)
{
    if (IsBarFull())
        co_return;
    const Shared::WorldEvent event = *_with.Events.GetWorldEvent(EventId::EndOfContent);
    co_await _with.Effects.UpdateEventBar(bar, event, event.CalculateRewardLevel(from), to);
}

Engine::Task<bool> ShowHandOut::ShowOwnPointAsync(Shared::EventBarView& bar, Engine::Completion<>& skip)
{
    if (Gain().Points == 0 || skip.IsDone())
        co_return false;
    if (!IsBarFull())
        co_await bar.ExtendCollectionBar();
    ShowNumber(1, Shared::GetCorrectResolutionValue(_with.Stage.Screen.Size, -120), 0);
    Engine::Task<> flight = _with.Effects.EventSequence(
        {.Event = *_with.Events.GetWorldEvent(EventId::EndOfContent), .Bar = bar});
    if (!co_await Engine::WithToken(_tasks, std::move(flight), skip))
    {
        _tasks.Start(bar.RetractCollectionBar());
        co_return false;
    }
    const std::int32_t total = Total() - Gain().Points + 1;
    co_await FillBarAsync(bar, total - 1, total);
    co_return true;
}

void ShowHandOut::ShowNumber(std::int32_t number, float height, int delay)
{
    const Engine::Vec3f place = _with.Effects.StartPosition() + Engine::Vec3f{0, height, 0};
    _tasks.Start(_with.Effects.TextSequence(number, numberSize, place, Switcher::GridColor::Pink, 1, delay));
}

Engine::Task<> ShowHandOut::MovePetsAsync()
{
    if (const auto& left = Gain().WentHome)
        co_await _with.Pets.NonPlayerPetLeave(*left);
    if (Gain().Capture.IsOwnPet)
        co_await _with.OwnPet.PlayerPetSavedAnimation();
    else if (Newcomer())
    {
        _with.Audio.PlayEvent(AudioEvents::PetArriveMeta);
        co_await _with.Pets.NonPlayerPetArrivedAnimation(*_with.Collection.Level().SaveLureTarget);
    }
}

void ShowHandOut::MovePetsAtOnce()
{
    if (const auto& left = Gain().WentHome)
        _with.Yard.TriggerPetRunOut(*left);
    if (Gain().Capture.IsOwnPet)
        _with.OwnPet.PlayerPetSavedInstant();
    else if (const auto newcomer = Newcomer())
        _with.Pets.SetupViewForCollectedPet(*newcomer);
}

// All cheer, and the bar goes on with the first point that leaves.
Engine::Task<> ShowHandOut::ShowPointsOfPetsAsync(Shared::EventBarView& bar)
{
    std::vector<std::int64_t> owners = _with.EndOfContent.CaughtPets();
    if (!_with.EndOfContent.IsPlayerPetLured())
        owners.push_back(_with.Profiles.LocalUserId());
    std::erase(owners, _with.Collection.Level().SaveLureTarget->id);
    _with.Audio.PlayEvent(AudioEvents::CurrencySpawn);
    ShowNumber(Gain().Points - 1, 0, 800);
    for (const std::int64_t owner : owners)
    {
        if (!_with.Pets.TryGetViewPositionFromId(owner))
            Debug::LogError("Attempted to fetch position for pet that doesn't have any view! UserId: " +
                            std::to_string(owner));
        _with.Pets.PlayPetHappyAnimation(owner,
                                         [this, bar = Engine::Ref(bar)](std::int64_t id)
                                         {
                                             if (bar)
                                                 FlyPointFrom(id, *bar);
                                         });
    }
    co_await _with.Stage.Clock.DelayAsync(1600ms);
    co_await FillBarAsync(bar, Total() - Gain().Points + 1, Total());
}

void ShowHandOut::FlyPointFrom(std::int64_t petOwner, Shared::EventBarView& bar)
{
    _with.Audio.PlayEvent(AudioEvents::CurrencySpawn);
    _tasks.Start(_with.Effects.EventSequence({.Event = *_with.Events.GetWorldEvent(EventId::EndOfContent),
                                              .Bar = bar,
                                              .Start = _with.Pets.TryGetViewPositionFromId(petOwner)}));
}

} // namespace Vorsk::World
