/*
 * Checks particle systems and trails by what they draw. A test adds a system with an effect, steps
 * the stage, and then counts the drawn quads or takes their bounds. Effects derive from one puff
 * of still particles, so a test changes only the values it is about. Where several systems are
 * needed in turn, the earlier one is destroyed first, because the bounds cover the whole stage.
 */
#include "Allocations.h"
#include "engine/stage/BoxCollider.h"
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Particles.h"
#include "engine/stage/motion/Trail.h"

#include <gmock/gmock.h>

namespace Engine
{

namespace
{

using namespace std::chrono_literals;

class Particles : public testing::Test
{
protected:
    // Ten particles at once, which stay where they are for a second.
    static ParticleEffect Puff()
    {
        ParticleEffect effect;
        effect.Seconds = 0.1f;
        effect.Bursts = {{0, 10}};
        effect.Speed = ValueRange::Constant(0);
        return effect;
    }

    ParticleSystem& Add(Object& parent, ParticleEffect effect)
    {
        auto& system = parent.AddChild("Effect").Add<ParticleSystem>();
        // Set after the system was added but before a frame has passed, which is early enough for
        // it to start with this effect.
        system.Effect = std::move(effect);
        return system;
    }

    std::vector<Vertex> Drawn()
    {
        RenderQueue queue;
        stage.Draw(queue);
        // Copied, because the queue ends with this call.
        return {queue.Vertices().begin(), queue.Vertices().end()};
    }

    // Four vertices make one particle.
    std::size_t Count() { return Drawn().size() / 4; }

    // What is drawn at the moment, or far away when nothing is.
    float Left()
    {
        const std::vector<Vertex> drawn = Drawn();
        return drawn.empty() ? -1000 : BoundsOf(drawn).Min.x;
    }

