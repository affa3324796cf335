/*
 * Describes one event between two players, as AlertManager stamps it with the time and stores it.
 * BOOST_DESCRIBE lets generic code walk both types by name, so additions must go into the lists
 * below too.
 */
#pragma once

#include "engine/base/DateTime.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

enum class AlertType : std::int32_t
{
    PetSaved = 0,
    PetGrolted = 1,
    PetReturned = 2,
    LifeGathered = 3,
    SocialBooster = 4,
    PetEndOfContent = 5,
    PetGroltedEndOfContent = 6,
    PetSavedEndOfContent = 7,
    PetReturnedEndOfContent = 8,
    GiftReceived = 9,
    AgilityRacePositionChanged = 10,
    EnduranceRacePositionChanged = 11,
    AddedToBurnList = 12
};
BOOST_DESCRIBE_ENUM(AlertType, PetSaved, PetGrolted, PetReturned, LifeGathered, SocialBooster,
                    PetEndOfContent, PetGroltedEndOfContent, PetSavedEndOfContent, PetReturnedEndOfContent,
                    GiftReceived, AgilityRacePositionChanged, EnduranceRacePositionChanged, AddedToBurnList)

// Something that happened between two players.
struct AlertData
{
    // A record that nobody has filled reads as PetSaved, the value 0.
    AlertType type = AlertType::PetSaved;
    Engine::DateTime time = {};
    std::int64_t fromId = 0;
    std::int64_t toId = 0;
    // 0 when AddAlert is called without it.
    std::int64_t extraData = 0;
};
BOOST_DESCRIBE_STRUCT(AlertData, (), (type, time, fromId, toId, extraData))

} // namespace Vorsk::Shared
