#pragma once

#include "levels/FeatureId.h"
#include "online/EventId.h"

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

// The feature that opens an event. None where nothing has to be opened.
FeatureId ToFeatureId(Online::EventId event);
// How many levels win a race unless the server says something else. 0 for what is no race.
std::int32_t UsualRaceLength(Online::EventId event);
// Each counts won levels.
std::vector<Online::EventId> Races();

} // namespace Vorsk::Shared
