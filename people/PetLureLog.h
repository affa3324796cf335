#pragma once

#include "analytics/events/Meta.h"
#include "core/DateTimeProvider.h"
#include "core/storage/Storage.h"
#include "people/AlertManager.h"
#include "people/IUserProfileManager.h"
#include "people/UserStatsManager.h"

#include <cstdint>

namespace Vorsk::Shared
{

// Notes who has lured away the player's own pet: in the record of the yard or in that of the show after the
// last level, in the statistics and in the news.
struct PetLureLog
{
    UserStatsManager& Stats;
    AlertManager& Alerts;
    const IUserProfileManager& Profiles;
    Dorvik::Events::Meta& Tracking;
    const Core::IDateTimeProvider& Dates;

    template <class Record>
    void Write(IMutableStorage<Record>& record, std::int64_t lurer, AlertType news) const
    {
        Record& pets = record.Data();
        pets.PlayerPetLured = true;
        pets.PlayerPetLureTime = Dates.UtcNow();
        pets.PlayerPetLuredId = lurer;
        record.Save();
        Stats.IncrementPlayerStat(Online::Statistic::OwnPetLured, 1);
        Alerts.AddAlert(news, lurer, Profiles.LocalUserId());
        Tracking.SocialPetGrolted(lurer);
    }
};

} // namespace Vorsk::Shared
