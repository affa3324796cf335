/*
 * Carries field values to JSON and back so that their type survives: null, integer, floating-point
 * number or text. WriteJson and ReadJson must agree on how the two kinds of number differ, which
 * is by a fraction or an exponent. TextOf gives the plain text of a value instead.
 */
#include "analytics/events/IEventProducer.h"

#include "engine/base/Json.h"

namespace Vorsk::Dorvik::Client
{

void WriteJson(std::string& json, const FieldValue& value)
{
    if (std::holds_alternative<std::nullptr_t>(value))
        json += "null";
    else if (const auto* integer = std::get_if<std::int64_t>(&value))
        Engine::WriteJson(json, *integer);
    else if (const auto* number = std::get_if<double>(&value))
    {
        // Marks where this number begins, so that the search below does not look at the JSON
        // before it. If 3.0 is written as 3, it becomes 3.0, and ReadJson makes it a double again.
        const std::size_t start = json.size();
        Engine::WriteJson(json, *number);
        // A whole number stays one with a fraction, also when it is read again.
        if (json.find_first_not_of("-0123456789", start) == std::string::npos)
            json += ".0";
    }
    else
        Engine::WriteJson(json, std::get<std::string>(value));
}

// 3 is read as an integer, 3.0 and 3e2 as doubles.
void ReadJson(Engine::JsonNode node, FieldValue& value)
{
    if (node.IsNull())
        value = nullptr;
    else if (node.Kind() == Engine::JsonKind::Text)
        value = std::string(node.Text());
    else if (node.Number().find_first_of(".eE") != std::string_view::npos)
        value = node.ToFloat<double>();
    else
        value = node.ToInteger<std::int64_t>(node.Number());
}

std::optional<std::string> TextOf(const FieldValue& value)
{
    if (std::holds_alternative<std::nullptr_t>(value))
        return std::nullopt;
    if (const auto* text = std::get_if<std::string>(&value))
        return *text;
    // Nothing adds the .0 of WriteJson here.
    if (const auto* number = std::get_if<double>(&value))
        return Engine::ToJson(*number);
    return std::to_string(std::get<std::int64_t>(value));
}

} // namespace Vorsk::Dorvik::Client
