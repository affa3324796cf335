#pragma once

#include "events/EventIdExtensions.h"
#include "events/OnlineEventRecords.h"

#include <cstdint>
#include <map>

namespace Vorsk::Shared
{

struct RaceOffer
{
    static constexpr std::int32_t LastStage = 3;

    std::int32_t Levels = 0; // to win
    std::int32_t Stage = 1;  // counted from 1
};

// What the screens of the races know of the offers that run.
class RaceOffers
{
public:
    void Store(Online::EventId race, const OnlineEventInfo& offer)
    {
        _offers[race] = {offer.numberOfLevels, offer.tier + 1};
    }
    RaceOffer Of(Online::EventId race) const
    {
        const auto found = _offers.find(race);
        return found == _offers.end() ? RaceOffer{UsualRaceLength(race)} : found->second;
    }

private:
    std::map<Online::EventId, RaceOffer> _offers;
};

} // namespace Vorsk::Shared
