#include "app/DeviceTierSystem.h"
#include "app/Registration.h"
#include "economy/shop/OvrinProductViewFactory.h"
#include "economy/store/ContentTables.h"
#include "engine/base/Preferences.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/gallery/GalleryPages.h"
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
#include "tools/check/ContentChecker.h"
#include "ui/gallery/KitGallery.h"
#include "ui/lookups/GridItemRegistry.h"
#include "ui/lookups/UIFontMaterialLookup.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/views/StyledImages.h"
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
