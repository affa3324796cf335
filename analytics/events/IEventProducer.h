#pragma once

#include "engine/base/JsonNode.h"
#include "engine/base/OrderedMap.h"

#include <cstdint>
#include <optional>
#include <string>
#include <variant>

namespace Vorsk::Dorvik::Client
{

struct FieldValue : std::variant<std::nullptr_t, std::int64_t, double, std::string>
{
    using variant::variant;
};
void WriteJson(std::string& json, const FieldValue& value);
void ReadJson(Engine::JsonNode node, FieldValue& value);
// Numbers in decimal, whatever the player's language. Nothing for a field without a value.
std::optional<std::string> TextOf(const FieldValue& value);

using Fields = Engine::OrderedMap<std::string, FieldValue>;

// The one way into the journal of what happens in the game.
class IEventProducer
{
public:
    virtual ~IEventProducer() = default;

    // Never waits and never fails. From any thread.
    virtual void Submit(std::int64_t id, std::int32_t priority, std::string group, Fields fields) = 0;
};

} // namespace Vorsk::Dorvik::Client
