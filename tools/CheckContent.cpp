#include "app/DeviceTierSystem.h"
#include "app/Registration.h"
#include "economy/shop/OvrinProductViewFactory.h"
#include "economy/store/ContentTables.h"
#include "engine/base/Files.h"
#include "engine/base/Preferences.h"
#include "engine/base/Record.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/Template.h"
#include "engine/stage/gallery/GalleryPages.h"
#include "events/CollectEvents.h"
#include "events/ladder/EventPopups.h"
#include "events/ladder/RewardContainerView.h"
#include "events/ladder/RewardPanelView.h"
#include "game/DefaultLevel.h"
#include "game/GameStage.h"
#include "game/gallery/EffectsPage.h"
#include "game/views/ParticleView.h"
#include "people/avatars/AvatarRegistry.h"
#include "people/gradients/GradientLibrary.h"
#include "people/pets/PetFactory.h"
#include "scenes/PluginPrefabIndex.h"
#include "scenes/Registration.h"
#include "switcher/board/LevelData.h"
#include "tools/bot/LevelMistakes.h"
#include "tools/check/ContentChecker.h"
#include "ui/gallery/KitGallery.h"
#include "ui/lookups/GridItemRegistry.h"
#include "ui/lookups/UIFontMaterialLookup.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/views/StyledImages.h"
#include "world/screens/WorldUIController.h"
#include "world/unlocks/ForeshadowConfig.h"

#include <cstdlib>
#include <iostream>
#include <set>
#include <string>

namespace
{

template <class Lookup>
void Check(const std::filesystem::path& content, const std::string& file, Engine::Assets& assets,
           std::set<std::string>& mistakes)
{
    try
    {
        Engine::ReadRecordFile<Lookup>(content, file, assets);
    }
    catch (const std::exception& error)
    {
        mistakes.insert(error.what());
    }
}

void CheckTuning(const std::filesystem::path& content, const Vorsk::Game::SwitcherGameSettings& settings,
                 std::set<std::string>& mistakes)
{
    const auto check = [&](const std::string& file, const auto& use)
    {
        try
        {
            use();
        }
        catch (const std::exception& error)
        {
            mistakes.insert(file + ": " + error.what());
        }
    };
    check("tuning/rules.json",
          [&]
          {
              const Vorsk::Switcher::SwitcherSimulationSettings board(settings.Rules.Board);
              const Vorsk::Switcher::ZandorSimulationSettings pets(board, settings.Rules.Pets);
          });
    check("tuning/level.json",
          [&]
          {
              Vorsk::Switcher::ReadLevel(
                  Vorsk::Switcher::WriteLevel(Vorsk::Game::DefaultLevelData(settings.DefaultLevel)));
              if (settings.MaxUpdatesPerFrame < 1 || settings.MaxFrameTime <= 0)
                  throw std::runtime_error("MaxUpdatesPerFrame and MaxFrameTime let no level move");
          });
    const Vorsk::Game::ReadyEffects& ready = settings.ReadyEffects;
    const auto checkNames = [&](const Vorsk::Game::EffectAmounts& effects)
    {
        for (const auto& [name, amount] : effects)
            check("tuning/level.json", [&name] { Vorsk::Game::ParticleViewOf(name); });
    };
    checkNames(ready.Always);
    checkNames(ready.WithPetBoard);
    for (const auto& item : ready.ForItems)
        checkNames(item.Effects);
    for (const auto& item : ready.ForPetItems)
        checkNames(item.Effects);

    for (int view = 1; view < static_cast<int>(Vorsk::Game::ParticleView::Amount); ++view)
    {
        const std::string file =
            "game/effects/" + std::string(NameOf(static_cast<Vorsk::Game::ParticleView>(view))) + ".json";
        if (!exists(content / file))
            mistakes.insert(file + ": is missing");
    }
}

// What no template asks for until it is that event's turn.
void CheckCollectEvents(Vorsk::Game::GameStage& stage, std::set<std::string>& mistakes)
{
    using namespace Vorsk;
    const auto build = [&](const char* name) -> Engine::Object&
    { return stage.Stage.Build(stage.Assets.Get<Engine::Template>(name)->Root(), stage.Stage.Root()); };
    Engine::Object& home = build("home/World");
    const auto& bars = home.Get<World::WorldUIController>().EventBars;
    const Shared::EventPopups& popups = *home.AllInTree<Shared::EventPopups>().at(0);
    const auto& decorations = build("events/RewardPanel").Get<Shared::RewardPanelView>().decorations;
    const auto sprites = Engine::ReadRecordFile<Shared::UISpriteLookup>(
        stage.Content(), "lookups/UISprites.json", stage.Assets);
    const Shared::ContentTables tables = Shared::LoadContentTables(stage.Content());
    const Shared::RewardDataController rewards(Shared::ProductInventoryController(tables.products),
                                               tables.payouts);

    for (const Shared::CollectEvent& event : Shared::CollectEvents())
    {
        const auto demand = [&](bool isFine, const std::string& problem)
        {
            if (!isFine)
                mistakes.insert("The event " + std::string(Engine::EnumName(event.Id)) + " " + problem);
        };
        demand(bars.contains(event.Id), "has no bar in home/World.json");
        demand(popups.Ladders.contains(event.Id), "has no ladder in home/World.json");
        demand(popups.Starts.contains(event.Id), "has no start popup in home/World.json");
        demand(decorations.contains(event.Id), "has no decoration in events/RewardPanel.json");
        for (const char* level : {"events/LadderBottom", "events/LadderMiddle", "events/LadderTop"})
            demand(build(level).Get<Shared::RewardContainerView>().backgrounds.contains(event.Id),
                   "has no background in " + std::string(level) + ".json");
        demand(sprites.RequestCollectionSprite(event.Item) != nullptr, "has no picture of what it counts");
        for (const char* text : {event.LostOneText, event.LostText})
            demand(stage.Texts.Has("Core", text), "needs the text \"" + std::string(text) + "\"");
        try
        {
            rewards.GetRewards(event.Ladder());
            rewards.GetTargets(event.Ladder());
        }
        catch (const std::exception& error)
        {
            demand(false, "has a gap in its ladder: " + std::string(error.what()));
        }
    }
}

void CheckLevels(const std::filesystem::path& content, std::set<std::string>& mistakes)
{
    for (const auto& entry : std::filesystem::directory_iterator(content / "levels"))
    {
        if (entry.path().extension() != ".json")
            continue;
        const std::string name = "levels/" + entry.path().filename().string() + ": ";
        try
        {
            const auto level = Vorsk::Switcher::ReadLevel(Engine::ReadFile(entry.path()).value());
            for (const std::string& mistake : Vorsk::Bot::FindLevelMistakes(level))
                mistakes.insert(name + mistake);
        }
        catch (const std::exception& error)
        {
            mistakes.insert(name + error.what());
        }
    }
}

} // namespace

