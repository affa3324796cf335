#pragma once

#include "core/SerializedDictionary.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Sprite.h"
#include "levels/FeatureId.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <string>

namespace Vorsk::World
{

// Where the picture of a new feature flies to.
enum class ForeshadowTargets : std::int32_t
{
    None = 0,
    PlayButton = 1,
    LureParent = 2,
    SaveParent = 3,
    EndOfContentParent = 4,
    CenterScreen = 5,
    MissionBar = 6,
    RaceStartParent = 7,
    CollectEvent = 8,
    SocialTab = 9
};
BOOST_DESCRIBE_ENUM(ForeshadowTargets, None, PlayButton, LureParent, SaveParent, EndOfContentParent,
                    CenterScreen, MissionBar, RaceStartParent, CollectEvent, SocialTab)

// How a feature is announced. The descriptor is a text of the table "Meta".
struct FeatureConfigData
{
    std::string descriptor;
    ForeshadowTargets flyTarget = ForeshadowTargets::None;
    Engine::Asset<Engine::Sprite> sprite;
};
BOOST_DESCRIBE_STRUCT(FeatureConfigData, (), (descriptor, flyTarget, sprite))

// All features that the player can look forward to: content/lookups/Foreshadow.json. Of those that open at
// the same level the bar announces the first.
struct ForeshadowConfig
{
    Core::SerializedDictionary<Shared::FeatureId, FeatureConfigData> Features;

    // None for what opens quietly.
    const FeatureConfigData* RequestFeatureData(Shared::FeatureId feature) const
    {
        const auto found = Features.find(feature);
        return found == Features.end() ? nullptr : &found->second;
    }
};
BOOST_DESCRIBE_STRUCT(ForeshadowConfig, (), (Features))

} // namespace Vorsk::World
