/*
 * Draws the winning streak, either still or with a step of animation. SetStreak sets up the whole
 * picture; AnimateSetStreak starts from it and lets a clip show the last step. The clip's name and
 * the time it had reached at OnHide are kept, so that the next showing can tell whether it was cut
 * off.
 */
#include "levels/start/StreakPanelView.h"

#include "engine/stage/Object.h"

#include <algorithm>
#include <chrono>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

namespace
{

constexpr const char* streakAnimPrefix = "StreakBar_";
constexpr float shortTime = 0.05f;

} // namespace

void StreakPanelView::ShowNumber(int streak)
{
    streakText->Content = std::to_string(streak) + "/" + std::to_string(MaxStreak);
}

void StreakPanelView::SetStreak(int streak)
{
    streak = std::clamp(streak, 0, MaxStreak);
    for (int segment = 0; segment < MaxStreak; ++segment)
    {
        Engine::Image& image = *streakBar[static_cast<std::size_t>(segment)];
        image.Tint = {};
        image.Owner().SetActive(segment < streak);
    }
    ShowNumber(streak);
    for (const auto& glow : barGlowing)
        glow->SetActive(false);
    int item = 0;
    for (const StreakBallParts& ball : itemsAvailable)
    {
        // Picks the place for the current crowd. At streak 2 a thing with four places shows 2 + 4
        // - 4 - 1 = 1, one with three shows 0; at streak 4 both show their last.
        const int shown = streak + static_cast<int>(ball.parts.size()) - MaxStreak - 1;
        for (int part = 0; part < static_cast<int>(ball.parts.size()); ++part)
            ball.parts[static_cast<std::size_t>(part)]->SetActive(item < streak && part == shown);
        ball.parent->SetActive(item++ < streak);
    }
    closedParent->SetActive(streak == 0);
    openParent->SetActive(streak != 0);
    if (streak != 0)
        for (const auto& part : ballParts)
            part->SetActive(true);
}

void StreakPanelView::AnimateSetStreak(int from, int to)
{
    _step.End();
    streakAnim->Stop();
    from = std::clamp(from, 0, MaxStreak);
    to = std::clamp(to, 0, MaxStreak);
    // From 3 to 1 plays 0to1, not a fall.
    if (0 < to && to < from) // lost, and grown anew since
        from = to - 1;
    SetStreak(from);
    // From 1 to 4 plays just 3to4. A fall to 0 keeps its start, as in 3to0.
    if (from != to)
        _step.Start(PlayStepAsync(from < to ? to - 1 : from, to));
    else if (!_lastPlayedClip.empty() && _timeOnHide > shortTime &&
             streakAnim->Length(_lastPlayedClip) > _timeOnHide + shortTime)
        streakAnim->Play(_lastPlayedClip);
}

Engine::Task<> StreakPanelView::PlayStepAsync(int from, int to)
{
    co_await Clock().DelayAsync(350ms);
    _lastPlayedClip = streakAnimPrefix + std::to_string(from) + "to" + std::to_string(to);
    // Reset, so that a clip counts as cut off only after OnHide has noted its time.
    _timeOnHide = 0;
    streakAnim->Play(_lastPlayedClip);
    co_await Clock().DelayAsync(50ms);
    ShowNumber(to);
}

void StreakPanelView::OnHide()
{
    if (!_lastPlayedClip.empty())
        _timeOnHide = streakAnim->Time();
}

} // namespace Vorsk::Shared
