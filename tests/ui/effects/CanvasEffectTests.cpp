/*
 * Tests the player that sends particles such as coins across the screen. The fixture registers the
 * effect components, makes a player and keeps its own copy of the coin's data, so each test can
 * change the legs of the flight. A flight is a task that moves on with the stage's frames, so the
 * tests step frames and watch when the task is done, where the particle is and when the callback
 * runs. The last test looks at a single particle's texts, size and rotation without a player.
 */
#include "core/Random.h"
#include "ui/KitTest.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/effects/CanvasEffectTester.h"
#include "ui/effects/Registration.h"

#include <gmock/gmock.h>

#include <chrono>
#include <string>

namespace Vorsk::Shared
{

class CanvasEffectTest : public KitTest
{
protected:
    CanvasEffectTest()
    {
        Provide([this](Engine::ContainerBuilder& builder)
                { builder.Instance(Random).As<Core::RandomSource>(); });
        // The components must be registered before Make builds the prefab that uses them.
        AddCanvasEffects(Components);
        Player = &Make("kit/CanvasEffectPlayer", Stage.Root()).Get<CanvasEffectPlayer>();
        // A copy, so changes made by a test do not reach the player's own data.
        Data = *Player->GetParticleData(CanvasParticleType::Coin);
    }

    // Of a second.
    void Frames(int count, int perSecond = 60)
    {
        for (; count > 0; --count)
            Stage.Step(std::chrono::nanoseconds(std::chrono::seconds(1)) / perSecond);
    }

    // In which frame a flight through these points ends, and in which it passes the middle one.
    std::pair<int, int> Fly(std::vector<float> seconds, int perSecond)
    {
        Data.movementData.clear();
        // The way has one waypoint more than there are legs. For {0.5, 0.7} it runs from x 0 to
        // 100 in 0.5 s and on to 200 in 0.7 s.
        std::vector<Waypoint> way{{0, {}}};
        for (const float each : seconds)
        {
            Data.movementData.push_back({each, Engine::Curve::Linear(), Engine::Curve::Linear()});
            way.push_back({each, way.back().position + Engine::Vec3f{100, 0, 0}});
        }
        CanvasParticle& coin = Player->SpawnParticle(Data.mainEffect, {}, CanvasParticleRenderOrder::Front);
        // The reference turns empty once the particle is destroyed, so it can be asked after the
        // flight, unlike coin.
        const Engine::Ref<CanvasParticle> flying = coin;
        const Engine::Task<> flight = Player->MoveParticle(coin, Data, way, {});
        std::pair<int, int> passed{0, 0};
        // The limit keeps a flight that never ends from hanging the test; it would return 999 as
        // its last frame.
        for (int frame = 1; !flight.IsDone() && frame < 1000; ++frame)
        {
            Frames(1, perSecond);
            // Slightly less than 100, to allow for rounding. Only the first frame that gets there
            // is kept.
            if (!passed.second && flying && flying->Owner().WorldPosition().x >= 99.9f)
                passed.second = frame;
            passed.first = frame;
        }
        EXPECT_FALSE(flying);
        return passed;
    }

