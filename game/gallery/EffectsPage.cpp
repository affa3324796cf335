/*
 * Runs an endless show in the gallery: particle effects page by page, then one round of
 * explosions, then the effects again. OnCreate starts the loop, and its two steps run one after
 * the other because both fill the same Places and Names. These two lists are paired by index, so
 * Names needs at least as many entries as Places. Particle effects are created for the page and
 * destroyed with it, while explosions are borrowed from pools and must go back.
 */
#include "game/gallery/EffectsPage.h"

#include "engine/stage/ComponentType.h"
#include "engine/stage/Stage.h"
#include "game/views/GridItemView.h"
#include "game/views/Registration.h"
#include "game/views/VfxFactory.h"
#include "game/views/VorskParticle.h"
#include "switcher/items/SandGridItem.h"

#include <algorithm>
#include <chrono>
#include <string>
#include <string_view>

namespace Vorsk::Game
{

namespace
{

// Also the time an explosion has to play before it goes back to its pool.
constexpr std::chrono::milliseconds untilNext{1600};

// "MissileTakeOffEffect" becomes "Missile take off".
std::string WordsOf(std::string_view name)
{
    std::string words;
    if (name.ends_with("Effect"))
        name.remove_suffix(6);
    for (const char letter : name)
    {
        // The first letter keeps its case, since words is still empty then; each later capital
        // starts a new word, so "TakeOff" gives "Take off".
        const bool beginsWord = !words.empty() && letter >= 'A' && letter <= 'Z';
        words += beginsWord ? " " : "";
        words += beginsWord ? char(letter - 'A' + 'a') : letter;
    }
    return words;
}

} // namespace

using Switcher::GridColor;
using Switcher::GridItem;
using Switcher::GridItemConfig;
using Switcher::GridItemType;

void AddEffectsPage(Engine::ComponentRegistry& components)
{
    components.Add<EffectsPage>();
    AddBoard(components);
    AddPowerUpViews(components);
}

void EffectsPage::OnCreate()
{
    // A layer is added only if the stage lacks it, so creating the page again makes no duplicates.
    for (const char* layer : {BackgroundLayer, ParticlesLayer})
        if (auto& layers = Stage().SortingLayers; std::ranges::find(layers, layer) == layers.end())
            layers.emplace_back(layer);
    Start(RunAsync());
}

Engine::Task<> EffectsPage::RunAsync()
{
    while (true)
    {
        co_await ShowEffectsAsync();
        co_await ShowExplosionsAsync();
    }
}

Engine::Task<> EffectsPage::ShowEffectsAsync()
{
    VfxFactory effects(*_assets, Owner());
    constexpr int end = static_cast<int>(ParticleView::Amount);
    // Only the inner loop advances next, so there must be at least one place.
    for (int next = 1; next < end;)
    {
        // The last page runs on past end to clear the places left over. With 8 places and an end
        // of 20, the third page covers 17 to 24, and the places for 20 to 24 stay empty.
        for (std::size_t place = 0; place < Places.size(); ++place, ++next)
        {
            const auto effect = next < end ? static_cast<ParticleView>(next) : ParticleView::None;
            Names[place]->Content = next < end ? WordsOf(NameOf(effect)) : "";
            Places[place]->DestroyChildren();
            if (next < end)
                effects.CreateNotPooledParticleSystem(effect, *Places[place]);
        }
        co_await Clock().DelayAsync(untilNext);
    }
}

Engine::Task<> EffectsPage::ShowExplosionsAsync()
{
    const GridItem pieces[] = {{GridItemType::Piece, GridItemConfig::Default, GridColor::Red},
                               {GridItemType::Piece, GridItemConfig::Default, GridColor::Blue},
                               {GridItemType::Piece, GridItemConfig::Default, GridColor::Green},
                               {GridItemType::Piece, GridItemConfig::Default, GridColor::Yellow}};
    const GridItem ice(GridItemType::Ice, GridItemConfig::Default, GridColor::None);
    const GridItem bomb(GridItemType::Bomb, GridItemConfig::Default, GridColor::None);
    Switcher::SandGridItem thickSand(GridItemConfig::Default);
    // Health is all that tells the two sands apart.
    thickSand.Health = 1;
    Switcher::SandGridItem thinSand(GridItemConfig::Default);
    thinSand.Health = 0;
    const GridItem* items[] = {&pieces[0], &pieces[1], &pieces[2], &pieces[3],
                               &ice,       &bomb,      &thickSand, &thinSand};

    // Entry n belongs to items[n], because places are skipped only after the items have run out.
    std::vector<Engine::Ref<GridItemExplosionView>> shown;
    for (std::size_t place = 0; place < Places.size(); ++place)
    {
        Places[place]->DestroyChildren();
        Names[place]->Content = "";
        // Goes on instead of stopping, so that the remaining places also lose their old effects
        // and names.
        if (place >= std::size(items))
            continue;
        Names[place]->Content = "Explosion of " + std::string(Engine::EnumName(items[place]->Type));
        GridItemExplosionView* explosion = Explosions->Get(items[place]->Type);
        // Only the position is taken from the place. The explosion is not made its child here, as
        // DestroyChildren would then destroy something that belongs to a pool.
        explosion->Owner().SetWorldPosition(Places[place]->WorldPosition());
        explosion->Play(*items[place]);
        shown.emplace_back(explosion);
    }
    co_await Clock().DelayAsync(untilNext);
    // Each explosion has to return under the type it was fetched with.
    for (std::size_t place = 0; place < shown.size(); ++place)
        Explosions->Return(items[place]->Type, *shown[place]);
}

} // namespace Vorsk::Game
