#include "analytics/events/GamePlay.h"
#include "analytics/events/Meta.h"
#include "analytics/events/WorldEvent.h"

#include <gtest/gtest.h>

#include <string>

namespace Vorsk::Dorvik::Events
{

using Client::FieldValue;

struct Producer final : Client::IEventProducer
{
    void Submit(std::int64_t id, std::int32_t priority, std::string group, Client::Fields fields) override
    {
        Id = id;
        Priority = priority;
        Group = std::move(group);
        Fields.assign(fields.begin(), fields.end());
    }

    std::int64_t Id = 0;
    std::int32_t Priority = 0;
    std::string Group;
    std::vector<std::pair<std::string, FieldValue>> Fields;
};

TEST(Events, CarryTheirFieldsInOrderWithTheirTypes)
{
    Producer producer;
    Meta meta(producer);
    meta.UiInteraction("Play", std::nullopt);
    EXPECT_EQ(producer.Id, 12);
    EXPECT_EQ(producer.Priority, 100);
    EXPECT_EQ(producer.Group, "Meta");
    EXPECT_EQ(producer.Fields, (decltype(producer.Fields){{"interactionName", std::string("Play")},
                                                          {"interactionType", nullptr}}));

    WorldEvent(producer).Exit(3, "race", "race-7", 1, 250);
    EXPECT_EQ(producer.Group, "WorldEvent");
    EXPECT_EQ(producer.Fields.front(), (std::pair<std::string, FieldValue>("eventType", 3.0)));
    EXPECT_EQ(producer.Fields.back(), (std::pair<std::string, FieldValue>("score", std::int64_t{250})));
}

} // namespace Vorsk::Dorvik::Events
