#include "engine/stage/Object.h"
#include "game/GameTest.h"
#include "game/views/VfxFactory.h"
#include "game/views/VorskParticle.h"

namespace Vorsk::Game::Testing
{

class EffectPool : public GameTest
{
protected:
    static constexpr auto kind = ParticleView::BombEffect;

    EffectPool()
        : home(flow.Stage.Root().AddChild("Home"))
        , effects(flow.Services().Get<Engine::Assets>(), home)
    {
    }

    VorskParticle& Take() { return *effects.CreateParticleSystem(kind); }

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
    EXPECT_EQ(effects.CountInactive(kind), 3);
    EXPECT_EQ(&Take(), &a);
    EXPECT_EQ(&Take(), &c);
    EXPECT_EQ(&Take(), &b);
}

TEST_F(EffectPool, KeepsNoMoreThanItNeeds)
{
    effects.PreWarm(kind, 5);
    effects.PreWarm(kind, 5);
    EXPECT_EQ(effects.CountInactive(kind), 5);
    effects.PreWarm(kind, 250);
    EXPECT_EQ(effects.CountInactive(kind), 200);
}

TEST_F(EffectPool, SurvivesTheEndOfAParent)
{
    Engine::Object& parent = flow.Stage.Root().AddChild("Parent");
    effects.CreateAndForget(kind, {}, parent);
    VorskParticle& playing = Take();
    parent.Destroy();
    Take();
    effects.ReturnParticleSystem(playing);
    EXPECT_EQ(&Take(), &playing);
}

} // namespace Vorsk::Game::Testing
