/*
 * Builds a ladder with one step per feature and holds a bar and a medal at the height the player
 * has reached. Show spawns the steps if there are none yet, places or animates the bar, then waits
 * on _closed, which Hide completes. Two values tie the methods together: SetupForeshadowContainers
 * sets _lastUnlocked, SetupProgressBarAndMedal turns it into _medalHeight, and ScrollToMedal reads
 * that, so they have to run in this order.
 */
#include "world/unlocks/ForeshadowLadderView.h"

#include "analytics/events/Meta.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Layout.h"
#include "ui/controls/FadingView.h"
#include "world/unlocks/ForeshadowConfig.h"
#include "world/unlocks/ForeshadowManager.h"

#include <algorithm>
#include <chrono>
#include <string>

namespace Vorsk::World
{

namespace
{

constexpr const char* name = "ForeshadowBarLadder";

// Steps overlap by so much.
constexpr float overlap = 80;

} // namespace

void ForeshadowLadderView::OnCreate()
{
    // A jump to the medal aims at _medalHeight, which during a climb is already the goal and not
    // the height the medal has got to.
    _clicks.push_back(closeButton->AddListener([this] { Hide(); }));
    for (const auto& button : snapToMedalButtons)
        _clicks.push_back(button->AddListener([this] { ScrollToMedal(0.35f); }));
}

Engine::Task<> ForeshadowLadderView::Show(std::int32_t currentLevel, bool animateLastSeenProgress)
{
    _tracking->UiInteraction(name, "Opened");
    // Has to come before the bar is placed, because it finds _lastUnlocked.
    if (_spawnedContainers.empty())
        SetupForeshadowContainers(currentLevel);
    foreshadowMedalText->Content = std::to_string(currentLevel);
    if (animateLastSeenProgress)
        Start(ClimbAsync());
    else
    {
        SetupProgressBarAndMedal(_lastUnlocked, 0);
        ScrollToMedal(0);
    }
    Owner().Get<Shared::FadingView>().Show();
    // A fresh completion makes this call wait for its own Hide; the one from an earlier opening is
    // already complete and would let it return at once.
    _closed = {};
    co_await _closed;
}

void ForeshadowLadderView::Hide()
{
    _tracking->UiInteraction(name, "Closed");
    Owner().Get<Shared::FadingView>().Hide();
    _closed.Complete();
}

void ForeshadowLadderView::SetupForeshadowContainers(std::int32_t currentLevel)
{
    for (const auto& example : testingContainers)
        example->Owner().SetActive(false);
    for (const auto& [feature, unlocksAt] : _features->GetListOfFeatures())
    {
        // The show gets no step, just its level in eocTopText. The list is sorted by level, so
        // whatever follows it is left out as well.
        if (feature == Shared::FeatureId::EndOfContent)
        {
            eocTopText->Content = std::to_string(unlocksAt);
            break;
        }
        const int place = static_cast<int>(_spawnedContainers.size());
        const bool isOpen = currentLevel >= unlocksAt;
        auto& step = Stage()
                         .Instantiate(place % 2 == 0 ? foreshadowConLeft : foreshadowConRight,
                                      foreshadowItemsRect->Owner())
                         .Get<ForeshadowContainerView>();
        step.SetUp(_config->RequestFeatureData(feature)->sprite, unlocksAt, isOpen);
        // The highlight goes to the first closed step. With unlocks at 5, 10, 20 and 30 and the
        // player at 12, places 0 and 1 are open, _lastUnlocked stays 1, and place 2 is highlighted
        // while place 3 is not. With nothing open, the initial -1 matches place 0.
        if (isOpen)
            _lastUnlocked = place;
        else if (_lastUnlocked == place - 1)
            step.SetHighlighted(true);
        _spawnedContainers.emplace_back(step);
    }
    // GrowLeaves measures the content right afterwards, so the new steps must have been laid out
    // by then.
    Engine::LayOutNow(foreshadowItemsRect->Owner());
    GrowLeaves();
}

void ForeshadowLadderView::GrowLeaves()
{
    Engine::Object& lowest = grassBundleRect->Owner();
    const float height = grassBundleRect->Height();
    // The bundle itself covers the lowest stretch, so copies begin one height up: at 300 in a
    // content of 1000 they go to 300, 600 and 900. The height is also the stride of the loop and
    // must be above zero.
    for (float top = height; top < scrollRect->Content->Height(); top += height)
        Stage().Instantiate(lowest, *lowest.Parent()).LocalPosition.y += top;
}

// The bar leads to the last open step, and on by the part of the way to the next one.
void ForeshadowLadderView::SetupProgressBarAndMedal(int lastUnlocked, float seconds)
{
    const auto next = _features->CalculateCurrentFeature(false);
    const float part =
        next ? static_cast<float>(next->CurrentProgress) / static_cast<float>(next->MaxProgress) : 0;
    const float step = foreshadowConLeft->Root().Get<Engine::Rect>().SizeDelta.y - overlap;
    // Places count from 0, hence the + 1. With a template 280 high a step rises 200; at
    // lastUnlocked 1 and progress 2 of 8 the height is 200 * 2.25 + 100 = 550.
    const float height = step * (static_cast<float>(lastUnlocked) + 1 + part) + 100;
    // Set to the goal even when the medal is about to be tweened, so a ScrollToMedal right after
    // this heads for the same end.
    _medalHeight = progressFillBarRect->Owner().LocalPosition.y + height;
    if (seconds > 0)
    {
        Engine::TweenValue(*progressFillBarRect, progressFillBarRect->SizeDelta.y, height, seconds);
        Engine::MoveYTo(foreshadowMedalRect->Owner(), _medalHeight, seconds);
        return;
    }
    progressFillBarRect->SizeDelta.y = height;
    foreshadowMedalRect->Owner().LocalPosition.y = _medalHeight;
}

Engine::Task<> ForeshadowLadderView::ClimbAsync()
{
    // Begins three steps lower, but not below the foot of the ladder: a _lastUnlocked of 1 gives
    // max(-2, -1) = -1.
    SetupProgressBarAndMedal(std::max(_lastUnlocked - 3, -1), 0);
    ScrollToMedal(0);
    co_await Clock().DelayAsync(std::chrono::milliseconds(1500));
    // Bar, medal and scrolling share the 2.5 seconds, so the view travels along with the medal.
    SetupProgressBarAndMedal(_lastUnlocked, 2.5f);
    ScrollToMedal(2.5f);
}

// To the middle of the screen, as far as the ladder reaches.
void ForeshadowLadderView::ScrollToMedal(float seconds)
{
    // Left over momentum from a swipe would otherwise work against the new position.
    scrollRect->Velocity = {};
    Engine::Object& content = scrollRect->Content->Owner();
    // The higher the medal, the further down the content moves: in a view 1600 high, a medal at
    // 2000 puts it at 800 - 2000 = -1200.
    const float place = scrollRect->Owner().Get<Engine::Rect>().Height() / 2 - _medalHeight;
    if (seconds > 0)
        Engine::MoveYTo(content, place, seconds);
    else
        content.LocalPosition.y = place;
}

} // namespace Vorsk::World
