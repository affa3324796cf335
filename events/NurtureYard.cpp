/*
 * Runs the pets' yard by the won levels and the period of the Nurture event. Expect foretells what
 * Settle may book, under the same condition in IsOpenFor. When the participation reaches its end
 * the pets expire; EndPeriod renews the part in the event and resets them, and ClosePeriod hands
 * out the guests who have left.
 */
#include "events/NurtureYard.h"

#include "economy/GameToWorldContext.h"
#include "events/WorldEventManager.h"
#include "levels/FeatureUnlockManager.h"
#include "people/AlertManager.h"
#include "people/ExtraLifeManager.h"
#include "people/IUserProfileManager.h"

#include <algorithm>
#include <iterator>

namespace Vorsk::Shared
{

NurtureYard::NurtureYard(SaveLureManager& pets, IExtraLifeManager& extraLives, AlertManager& alerts,
                         const IUserProfileManager& profiles, const IFeatureUnlockManager& features,
                         WorldEventManager& events)
    : _pets(pets)
    , _extraLives(extraLives)
    , _alerts(alerts)
    , _profiles(profiles)
    , _features(features)
    , _events(events)
    , _ended(events.OnParticipationEndReached.Connect(
          [&pets](const EventParticipation& over)
          {
              if (over.WorldEventId == Online::EventId::Nurture)
                  pets.Expire();
          }))
{
}

// The show after the last level has a yard of its own.
bool NurtureYard::IsOpenFor(const GameToWorldContext& level) const
{
    return !level.EndOfContent && _features.HasUnlocked(FeatureId::NurtureEvent, false);
}

PetHomecoming NurtureYard::Expect(const GameToWorldContext& level) const
{
    if (!level.SaveLureTarget || !IsOpenFor(level))
        return {};
    const std::int64_t owner = level.SaveLureTarget->id;
    return {.BringsLife = _extraLives.CanReceiveExtraLifeFrom(owner),
            .IsRevenge = level.PetModeType == Switcher::ZandorModeType::Lure && _pets.IsRevengeTarget(owner)};
}

YardGain NurtureYard::Settle(const GameToWorldContext& level)
{
    YardGain gain;
    if (!IsOpenFor(level))
        return gain;
    // Taken before anything changes, since the golden heart belongs to the level that fills the
    // yard: one that was full before gives false below.
    const bool wasFull = _pets.IsYardFull();
    if (level.SaveLureTarget)
        gain.Captured = _pets.TryCapturePet(*level.SaveLureTarget, level.PetModeType, level.Multiplier);
    // Without a successful capture a portion is fed instead. After a capture its owner may bring a
    // life, and the alert is added if that life was received.
    if (!gain.Captured.Success())
        gain.ProgressedPet = _pets.Progress();
    else if (const std::int64_t owner = gain.Captured.CollectedPet->UserId;
             _extraLives.TryReceiveExtraLife(owner))
    {
        gain.BringsLife = true;
        _alerts.AddAlert(AlertType::LifeGathered, owner, _profiles.LocalUserId());
    }
    gain.GoldenHeartActivated = !wasFull && _pets.IsYardFull();
    return gain;
}

void NurtureYard::EndPeriod()
{
    // Does nothing while the period still runs, so a call too early sends nobody home.
    if (!_events.IsOver(Online::EventId::Nurture))
        return;
    _events.CleanUpEvent(Online::EventId::Nurture);
    _events.TryJoinEvent(Online::EventId::Nurture);
    _events.SaveParticipation();
    _pets.Reset();
}

std::optional<std::vector<std::int64_t>> NurtureYard::ClosePeriod()
{
    const SaveLureData& yard = _pets.CollectedPets();
    if (yard.FormerSavedPets.empty() && yard.FormerLuredPets.empty())
        return std::nullopt;
    std::vector<std::int64_t> thankful;
    // Copied before the guests are forgotten, as yard refers to the pets' own data. If lured pets
    // alone have left, the answer is an empty list, not nullopt.
    std::ranges::transform(yard.FormerSavedPets, std::back_inserter(thankful), &CollectedPet::UserId);
    _pets.ForgetFormerGuests();
    return thankful;
}

} // namespace Vorsk::Shared
