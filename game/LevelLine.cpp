#include "game/LevelLine.h"

#include "engine/stage/Guard.h"
#include "engine/stage/Object.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Template.h"
#include "engine/stage/Tween.h"
#include "engine/stage/interface/Localization.h"
#include "game/views/GoalView.h"
#include "switcher/items/Goals.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/lookups/GridItemRegistry.h"

#include <algorithm>

namespace Vorsk::Game
{

namespace
{

constexpr float referenceAspect = Engine::ReferenceScreen.x / Engine::ReferenceScreen.y;
constexpr float goalDistance = 0.82f;
constexpr float goalsWidth = 2.72f;
constexpr float sparkSeconds = 0.45f; // a little before the power-up appears

constexpr int fewMoves = 5;
constexpr Engine::Color calm{1, 1, 1, 1};
constexpr Engine::Color urgent{1, 0.89f, 0.37f, 1};

} // namespace

void LevelLine::Follow(Switcher::SwitcherSimulation& simulation)
{
    _connections.clear();
    _goals.clear();
    Goals->DestroyChildren();
    Result->SetActive(false);
    FitScreen();
    _connections.push_back(Stage().Screen.Resized.Connect([this] { FitScreen(); }));

    Switcher::IGoalsHandler& handler = simulation.GetGoalsHandler();
    const std::vector<Switcher::Goal> goals = handler.GetCurrentGoalItems();
    const auto count = static_cast<float>(goals.size());
    const float distance = std::min(goalDistance, goalsWidth / count);
    for (std::size_t i = 0; i < goals.size(); ++i)
        AddGoal({goals[i].Type, goals[i].Color}, goals[i].Amount,
                (static_cast<float>(i) - (count - 1) / 2) * distance);
    ShowMoves(simulation.Moves().Amount());
    ShowGoalsInTurn();

    _connections.push_back(handler.GoalCountChanged.Connect(
        [this](Switcher::GridItemType type, Switcher::GridColor color, int amount)
        {
            if (GoalView* goal = Find(type, color))
                goal->SetCount(amount);
        }));
    _connections.push_back(
        simulation.MoveCountChanged.Connect([this](int amount, bool) { ShowMoves(amount); }));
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
    top.LocalPosition.y =
        Camera->Size * (1 - size) + Camera->ToWorld(screen.SafeMax).y - Camera->ToWorld(screen.Size).y;
}

void LevelLine::AddGoal(Switcher::GridItemTypeColor look, int amount, float place)
{
    auto& goal = Stage().Instantiate(*GoalTemplate, *Goals).Get<GoalView>();
    goal.Owner().LocalPosition.x = place;
    goal.SetCount(amount);
    _goals.emplace_back(look, goal);
    const auto show = [&](Switcher::GridColor color, Engine::Vec2f middle, float size)
    {
        Engine::Guard(
            [&]
            {
                const Shared::GridItemDefinition* definition = _items->GetDefinition(look.Type, color);
                goal.AddPicture(_assets->Get<Engine::Sprite>(definition ? definition->GoalIcon.Path : ""),
                                middle, size);
            });
    };
    if (_items->GetDefinition(look.Type, look.Color))
        return show(look.Color, {}, 1);
    show(Switcher::GridColor::Red, {-0.26f, 0.26f}, 0.57f);
    show(Switcher::GridColor::Blue, {0.26f, 0.26f}, 0.57f);
    show(Switcher::GridColor::Green, {-0.26f, -0.26f}, 0.57f);
    show(Switcher::GridColor::Yellow, {0.26f, -0.26f}, 0.57f);
}

void LevelLine::ShowGoalsInTurn()
{
    float delay = 0.25f;
    for (const auto& [look, goal] : _goals)
    {
        goal->Owner().LocalScale = {};
        Engine::ScaleTo(goal->Owner(), 1, 0.3f).After(delay).Ease(Engine::Ease::OutBack);
        delay += 0.08f;
    }
}

void LevelLine::ShowMoves(int amount)
{
    const bool isUrgent = amount <= fewMoves;
    Moves->Content = std::to_string(amount);
    Moves->Style.Top = Moves->Style.Bottom = isUrgent ? urgent : calm;
    Engine::Object& moved = isUrgent ? *Moves->Owner().Parent() : Moves->Owner();
    Engine::FinishTweens(moved);
    Engine::PunchScale(moved, {0.2f, 0.2f, 0}, 0.25f, 4, 0.3f);
}

GoalView* LevelLine::Find(Switcher::GridItemType type, Switcher::GridColor color) const
{
    const auto found = std::ranges::find(_goals, Switcher::GridItemTypeColor{type, color},
                                         [](const auto& goal) { return goal.first; });
    return found == _goals.end() ? nullptr : found->second.Get();
}

Engine::Vec3f LevelLine::GetTargetPos(Switcher::GridItemType type, Switcher::GridColor color) const
{
    const GoalView* goal = Find(type, color);
    return goal ? goal->Picture->WorldPosition() : Goals->WorldPosition();
}

Engine::Task<> LevelLine::SendSparkAsync(Engine::Vec3f target)
{
    Engine::Object& spark = Stage().Instantiate(*Spark, Owner(), Moves->Owner().WorldPosition());
    spark.SetActive(true);
    Engine::RotateBy(spark, {0, 0, 1}, 360, sparkSeconds);
    const Engine::Tween flight =
        Engine::MoveWorldTo(spark, target, sparkSeconds).Ease(Engine::Ease::InOutSine);
    co_await flight;
    spark.Destroy();
}

Engine::Task<> LevelLine::PraiseAsync()
{
    Praise->SetActive(true);
    Praise->LocalScale = {0.3f, 0.3f, 1};
    const Engine::Tween tween = Engine::Sequence(*Praise)
                                    .Then(Engine::ScaleTo(*Praise, 1, 0.4f).Ease(Engine::Ease::OutBack))
                                    .Wait(0.6f)
                                    .Then(Engine::ScaleTo(*Praise, 0, 0.2f).Ease(Engine::Ease::InBack))
                                    .Play();
    co_await tween;
    Praise->SetActive(false);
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
            const Engine::Vec3f size = part->LocalScale;
            part->LocalScale = {};
            Engine::ScaleTo(*part, size, 0.35f).After(delay).Ease(Engine::Ease::OutBack);
            delay += 0.15f;
        }
}

} // namespace Vorsk::Game
