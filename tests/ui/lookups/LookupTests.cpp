/*
 * Tests the tables that turn values of the game into pictures and words: sprites for consumables,
 * pets and chests, definitions of board items, goal icons and localized names. Most tests read the
 * game's real content, so they also fail when a picture or an entry is missing there. The fixture
 * registers the pictures first, and Read then loads a table that refers to them. Registries built
 * in the tests themselves cover what the content should not hold, such as duplicates and icons
 * that do not exist.
 */
#include "engine/base/Files.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Log.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/window/Window.h"
#include "switcher/board/GridItem.h"
#include "switcher/board/LevelData.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/lookups/GridItemRegistry.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/PetItemRegistry.h"
#include "ui/lookups/UISpriteLookup.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <map>
#include <memory>
#include <string>

namespace Vorsk::Shared
{

using Online::Consumable;
using Online::EventId;
using Online::PetType;
using Switcher::GridColor;
using Switcher::GridItemConfig;
using Switcher::GridItemType;
using Switcher::PetItemConfig;
using Switcher::PetItemType;

// With the game's own content.
class Lookups : public testing::Test
{
protected:
    // The pictures must be known before Read is called, as the tables are read against these
    // assets.
    Lookups() { Engine::AddPictures(assets, Engine::ContentFolder()); }

    template <class Lookup>
    Lookup Read(const std::string& file)
    {
        return Engine::ReadRecordFile<Lookup>(Engine::ContentFolder(), file, assets);
    }

    // Gives "none" for an empty sprite, so a missing picture can be compared like any other.
    static std::string NameOf(const SpriteAsset& sprite) { return sprite ? sprite->Name : "none"; }

