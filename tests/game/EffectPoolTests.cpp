/*
 * These tests check the factory that lends out effects and takes them back, the making of effects
 * ahead of a level, and the explosions of items. Effects are taken and returned by hand, and the
 * counts of the factory and the addresses of the effects tell whether one was used again. The last
 * two tests go beyond the pool: they play the effects until they end, and compare what an
 * explosion shows with the item it is given.
 */
#include "engine/stage/Object.h"
#include "engine/stage/Template.h"
#include "game/GameTest.h"
#include "game/views/EffectPreWarm.h"
#include "game/views/GridItemExplosionViews.h"
#include "game/views/VfxFactory.h"
#include "game/views/VorskParticle.h"
#include "switcher/items/SandGridItem.h"
#include "switcher/petboard/ZandorSimulation.h"

#include <set>

namespace Vorsk::Game::Testing
{

class EffectPool : public GameTest
{
protected:
    static constexpr auto Kind = ParticleView::BombEffect;

    EffectPool()
        : home(flow.Stage.Root().AddChild("Home"))
        , effects(flow.Services().Get<Engine::Assets>(), home)
    {
    }

    VorskParticle& Take() { return *effects.CreateParticleSystem(Kind); }

    // Declared before the factory, whose constructor is given it: members are set up in the order
    // of their declaration.
    Engine::Object& home;
    VfxFactory effects;
};

TEST_F(EffectPool, TakesTheLatestOnesFirst)
{
    VorskParticle& a = Take();
    VorskParticle& b = Take();
    VorskParticle& c = Take();
    for (VorskParticle* effect : {&a, &b, &c, &a}) // the second time changes nothing
        effects.ReturnParticleSystem(*effect);
    EXPECT_EQ(effects.CountInactive(Kind), 3);
    // The second return of the first effect adds no fourth entry, but it counts for the order. The
    // effects come back from the latest return to the earliest: a, c, b.
    EXPECT_EQ(&Take(), &a);
    EXPECT_EQ(&Take(), &c);
    EXPECT_EQ(&Take(), &b);
}

TEST_F(EffectPool, KeepsNoMoreThanItNeeds)
{
    effects.PreWarm(Kind, 5);
    // The number is the stock to reach and not one to add, so asking for five twice leaves five. A
    // larger request ends at 200.
    effects.PreWarm(Kind, 5);
    EXPECT_EQ(effects.CountInactive(Kind), 5);
    effects.PreWarm(Kind, 250);
    EXPECT_EQ(effects.CountInactive(Kind), 200);
}

TEST_F(EffectPool, SurvivesTheEndOfAParent)
{
    Engine::Object& parent = flow.Stage.Root().AddChild("Parent");
    effects.CreateAndForget(Kind, {}, parent);
    VorskParticle& playing = Take();
    // The forgotten effect hangs below this parent and ends with it. The factory has to go on
    // lending and taking back effects afterwards.
    parent.Destroy();
    Take();
    effects.ReturnParticleSystem(playing);
    EXPECT_EQ(&Take(), &playing);
}

TEST_F(EffectPool, BeginsAnewWithoutWhatIsIdle)
{
    effects.PreWarm(Kind, 3);
    VorskParticle& playing = Take();
    EXPECT_EQ(effects.CountActive(Kind), 1);
    effects.NukeAllEffects();
    // The counts forget the effect that is playing as well, but the object itself must live on:
    // after two frames it is the one effect left below home, even with inactive ones included.
    EXPECT_EQ(effects.CountAll(Kind), 0);
    Step(2);
    ASSERT_EQ(home.AllInTree<VorskParticle>(Engine::Inactive::Include).size(), 1u);
    // An effect lent out before the new beginning can still be returned, and is then the next to
    // be lent.
    effects.ReturnParticleSystem(playing);
    EXPECT_EQ(&Take(), &playing);
}

TEST_F(EffectPool, MakesReadyWhatTheItemsOfALevelShow)
{
    const ReadyEffects ready{
        .WithPetBoard = {{"Checkmark", 2}},
        .ForPetItems = {{Switcher::PetItemType::Larva, Switcher::GridColor::None, {{"PetLarvaHit", 3}}},
                        {Switcher::PetItemType::Mole, Switcher::GridColor::None, {{"PetBoxHit", 4}}}}};
    // The level has a larva but no mole. So the three effects of the larva are made and the four
    // of the mole are not, while the two for the pet board are made whatever the items are.
    const Switcher::PetItemTypeColor items[] = {{Switcher::PetItemType::Larva, Switcher::GridColor::None}};
    PreWarmPetEffects(effects, ready, items);
    EXPECT_EQ(effects.CountInactive(ParticleView::Checkmark), 2);
    EXPECT_EQ(effects.CountInactive(ParticleView::PetLarvaHit), 3);
    EXPECT_EQ(effects.CountInactive(ParticleView::PetBoxHit), 0);
}

TEST_F(EffectPool, EveryEffectCanBePlayedToItsEnd)
{
    std::set<std::string_view> playing;
    std::vector<Engine::Connection> ends;
    // Begins at 1, so the value 0 of the enumeration is left out, as is Amount, which ends the
    // list.
    for (int index = 1; index < static_cast<int>(ParticleView::Amount); ++index)
    {
        const auto view = static_cast<ParticleView>(index);
        const auto effect = effects.CreateNotPooledParticleSystem(view, home);
        ASSERT_TRUE(effect) << NameOf(view);
        if (effect->Seconds == 0) // until somebody ends it
            continue;
        playing.insert(NameOf(view));
        // The value is captured by copy, since it ends with this round of the loop. The set is
        // captured by reference and declared before the connections, so it outlives them.
        ends.push_back(effect->EffectDone.Connect([&playing, view] { playing.erase(NameOf(view)); }));
    }
    // Without this the test would also pass if hardly an effect had a length. The frames that
    // follow make three seconds, in which all of them have to end.
    ASSERT_GT(playing.size(), 100u);
    Step(180);
    EXPECT_EQ(playing, std::set<std::string_view>());
}

TEST_F(EffectPool, ExplosionsFitTheirItems)
{
    using Switcher::GridColor;
    using Switcher::GridItem;
    using Switcher::GridItemConfig;
    using Switcher::GridItemType;
    const GridItem blue(GridItemType::Piece, GridItemConfig::Default, GridColor::Blue);
    const GridItem plain(GridItemType::Piece, GridItemConfig::Default, GridColor::None);
    const GridItem ice(GridItemType::Ice, GridItemConfig::Default, GridColor::None);
    Switcher::SandGridItem sand(GridItemConfig::Health2);
    // The item is held by reference, so a change of the sand's health below is seen through the
    // cases that name it. A piece without a colour falls back to red, and sand at health 2 or an
    // item that is not sand shows nothing in the sand explosion.
    const struct
    {
        const char* Explosion;
        const GridItem& Item;
        int SandHealth;
        std::vector<std::string> Shown;
    } cases[] = {{"Piece", blue, 0, {"Blue"}},  {"Piece", plain, 0, {"Red"}},  {"Ice", ice, 0, {"Effect"}},
                 {"Sand", sand, 0, {"Layer1"}}, {"Sand", sand, 1, {"Layer2"}}, {"Sand", sand, 2, {}},
                 {"Sand", ice, 0, {}}};
    for (const auto& each : cases)
    {
        const auto look = flow.Assets.Get<Engine::Template>(std::string("game/explosions/") + each.Explosion);
        auto& explosion = flow.Stage.Instantiate(look, home).Get<GridItemExplosionView>();
        int stopped = 0;
        const auto connection = explosion.Stopped.Connect([&](GridItemExplosionView&) { ++stopped; });
        sand.Health = each.SandHealth;
        explosion.Play(each.Item);
        std::vector<std::string> shown;
        // Looks below this explosion alone, as those of the earlier cases hang under the same
        // home.
        for (const VorskParticle* effect : explosion.Owner().AllInTree<VorskParticle>(Engine::Inactive::Skip))
            shown.push_back(effect->Owner().Name);
        EXPECT_EQ(shown, each.Shown) << each.Explosion << each.SandHealth;
        Step(120);
        // No case shows more than one effect, so the event comes once when something was shown and
        // not at all when nothing was.
        EXPECT_EQ(stopped, std::ssize(each.Shown));
    }
}

} // namespace Vorsk::Game::Testing
