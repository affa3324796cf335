/*
 * Turns a mission's data into the line of text and the picture that a mission row shows. Both
 * functions look at the first objective alone, but treat an empty list differently. The text falls
 * back to a default objective, while the icon needs at least one objective unless the mission
 * names a special icon.
 */
#include "events/missions/MissionLook.h"

#include "engine/base/Record.h"
#include "engine/stage/DataValue.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/ExtensionMethods.h"

namespace Vorsk::Shared
{

using Switcher::GridColor;
using Switcher::GridItemType;
using Switcher::PowerUpComboType;

std::string ResolveDescriptionString(const WorldMissionData& mission, const LocalizationUtil& texts)
{
    // The enumerator's name becomes part of the text key, so renaming one in MissionCollectionType
    // needs a matching key in the texts.
    const std::string key = "WorldMission_" + std::string(Engine::EnumName(mission.CollectionType));
    const std::string goal = WithThousandsApart(mission.GoalCollection);
    const MissionObjectiveConfig first =
        mission.MissionConfigs.empty() ? MissionObjectiveConfig{} : mission.MissionConfigs.front();
    switch (mission.CollectionType)
    {
    case MissionCollectionType::NormalCollection:
    {
        // Pieces of all colors have a text of their own that takes the number alone, since there
        // is no single color to name.
        if (first.gridColor == GridColor::AllColors && first.gridType == GridItemType::Piece)
            return texts.GetMetaString(key + "_allColors", {goal});
        const std::string item = texts.GetGridItemString(first.gridType);
        // With a color the first argument is color, space, item; with GridColor::None it is the
        // item alone.
        return texts.GetMetaString(
            key,
            {first.gridColor == GridColor::None ? item : texts.GetColorString(first.gridColor) + " " + item,
             goal});
    }
    case MissionCollectionType::CreateBoosterCollection:
        return texts.GetMetaString(key, {texts.GetGridItemString(first.gridType), goal});
    case MissionCollectionType::PetCollection:
        return texts.GetMetaString(key, {goal});
    case MissionCollectionType::LevelCompleteCollection:
        // Two different goals meet here: the mission's own goal, and the first objective's goal,
        // which fills the sentence about moves. Without objectives that second argument is empty.
        return texts.GetMetaString(key, {goal, mission.MissionConfigs.empty()
                                                   ? ""
                                                   : texts.GetMetaString("WorldMission_LevelCompleteMoves",
                                                                         {std::to_string(first.goal)})});
    case MissionCollectionType::ComboCollection:
        if (first.comboType == PowerUpComboType::AnyCombo)
            return texts.GetMetaString(key + "_allCombos", {goal});
        return texts.GetMetaString(key, {texts.GetPowerUpComboString(first.comboType), goal});
    }
    return "";
}

SpriteAsset FetchMissionIcon(const WorldMissionData& mission, const GoalIconFactory& goals,
                             Engine::Assets& assets)
{
    if (mission.SpecialIcon == WorldMissionIconType::None)
    {
        const MissionObjectiveConfig& first = mission.MissionConfigs.at(0);
        return goals.GetGoalSprite(first.gridType, first.gridColor);
    }
    // A picture that cannot be loaded gives a null sprite. Other kinds of exception still reach
    // the caller.
    try
    {
        return assets.Get<Engine::Sprite>("missions/" + std::string(Engine::EnumName(mission.SpecialIcon)));
    }
    catch (const Engine::ContentError&)
    {
        return nullptr;
    }
}

} // namespace Vorsk::Shared