    Engine::Assets assets;
};

TEST_F(Lookups, ChoosePicturesByValuesOfTheGame)
{
    const auto sprites = Read<UISpriteLookup>("lookups/UISprites.json");
    EXPECT_EQ(NameOf(sprites.RequestSprite(Consumable::InfinitePreGameBooster2)), "powerups/bomb");
    EXPECT_EQ(NameOf(sprites.RequestSprite(Consumable::InfiniteLife)), "icons/golden-heart");
    // A consumable outside the table is an error, whereas the pet, collection and chest lookups
    // below answer with an empty sprite.
    EXPECT_THROW(sprites.RequestSprite(Consumable(99)), Engine::KeyNotFoundError);

    // The second pet is the player's own: the same pet is shown in blue, another in red. With none
    // chosen on either side it is the blue dog.
    EXPECT_EQ(NameOf(sprites.RequestPetIcon(PetType::Dog, PetType::Cat)), "icons/team-dog-red");
    EXPECT_EQ(NameOf(sprites.RequestPetIcon(PetType::Cat, PetType::Cat)), "icons/team-cat-blue");
    EXPECT_EQ(NameOf(sprites.RequestPetIcon(PetType::NotChosen, PetType::NotChosen)), "icons/team-dog-blue");
    EXPECT_EQ(NameOf(sprites.RequestEventPetIcon(PetType::Cat, PetType::Dog, EventId::Nurture)),
              "icons/bowl-cat-red");
    // The duel has no picture of its own here, and the team icon does not stand in for it.
    EXPECT_EQ(NameOf(sprites.RequestEventPetIcon(PetType::Cat, PetType::Cat, EventId::Duel)), "none");
    EXPECT_EQ(NameOf(sprites.RequestPetGem(PetType::Dog, true)), "icons/gem-dog-red");

    // The colour must match too: the bomb is listed without one, so a red bomb finds nothing.
    EXPECT_EQ(NameOf(sprites.RequestCollectionSprite({GridItemType::Bomb, GridColor::Red})), "none");
    EXPECT_EQ(NameOf(sprites.RequestCollectionSprite({GridItemType::Bomb, GridColor::None})),
              "powerups/bomb");
    // Counted from 0 while the pictures count from 1, so 4 is chest 5. An index beyond the last
    // chest gives no picture.
    EXPECT_EQ(NameOf(sprites.RequestRewardChestSprite(4, true)), "icons/chest-5-open");
    EXPECT_EQ(NameOf(sprites.RequestRewardChestSprite(9, true)), "none");

    Online::UserProfile self;
    Online::UserProfile other;
    // Neither profile has a pet yet, which gives no icon, unlike PetType::NotChosen above.
    EXPECT_EQ(NameOf(sprites.RequestPetIcon(other, self)), "none");
    self.pet = Online::PlayerPet{.type = PetType::Cat};
    other.pet = Online::PlayerPet{.type = PetType::Dog};
    EXPECT_EQ(NameOf(sprites.RequestPetIcon(other, self)), "icons/team-dog-red");
    EXPECT_EQ(NameOf(sprites.RequestPetIcon(self, self)), "icons/team-cat-blue");
}

// As small as in the shop, where they stand side by side.
TEST_F(Lookups, ShowBoostersThatCanBeToldApart)
{
    constexpr int side = 40;
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    // The window has to exist before the renderer. Both work without a screen, as SDL is told to
    // draw offscreen.
    const Engine::Window window({.FramesPerSecond = 0, .WaitsForScreen = false});
    Engine::Renderer renderer;
    Engine::Stage stage;
    stage.Screen.Size = stage.Screen.SafeMax = {540, 960};
    Engine::Object& canvas = stage.Root().AddChild("Canvas");
    canvas.Add<Engine::Rect>();
    canvas.Add<Engine::Canvas>();
    Engine::Object& icon = canvas.AddChild("Icon");
    // Turns 40 by 40 screen pixels into canvas units, so that the icon is this small whatever the
    // scale of the canvas.
    icon.Add<Engine::Rect>().SizeDelta = Engine::Canvas::FromScreen(stage.Screen, {side, side});
    auto& image = icon.Add<Engine::Image>();
    image.KeepsProportions = true;

    const auto change = [](const Engine::Texture& one, const Engine::Texture& other)
    {
        int sum = 0;
        for (std::size_t i = 0; i < one.Pixels().size(); ++i)
        {
            const Engine::Pixel& a = one.Pixels()[i];
            const Engine::Pixel& b = other.Pixels()[i];
            sum += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
        }
        // The background is the same in both pictures and adds nothing, so the sum is shared out
        // over the icon's 1600 pixels only. The result is the mean difference of red, green and
        // blue taken together.
        return sum / (side * side);
    };
    const auto sprites = Read<UISpriteLookup>("lookups/UISprites.json");
    std::map<std::string, std::shared_ptr<Engine::Texture>> seen;
    for (const Consumable booster :
         {Consumable::PreGameBooster1, Consumable::PreGameBooster2, Consumable::PreGameBooster3,
          Consumable::InGameBooster1, Consumable::InGameBooster2, Consumable::InGameBooster3,
          Consumable::InGameBooster4})
    {
        image.Picture = sprites.RequestSprite(booster);
        const auto picture = renderer.Screenshot(stage);
        // Each booster is compared with all before it, 21 pairs for the seven. More than 100 means
        // a sum of at least 161600, and two boosters sharing a picture would give 0 and fail.
        for (const auto& [name, other] : seen)
            EXPECT_GT(change(*picture, *other), 100) << NameOf(image.Picture) << " and " << name;
        seen[NameOf(image.Picture)] = picture;
    }
}

TEST_F(Lookups, FindTheVariantOfABoardItem)
{
    const auto items = Read<GridItemRegistry>("lookups/GridItems.json");
    EXPECT_TRUE(items.GetDefinition(GridItemType::Bomb));
    // There is no falling back from a colour to the item without one.
    EXPECT_FALSE(items.GetDefinition(GridItemType::Bomb, GridColor::Red));
    const auto sprite = [&](GridItemConfig config)
    { return NameOf(items.GetSprite(Switcher::GridItem(GridItemType::Box, config, GridColor::None))); };
    EXPECT_EQ(sprite(GridItemConfig::Health2), "obstacles/box-2");
    // Box has no picture for EndUp and shows its first one instead.
    EXPECT_EQ(sprite(GridItemConfig::EndUp), "obstacles/box-1");

    GridItemRegistry twice;
    twice.Definitions = {{.Type = GridItemType::Bomb}, {.Type = GridItemType::Bomb}};
    // The clash is reported when the registry is asked, not when its definitions are set.
    EXPECT_THROW(twice.GetDefinition(GridItemType::Bomb), Engine::ArgumentError);

    PetItemRegistry pets;
    pets.EditorDefinitions = {
        {.Type = PetItemType::Mole,
         .Configs = {{PetItemConfig::StoneMole, {}}, {PetItemConfig::SwitcherMole, {}}}},
        {.Type = PetItemType::Larva}};
    EXPECT_TRUE(pets.GetDefinition(PetItemType::Mole, GridColor::None, PetItemConfig::SwitcherMole));
    // Once a type lists configs, only those are found, and Default is not among them.
    EXPECT_FALSE(pets.GetDefinition(PetItemType::Mole, GridColor::None, PetItemConfig::Default));
    // A type that lists no configs at all has no definition either, not even for Default.
    EXPECT_FALSE(pets.GetDefinition(PetItemType::Larva, GridColor::None, PetItemConfig::Default));

    pets = {};
    pets.EditorDefinitions = {{.Type = PetItemType::Mole, .Configs = {{}, {}}}};
    // Asked twice because the second question must fail like the first: a table left half built by
    // the first error must not start to answer.
    for (int question = 0; question < 2; ++question)
        EXPECT_THROW(pets.GetDefinition(PetItemType::Mole, GridColor::None, PetItemConfig::Default),
                     Engine::ArgumentError);
}

TEST_F(Lookups, KnowEveryGoalOfEveryLevel)
{
    const auto items = Read<GridItemRegistry>("lookups/GridItems.json");
    // Runs over the real level files, so a level with a goal that has no definition fails here,
    // with its path in the message.
    for (const auto& file : std::filesystem::directory_iterator(Engine::ContentFolder() / "levels"))
    {
        if (file.path().extension() != ".json")
            continue;
        const Switcher::LevelData level = Switcher::ReadLevel(*Engine::ReadFile(file));
        for (const Switcher::GoalData& goal : level.Config->Goals)
            EXPECT_TRUE(items.GetDefinition(goal.Type, goal.Color)) << file.path();
    }
}

TEST_F(Lookups, ShowGoalsAsTheyLieOnTheBoard)
{
    const auto items = Read<GridItemRegistry>("lookups/GridItems.json");
    GoalIconFactory icons(items, assets);
    // The icons have to be loaded before any is asked for. With these assets that is done at once,
    // without a frame passing.
    EXPECT_TRUE(icons.LoadAllAssetsAsync().IsDone());
    const struct
    {
        GridItemType Type;
        GridItemConfig Look;
        const char* Icon;
    } goals[] = {{GridItemType::Box, GridItemConfig::Default, "obstacles/box-1"},
                 {GridItemType::Box, GridItemConfig::Health3, "obstacles/box-3"},
                 {GridItemType::Stone, GridItemConfig::Health2, "obstacles/stone-2"},
                 {GridItemType::Chain, GridItemConfig::Health1, "goals/chain"},
                 {GridItemType::Chain, GridItemConfig::Health2, "goals/chain-2"},
                 {GridItemType::Snake, GridItemConfig::LeftRight, "obstacles/snake-head"}};
    for (const auto& [type, look, icon] : goals)
        EXPECT_EQ(NameOf(icons.GetGoalSprite(type, GridColor::None, look)), icon);
}

TEST_F(Lookups, LoadEveryGoalIconOnceAndReportTheMissing)
{
    std::vector<std::string> log;
    const Engine::LogSink sink([&](Engine::LogLevel, std::string_view text) { log.emplace_back(text); });
    GridItemRegistry registry;
    registry.Definitions = {{.Type = GridItemType::Bomb, .GoalIcon = {"powerups/bomb"}},
                            {.Type = GridItemType::Box, .Color = GridColor::Red, .GoalIcon = {"nothing"}}};
    GoalIconFactory icons(registry, assets);
    EXPECT_TRUE(icons.LoadAllAssetsAsync().IsDone());
    EXPECT_EQ(NameOf(icons.GetGoalSprite(GridItemType::Bomb, GridColor::None)), "powerups/bomb");
    // An icon that could not be loaded gives an empty sprite and does not throw.
    EXPECT_EQ(NameOf(icons.GetGoalSprite(GridItemType::Box, GridColor::Red)), "none");
    // Loading again must not try the missing icon again, which is why the log holds its error only
    // once.
    EXPECT_TRUE(icons.LoadAllAssetsAsync().IsDone());
    EXPECT_THAT(log, testing::ElementsAre("Error loading asset for Box-Red."));

    registry.Definitions[1] = registry.Definitions[0];
    GoalIconFactory twice(registry, assets);
    // With the same item defined twice, the error ends up in the task and is not thrown at the
    // caller. A new factory is used, as the first has already loaded.
    EXPECT_TRUE(twice.LoadAllAssetsAsync().HasFailed());
}

TEST_F(Lookups, NameItemsInTheWordsOfTheSharedTable)
{
    const Engine::Localization texts(Engine::ContentFolder() / "texts", "en");
    Engine::FrameClock clock;
    const LocalizationUtil util(texts, clock);
    // The direction is left out of the name: a vertical line blast is called the same as any
    // other. Comparing with the table keeps the test independent of the wording.
    EXPECT_EQ(util.GetGridItemString(GridItemType::LineblastVertical),
              texts.Get("default", "Name_Lineblast"));
    EXPECT_EQ(util.GetGridItemString(GridItemType::Bomb), texts.Get("default", "Name_Bomb"));
    EXPECT_EQ(util.GetColorString(GridColor::Pink), "pink");
    EXPECT_EQ(util.GetPowerUpComboString(Switcher::PowerUpComboType::BombMissile),
              texts.Get("default", "Name_BombMissile"));
    // The argument fills the gap in the text, here with the name of the one to be saved.
    EXPECT_EQ(util.GetCoreString("GameSwipe_SaveLevel", {"Miso"}), "Save Miso");
    const auto later = util.GetCoreStringAsync("GameSwipe_OutOfMoves");
    // The text comes with the next frame and not at once. One step of the clock is enough, even if
    // no time passes in it.
    EXPECT_FALSE(later.IsDone());
    clock.Step({});
    EXPECT_TRUE(later.IsDone());
}

} // namespace Vorsk::Shared