    Stage stage;
};

TEST_F(Particles, StartWhereAPoolPutsThemAfterActivation)
{
    ParticleSystem& system = Add(stage.Root(), Puff());
    system.Owner().SetActive(false);
    stage.Step(16ms);
    EXPECT_EQ(Count(), 0u);

    system.Owner().SetActive(true);
    // Moved after activation, as by code that takes an object from a pool. The particles must
    // therefore be born in the next frame, not within SetActive; their left edge is 50 less half
    // their size of 1.
    system.Owner().LocalPosition = {50, 0, 0};
    stage.Step(16ms);
    EXPECT_EQ(Count(), 10u);
    EXPECT_FLOAT_EQ(Left(), 49.5f);
}

TEST_F(Particles, ReportOnceThatTheLastOneIsGoneHereAndBelow)
{
    ParticleSystem& system = Add(stage.Root(), Puff());
    ParticleEffect longer = Puff();
    // The inner effect outlives the outer one by a second. After 1.9 seconds only its ten
    // particles are left, and the outer system still counts as playing.
    longer.Life = ValueRange::Constant(2);
    Add(system.Owner(), longer);
    int reports = 0;
    const Connection stopped = system.Stopped.Connect([&] { ++reports; });

    for (int frame = 0; frame < 19; ++frame)
        stage.Step(100ms);
    EXPECT_EQ(Count(), 10u);
    EXPECT_TRUE(system.IsPlaying());
    EXPECT_EQ(reports, 0);

    // At 2.9 seconds the inner particles are gone as well, and the one report has come.
    for (int frame = 0; frame < 10; ++frame)
        stage.Step(100ms);
    EXPECT_FALSE(system.IsPlaying());
    EXPECT_EQ(reports, 1);

    // Playing the outer system starts the inner one again too, hence twenty.
    system.Play();
    stage.Step(16ms);
    EXPECT_EQ(Count(), 20u);
    system.Stop();
    system.Clear();
    stage.Step(16ms);
    EXPECT_EQ(reports, 2);
}

TEST_F(Particles, FlyOnAfterAStop)
{
    ParticleEffect stream = Puff();
    stream.Loops = true;
    stream.Bursts.clear();
    stream.Rate = 100;
    ParticleSystem& system = Add(stage.Root(), stream);
    stage.Step(0ms);
    stage.Step(300ms);
    // 100 a second for 0.3 seconds; the margin of one allows for rounding at the edge of a frame.
    EXPECT_NEAR(static_cast<double>(Count()), 30, 1);
    system.Stop();
    stage.Step(300ms);
    EXPECT_NEAR(static_cast<double>(Count()), 30, 1);
    // The last particle was born at 0.3 and lives a second; this step reaches 1.4.
    stage.Step(800ms);
    EXPECT_EQ(Count(), 0u);
}

TEST_F(Particles, WithEqualSeedsAreEqual)
{
    ParticleEffect effect = Puff();
    effect.Speed = ValueRange::Between(1, 5);
    effect.Rotation = ValueRange::Between(0, 360);
    ParticleSystem& first = Add(stage.Root(), effect);
    ParticleSystem& second = Add(stage.Root(), effect);
    second.Owner().Name = "Second";
    const auto isSecondLikeFirst = [&]
    {
        stage.Step(16ms);
        stage.Step(100ms);
        const std::vector<Vertex> drawn = Drawn();
        // The systems draw one after the other and stand in the same place, so with equal
        // particles the second half of the vertices repeats the first.
        const auto half = static_cast<std::ptrdiff_t>(drawn.size() / 2);
        return std::equal(drawn.begin(), drawn.begin() + half, drawn.begin() + half,
                          [](const Vertex& a, const Vertex& b) { return a.Position == b.Position; });
    };
    EXPECT_FALSE(isSecondLikeFirst());
    for (ParticleSystem* system : {&first, &second})
    {
        system->Stop();
        system->Clear();
        // A seed beyond the range of a signed 32-bit number has to work too. The old particles are
        // cleared first, so that both systems begin anew from it.
        system->SetSeed(3000000000u);
        system->Play();
    }
    EXPECT_TRUE(isSecondLikeFirst());
}

TEST_F(Particles, StayBehindOrFollowTheirObject)
{
    for (const bool follows : {false, true})
    {
        ParticleEffect effect = Puff();
        effect.FollowsObject = follows;
        ParticleSystem& system = Add(stage.Root(), effect);
        stage.Step(16ms);
        system.Owner().LocalPosition.x = 20;
        system.Owner().LocalScale = {2, 2, 2};
        stage.Step(16ms);
        // A following effect takes on place and scale, 20 - 0.5 * 2 = 19; the other keeps the edge
        // it was born with.
        EXPECT_FLOAT_EQ(Left(), follows ? 19 : -0.5f);
        system.Owner().Destroy();
    }
}

TEST_F(Particles, BounceOffBoxesOnTheirLayersOnly)
{
    Object& floor = stage.Root().AddChild("Floor");
    floor.Layer = 5;
    floor.LocalPosition = {0, -2, 0};
    // The box reaches from -3 to -1, so its upper side is where particles should turn back.
    floor.Add<BoxCollider>().Size = {10, 2};

    ParticleEffect effect = Puff();
    effect.Life = ValueRange::Constant(100);
    // Without size, the drawn bounds are the particles' centres, which can be compared with the
    // floor directly.
    effect.Size = ValueRange::Constant(0);
    effect.Gravity = {0, -10};
    const auto lowest = [&](std::uint32_t layers)
    {
        effect.CollidesWith = layers;
        ParticleSystem& system = Add(stage.Root(), effect);
        float low = 0;
        // 1.6 seconds of free fall at 10 are 12.8 units, well below the -10 that tells a miss. The
        // long life set above matters: in one second a particle would fall only 5.
        for (int frame = 0; frame < 100; ++frame)
        {
            stage.Step(16ms);
            low = std::min(low, BoundsOf(Drawn()).Min.y);
        }
        system.Owner().Destroy();
        return low;
    };
    // One bit for each layer: bit 5 is the floor's, bit 6 is not.
    EXPECT_NEAR(lowest(1u << 5), -1, 0.01);
    EXPECT_LT(lowest(1u << 6), -10);
    floor.SetActive(false);
    EXPECT_LT(lowest(1u << 5), -10);
}

TEST_F(Particles, AskForNoMemoryInSteadyFrames)
{
    ParticleEffect effect = Puff();
    effect.Loops = true;
    effect.Rate = 300;
    // The limit is soon reached at this rate, so the number of particles stays bounded.
    effect.Maximum = 50;
    Add(stage.Root(), effect);
    stage.Root().AddChild("Trail").Add<Trail>();
    // Shared by the frames, so that its memory can be used again after Clear.
    RenderQueue queue;
    const auto frame = [&]
    {
        stage.Step(16ms);
        queue.Clear();
        stage.Draw(queue);
        queue.Sort();
    };
    // 1.6 seconds to warm up, longer than a particle lives, so buffers have grown and particles
    // already die and are replaced before the count is taken.
    for (int count = 0; count < 100; ++count)
        frame();
    const std::size_t before = AllocationCount();
    for (int count = 0; count < 100; ++count)
        frame();
    EXPECT_EQ(AllocationCount(), before);
}

TEST_F(Particles, TrailReachesBackForItsTimeAndNotAcrossAJump)
{
    auto& trail = stage.Root().AddChild("Trail").Add<Trail>();
    trail.Seconds = 0.5f;
    const auto fly = [&](float distance)
    {
        for (int frame = 0; frame < 10; ++frame)
        {
            trail.Owner().LocalPosition.x += distance / 10;
            stage.Step(100ms);
        }
    };
    fly(10);
    // The points at 10, 9, 8, 7 and 6 are up to 0.4 seconds old; the one at 5 has reached 0.5 and
    // is gone.
    EXPECT_NEAR(Left(), 6, 0.01);

    trail.Owner().LocalPosition.x = 100;
    trail.Clear();
    // Ends at 101 in steps of 0.1, so by the same reckoning the trail reaches back to about 100.6.
    fly(1);
    EXPECT_GT(Left(), 100);
}

} // namespace

} // namespace Engine
