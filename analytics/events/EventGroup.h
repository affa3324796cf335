#pragma once

#include "analytics/events/IEventProducer.h"

#include <cstdint>
#include <optional>
#include <string>

// What the game reports about itself: a method for each event, a class for each group of them. The ids, and
// the names, order and types of the fields are what the server reads; they never change: an event that
// needs others comes anew, as LevelStart2 did. Times are in milliseconds, flags are 1 or 0, enumerations
// travel as their numbers.
namespace Vorsk::Dorvik::Events
{

using Text = std::optional<std::string>;

class EventGroup
{
protected:
    EventGroup(Client::IEventProducer& eventProducer, const char* name)
        : _eventProducer(eventProducer)
        , _name(name)
    {
    }
    EventGroup(const EventGroup&) = delete;
    EventGroup& operator=(const EventGroup&) = delete;
    ~EventGroup() = default;

    struct Field
    {
        Field(const char* name, std::int64_t value);
        Field(const char* name, double value);
        Field(const char* name, Text value);

        const char* Name;
        Client::FieldValue Value;
    };

    void Submit(std::int64_t id, std::initializer_list<Field> fields) const;

private:
    Client::IEventProducer& _eventProducer;
    const char* _name;
};

} // namespace Vorsk::Dorvik::Events