    Core::MersenneTwisterRandom Random{25};
    CanvasEffectPlayer* Player;
    CanvasMovingParticleData Data;
};

TEST_F(CanvasEffectTest, FlightsKeepTheirTime)
{
    // 1.4 s are 84 frames at 60 a second, and the flight takes one more. Below, 30 and 42 frames
    // make 73 in the same way, with the middle passed in frame 31.
    EXPECT_EQ(Fly({1.4f}, 60).first, 85);
    EXPECT_EQ(Fly({0.5f, 0.7f}, 60), (std::pair{73, 31}));
    // Slow frames miss no waypoint.
    EXPECT_EQ(Fly({0.5f, 0.7f}, 45).first, 1 + 23 + 32);
    // Four legs cost the one extra frame only once: 1 + 120 = 121.
    EXPECT_EQ(Fly({0.5f, 0.5f, 0.5f, 0.5f}, 60).first, 1 + 4 * 30);
}

TEST_F(CanvasEffectTest, FlightsEndForThoseWhoAwaitThemFirst)
{
    std::string told;
    // Takes the flight by value, so the coroutine itself keeps the task alive while it waits.
    const auto await = [&](Engine::Task<> flight) -> Engine::Task<>
    {
        co_await std::move(flight);
        told += "awaited ";
    };
    const Engine::Task<> waiting = await(Player->SpawnAndMoveParticle(
        Data, {}, {500, 500, 0}, "", [&] { told += "called "; }, true));
    Frames(30);
    EXPECT_EQ(told, "");
    Frames(30);
    // Both happen once the flight ends, but whoever awaits it goes on before the callback is
    // called.
    EXPECT_EQ(told, "awaited called ");
}

TEST_F(CanvasEffectTest, TheTesterSendsOneAfterTheOther)
{
    auto& tester = AddCanvas().AddChild("Tester").Add<CanvasEffectTester>();
    tester.targetTransform = AddCanvas().AddChild("Target");
    tester.testData = Data;
    tester._effectPlayer = *Player;
    tester.spawnInterval = 0.2f;
    // Counts whatever hangs on the front canvas, so the test compares with the number from before.
    const auto flying = [this] { return Player->GetFrontCanvas().Children().size(); };
    const std::size_t before = flying();
    // 28 frames are about 0.47 s, long enough for two intervals of 0.2 s but not for a third.
    Frames(28);
    EXPECT_EQ(flying() - before, 2u);
}

TEST_F(CanvasEffectTest, FlightsFollowTheirTarget)
{
    Engine::Object& target = AddCanvas().AddChild("Target");
    auto& area = target.Add<Engine::Rect>();
    target.SetWorldPosition({100, 100, 0});
    Data.hasVelocity = false;
    Data.movementData = {{0.8f, Engine::Curve::Linear(), Engine::Curve::Linear()}};
    // Given a rect instead of a fixed point, the flight must aim at where the rect is now, not
    // where it was at the start.
    const Engine::Task<> flight = Player->SpawnAndMoveParticle(Data, {}, area, "", {});
    const Engine::Ref<CanvasParticle> coin = Player->GetFrontCanvas().FindInTree<CanvasParticle>();
    Frames(10);
    target.SetWorldPosition({900, 300, 0});
    Engine::Vec3f last;
    while (!flight.IsDone())
    {
        // Read before each step, as the particle may no longer exist after the step that ends the
        // flight.
        last = coin->Owner().WorldPosition();
        Frames(1);
    }
    // The last position seen is short of the goal. Over the 48 frames of 0.8 s, a way of 900 is
    // about 19 a frame, which 40 leaves room for.
    EXPECT_NEAR(last.x, 900, 40);
    EXPECT_NEAR(last.y, 300, 40);
}

TEST_F(CanvasEffectTest, NothingFliesWithoutAWay)
{
    Data.movementData.clear();
    EXPECT_THROW(static_cast<void>(Player->SpawnAndMoveParticle(Data, {}, {500, 500, 0}, "", {}, false)),
                 Engine::InvalidOperationError);
    // The call must fail before it leaves a particle on the canvas.
    EXPECT_FALSE(Player->GetFrontCanvas().FindInTree<CanvasParticle>());
    CanvasParticle& coin = Player->SpawnParticle(Data.mainEffect, {}, CanvasParticleRenderOrder::Front);
    // Waypoints alone are not enough: without movement data for the leg, this fails as well.
    EXPECT_THROW(static_cast<void>(Player->MoveParticle(coin, Data, {{}, {1, {500, 500, 0}}}, {})),
                 Engine::InvalidOperationError);
}

TEST_F(CanvasEffectTest, AllEndTogetherOnceTheSceneSaysSo)
{
    int calls = 0;
    const auto send = [&]
    {
        return Player->SpawnAndMoveParticle(
            Data, {}, {500, 500, 0}, "", [&] { ++calls; }, false);
    };
    const Engine::Task<> first = send();
    const Engine::Task<> second = send();
    Frames(3);
    // Ends the running flights on the spot and still calls their callbacks, so nobody waits for a
    // coin that will not land.
    Player->DisableAllActiveEffects();
    EXPECT_TRUE(first.IsDone() && second.IsDone());
    EXPECT_EQ(calls, 2);
    // The player stays disabled: a later flight is over as soon as it is sent, with its callback
    // called and no particle made.
    EXPECT_TRUE(send().IsDone());
    EXPECT_EQ(calls, 3);
    EXPECT_FALSE(Player->GetFrontCanvas().FindInTree<CanvasParticle>());
}

TEST_F(CanvasEffectTest, FlightsEndAlthoughACounterHasGone)
{
    const auto send = [&]
    {
        return Player->SpawnAndMoveParticle(
            Data, {}, {500, 500, 0}, "", [] { throw Engine::InvalidOperationError("The counter has gone."); },
            false);
    };
    const Engine::Task<> first = send();
    const Engine::Task<> second = send();
    // The first callback to throw must neither escape from here nor keep the second flight from
    // ending.
    Player->DisableAllActiveEffects();
    EXPECT_TRUE(first.IsDone() && second.IsDone());
    EXPECT_FALSE(Player->GetFrontCanvas().FindInTree<CanvasParticle>());
}

TEST_F(CanvasEffectTest, BurstsGoByThemselves)
{
    Player->SpawnAndForget(Data.mainEffect, {}, CanvasParticleRenderOrder::Back);
    // Searched from the player's owner and not from the front canvas, since this burst is sent to
    // the back.
    EXPECT_TRUE(Player->Owner().FindInTree<CanvasParticle>());
    Frames(1);
    EXPECT_FALSE(Player->Owner().FindInTree<CanvasParticle>());
    EXPECT_FALSE(Player->GetParticleData(CanvasParticleType::BreakLock));
}

TEST_F(CanvasEffectTest, ParticlesShowTextsAndMultipliers)
{
    Engine::Object& canvas = AddCanvas();
    auto& particle = canvas.AddChild("Particle").Add<CanvasParticle>();
    particle.text = canvas.AddChild("Text").Add<Engine::Text>();
    particle.multiplierText = canvas.AddChild("Multiplier").Add<Engine::Text>();
    particle.animation = canvas.AddChild("Clips").Add<Engine::ClipPlayer>();
    particle.multiplierShow = std::make_shared<Engine::Clip>();
    particle.text->Content = "10";
    particle.SetupText("", "", 1);
    EXPECT_EQ(particle.text->Content, "10");
    EXPECT_FALSE(particle.multiplierText->Owner().IsActive());
    // A multiplier of 1 hid its text; 3 is written as x3 and starts the clip.
    particle.SetupText("50", "100", 3);
    EXPECT_EQ(particle.text->Content, "50");
    EXPECT_EQ(particle.SecondText, "100");
    EXPECT_EQ(particle.multiplierText->Content, "x3");
    EXPECT_TRUE(particle.animation->IsPlaying());

    particle.image = canvas.AddChild("Image").Add<Engine::Image>();
    auto& size = particle.image->Owner().Add<Engine::Rect>();
    size.SetSize({250, 100});
    particle.SetSpriteSize(7, 7, {1, 1}, true);
    // With the last argument true the picture keeps its proportions and the 7 by 7 is not used:
    // 250 by 100 is scaled by 0.4, so that the longer side becomes 100.
    EXPECT_EQ(size.Size(), (Engine::Vec2f{100, 40}));

    // Up to the right by 45 degrees, and its mirror image.
    particle.SetRotation({-100, -100, 0}, false);
    EXPECT_NEAR(particle.Owner().LocalRotation.z, 45, 0.01f);
    particle.SetRotation({-100, 100, 0}, true);
    // Angles read back between 0 and 360, so 45 degrees the other way is 315.
    EXPECT_NEAR(particle.Owner().LocalRotation.z, 315, 0.01f);
}

} // namespace Vorsk::Shared
