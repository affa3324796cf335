#pragma once

#include "events/WorldMissionStructure.h"
#include "ui/lookups/UISpriteLookup.h"

#include <string>

namespace Vorsk::Shared
{

class GoalIconFactory;
class LocalizationUtil;

// What a mission asks for, in words and as a picture. Of several objectives the first stands for all.
std::string ResolveDescriptionString(const WorldMissionData& mission, const LocalizationUtil& texts);
// Nothing when there is no such picture.
SpriteAsset FetchMissionIcon(const WorldMissionData& mission, const GoalIconFactory& goals,
                             Engine::Assets& assets);

} // namespace Vorsk::Shared
