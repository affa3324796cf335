#pragma once

#include "analytics/client/RawEvent.h"

#include <cstdint>
#include <optional>
#include <string>

// What the senders read of an event from the journal. A field that is missing, or of another type, is
// nothing.
namespace Vorsk::Shared::ReportedEvent
{

// Those that outside services hear of.
enum Id : std::int64_t
{
    UiInteraction = 12,
    TutorialFunnel = 13,
    LevelStart2 = 19,
    PurchaseCompleted = 25,
    LevelEnd2 = 27
};

// The step at which the tutorial counts as done.
inline constexpr std::int64_t LastTutorialStep = 1500;

inline std::optional<std::string> Text(const Dorvik::Client::RawEvent& event, const char* field)
{
    const auto found = event.arg.find(field);
    return found == event.arg.end() ? std::nullopt : TextOf(found->second);
}

template <class T = std::int64_t>
std::optional<T> Number(const Dorvik::Client::RawEvent& event, const char* field)
{
    const auto found = event.arg.find(field);
    const T* const number = found == event.arg.end() ? nullptr : std::get_if<T>(&found->second);
    return number ? std::optional(*number) : std::nullopt;
}

} // namespace Vorsk::Shared::ReportedEvent
