#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/JsonNode.h"

#include <compare>
#include <string>
#include <string_view>

namespace Vorsk::Shared
{

// A time as content tables have it: "01.30.00" is an hour and a half, hours without limit. Anything but three
// parts is no time at all.
class SerializableTimeSpan
{
public:
    using Span = Engine::DateTime::Duration;

    SerializableTimeSpan() = default;
    explicit SerializableTimeSpan(Span span);
    // Throws an ArgumentError for a part that is no number.
    explicit SerializableTimeSpan(std::string_view text);

    Span TimeSpan() const { return _span; }
    const std::string& Text() const { return _text; }

    // Tables sort it as a text.
    auto operator<=>(const SerializableTimeSpan& other) const { return _text <=> other._text; }
    bool operator==(const SerializableTimeSpan& other) const { return _text == other._text; }

private:
    std::string _text;
    Span _span{};
};

void WriteJson(std::string& json, const SerializableTimeSpan& span);
void ReadJson(Engine::JsonNode node, SerializableTimeSpan& span);

} // namespace Vorsk::Shared
