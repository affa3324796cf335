/*
 * Gathers the fields of one event and hands them to the producer, with the same priority for each
 * event.
 */
#include "analytics/events/EventGroup.h"

#include <utility>

namespace Vorsk::Dorvik::Events
{

// An argument must be a std::int64_t or a double already: a plain int would fit both constructors
// equally and not compile.
EventGroup::Field::Field(const char* name, std::int64_t value)
    : Name(name)
    , Value(value)
{
}

EventGroup::Field::Field(const char* name, double value)
    : Name(name)
    , Value(value)
{
}

EventGroup::Field::Field(const char* name, Text value)
    : Name(name)
{
    // Without a text, Value stays at the variant's first alternative, null. An empty text counts
    // as a text.
    if (value)
        Value = Client::FieldValue(*std::move(value));
}

void EventGroup::Submit(std::int64_t id, std::initializer_list<Field> fields) const
{
    constexpr std::int32_t priority = 100;
    Client::Fields map;
    for (const Field& field : fields)
        map.insert_or_assign(field.Name, field.Value);
    _eventProducer.Submit(id, priority, _name, std::move(map));
}

} // namespace Vorsk::Dorvik::Events
