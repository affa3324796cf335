/*
 * Runs each world mission through the two things a player sees of it, its sentence and its icon,
 * against the real content folder. Texts, pictures and grid items are loaded first and the icon
 * factory is built on them. Each mission becomes one line of text, and the list of lines is
 * compared as a whole.
 */
#include "engine/base/FrameClock.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/interface/Localization.h"
#include "events/missions/MissionLook.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/lookups/GridItemRegistry.h"
#include "ui/lookups/LocalizationUtil.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

namespace Vorsk::Shared
{

TEST(Missions, SayAndShowWhatTheyAskFor)
{
    const Engine::Localization localization(Engine::ContentFolder() / "texts", "en");
    Engine::FrameClock clock;
    const LocalizationUtil texts(localization, clock);
    Engine::Assets assets;
    Engine::AddPictures(assets, Engine::ContentFolder());
    const auto items =
        Engine::ReadRecordFile<GridItemRegistry>(Engine::ContentFolder(), "lookups/GridItems.json", assets);
    GoalIconFactory goals(items, assets);
    // The icons are fetched below without waiting, so the loading has to be over at once;
    // otherwise the test stops here.
    ASSERT_TRUE(goals.LoadAllAssetsAsync().IsDone());

    std::vector<std::string> seen;
    for (const WorldMissionData& mission : WorldMissionStructure::AllWorldMissions())
    {
        const SpriteAsset icon = FetchMissionIcon(mission, goals, assets);
        // A mission without an icon ends in "none", so the comparison shows which one lacks it
        // instead of reading through an empty asset.
        seen.push_back(ResolveDescriptionString(mission, texts) + ": " + (icon ? icon->Name : "none"));
    }
    // ElementsAre checks order and length too: a mission that is added, removed or moved in
    // AllWorldMissions needs the same change here.
    EXPECT_THAT(seen,
                testing::ElementsAre(
                    "Make 30 bombs: powerups/bomb", "Win 3 levels with a pet: missions/Pet",
                    "Make 25 colour balls: powerups/colorbomb", "Win 5 levels : missions/Level",
                    "Make 100 propellers: powerups/missile",
                    "Collect 3 000 pieces of any colour: missions/AllPieces",
                    "Collect 500 blue pieces: pieces/blue", "Swap 20 pairs of power-ups: missions/AnyCombo",
                    "Swap 3 pairs of bombs: missions/BombBomb", "Collect 800 yellow pieces: pieces/yellow",
                    "Make 25 rockets: powerups/lineblast", "Collect 20 colour balls: powerups/colorbomb",
                    "Win 5 levels with 5 or more moves left: missions/Level",
                    "Swap 2 pairs of colour balls: missions/ColorBombColorBomb"));
}

} // namespace Vorsk::Shared
