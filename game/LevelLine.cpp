/*
 * Fits the display over the board to the screen, announces shuffles, sends sparks and presents the
 * result. Follow ties it to one simulation and hides the last result, so it comes before
 * ShowResult for each level.
 */
#include "game/LevelLine.h"

#include "engine/stage/Object.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "engine/stage/interface/Localization.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <algorithm>

namespace Vorsk::Game
{

namespace
{

constexpr float referenceAspect = Engine::ReferenceScreen.x / Engine::ReferenceScreen.y;
constexpr float sparkSeconds = 0.45f; // a little before the power-up appears

} // namespace

void LevelLine::Follow(Switcher::SwitcherSimulation& simulation)
{
    // Without this, following a second level would leave the handlers of the first in place.
    _connections.clear();
    Result->SetActive(false);
    FitScreen();
    _connections.push_back(Stage().Screen.Resized.Connect([this] { FitScreen(); }));

    _connections.push_back(simulation.CommittedShuffle.Connect(
        [this]
        {
            Notice->SetActive(false); // so that a second one starts anew
            Notice->SetActive(true);
        }));
}

// Below a notch, and no wider than a narrow screen.
void LevelLine::FitScreen()
{
    const Engine::Screen& screen = Stage().Screen;
    Engine::Object& top = *Owner().Parent();
    const float size = std::min(1.0f, Camera->Aspect() / referenceAspect);
    top.LocalScale = {size, size, 1};
    // Shrinking pulls the top edge towards the middle, and the first term lifts it back. With a
    // camera size of 10 and a scale of 0.5, the edge falls from 10 to 5 and is raised by 5. The
    // rest lowers it by the height of the unsafe strip.
    top.LocalPosition.y =
        Camera->Size * (1 - size) + Camera->ToWorld(screen.SafeMax).y - Camera->ToWorld(screen.Size).y;
}

Engine::Task<> LevelLine::SendSparkAsync(Engine::Vec3f from, Engine::Vec3f target)
{
    Engine::Object& spark = Stage().Instantiate(*Spark, Owner(), from);
    spark.SetActive(true);
    Engine::RotateBy(spark, {0, 0, 1}, 360, sparkSeconds);
    const Engine::Tween flight =
        Engine::MoveWorldTo(spark, target, sparkSeconds).Ease(Engine::Ease::InOutSine);
    // The turn lasts as long as the flight, so waiting for the flight covers both.
    co_await flight;
    spark.Destroy();
}

void LevelLine::ShowResult(bool isWon)
{
    Title->Content = _texts->Get("Core", isWon ? "Level_Won" : "Level_Lost");
    Invitation->Content = _texts->Get("Core", isWon ? "Level_Next" : "Level_Retry");
    Result->SetActive(true);
    Cheer->SetActive(isWon);
    float delay = 0.25f; // to see how the last move has ended
    Board->LocalScale = {};
    Engine::ScaleTo(*Board, 1, 0.35f).After(delay).Ease(Engine::Ease::OutBack);
    delay += 0.2f;
    for (const auto& part : Cheer->Children())
        if (part->Find<Engine::SpriteRenderer>()) // the stars, one after the other
        {
            // The size is noted before it is set to zero, so each star grows back to its own. The
            // stars start at 0.45, 0.6 and 0.75 seconds, the first while the board is still
            // growing.
            const Engine::Vec3f size = part->LocalScale;
            part->LocalScale = {};
            Engine::ScaleTo(*part, size, 0.35f).After(delay).Ease(Engine::Ease::OutBack);
            delay += 0.15f;
        }
}

} // namespace Vorsk::Game