// Finds what is wrong in content/, with the components and loaders that the game has.
int main()
try
{
    const std::filesystem::path content = Engine::ContentFolder();
    Engine::MemoryPreferences preferences;
    Vorsk::Game::GameStage stage(content, preferences);
    Engine::AddGallery(stage.Components);
    Vorsk::Shared::AddScreens(stage.Components);
    Vorsk::Shared::AddPlugins(stage.Components);
    Vorsk::Shared::KitGallery::AddComponents(stage.Components);
    Vorsk::Game::AddEffectsPage(stage.Components);
    auto mistakes = Engine::FindContentMistakes(
        content, {"Offer", "audio", "economy", "levels", "lookups", "tuning"}, stage.Assets);
    Check<Vorsk::Shared::UISpriteLookup>(content, "lookups/UISprites.json", stage.Assets, mistakes);
    Check<Vorsk::Shared::UIFontMaterialLookup>(content, "lookups/UIFontMaterials.json", stage.Assets,
                                               mistakes);
    Check<Vorsk::Shared::UIGradientLookup>(content, "lookups/UIGradients.json", stage.Assets, mistakes);
    Check<Vorsk::Shared::UISwapLookup>(content, "lookups/UISwaps.json", stage.Assets, mistakes);
    Check<Vorsk::Shared::GridItemRegistry>(content, "lookups/GridItems.json", stage.Assets, mistakes);
    Check<Vorsk::Shared::PetRegistry>(content, "lookups/Pets.json", stage.Assets, mistakes);
    Check<Vorsk::Shared::AvatarRegistry>(content, "lookups/Avatars.json", stage.Assets, mistakes);
    Check<Vorsk::Shared::GradientLibrary>(content, "lookups/Gradients.json", stage.Assets, mistakes);
    Check<Vorsk::Shared::OvrinProductViewHolder>(content, "lookups/ShopCards.json", stage.Assets, mistakes);
    Check<Vorsk::Shared::PluginPrefabIndex>(content, "lookups/Plugins.json", stage.Assets, mistakes);
    Check<Vorsk::Shared::DeviceTierSystemConfig>(content, "tuning/device-tier.json", stage.Assets, mistakes);
    Check<Vorsk::World::ForeshadowConfig>(content, "lookups/Foreshadow.json", stage.Assets, mistakes);
    CheckTuning(content, stage.Settings, mistakes);
    CheckCollectEvents(stage, mistakes);
    CheckLevels(content, mistakes);
    for (std::string& mistake : Vorsk::Shared::FindMistakes(Vorsk::Shared::LoadContentTables(content)))
        mistakes.insert(std::move(mistake));
    for (const std::string& mistake : mistakes)
        std::cout << mistake << "\n";
    return mistakes.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}
catch (const std::exception& error)
{
    std::cout << error.what() << "\n";
    return EXIT_FAILURE;
}
