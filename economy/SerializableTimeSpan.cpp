#include "economy/SerializableTimeSpan.h"

#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "engine/base/ParseNumber.h"

#include <chrono>
#include <cstdint>
#include <cstdio>
#include <vector>

namespace Vorsk::Shared
{

namespace
{

using std::chrono::hours;
using std::chrono::minutes;
using std::chrono::seconds;

SerializableTimeSpan::Span Parse(std::string_view text)
{
    std::vector<std::string_view> parts;
    for (std::size_t start = 0; start <= text.size();)
    {
        const std::size_t end = std::min(text.find('.', start), text.size());
        parts.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    if (parts.size() != 3)
        return {};
    const auto number = [&](std::size_t part)
    {
        if (const auto value = Engine::ParseNumber<std::int64_t>(parts[part]))
            return *value;
        throw Engine::ArgumentError("\"" + std::string(text) + "\" is no time");
    };
    return hours(number(0)) + minutes(number(1)) + seconds(number(2));
}

std::string Format(SerializableTimeSpan::Span span)
{
    const std::int64_t total = std::max<std::int64_t>(std::chrono::duration_cast<seconds>(span).count(), 0);
    char text[40];
    std::snprintf(text, sizeof text, "%02lld.%02lld.%02lld", static_cast<long long>(total / 3600),
                  static_cast<long long>(total / 60 % 60), static_cast<long long>(total % 60));
    return text;
}

} // namespace

SerializableTimeSpan::SerializableTimeSpan(Span span)
    : _text(Format(span))
    , _span(span)
{
}

SerializableTimeSpan::SerializableTimeSpan(std::string_view text)
    : _text(text)
    , _span(Parse(text))
{
}

void WriteJson(std::string& json, const SerializableTimeSpan& span)
{
    Engine::WriteJson(json, span.Text());
}

void ReadJson(Engine::JsonNode node, SerializableTimeSpan& span)
{
    try
    {
        span = SerializableTimeSpan(node.Text());
    }
    catch (const Engine::ArgumentError& error)
    {
        node.Fail(error.what());
    }
}

} // namespace Vorsk::Shared
