/*
 * Initialise creates all item views once, and OnShow then only fills, places and mirrors them, so
 * it has to come first. The remembered chest marks the bubble as open: a task waits for changes of
 * the screen and places the bubble again as long as there is one.
 */
#include "ui/views/ChestContentTab.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"
#include "ui/screen/UIUtils.h"

#include <algorithm>

namespace Vorsk::Shared
{

void ChestContentTab::Initialise(const RewardIconFactory& rewardIconFactory)
{
    // Only the address is kept, so the factory must outlive the use of this tab.
    _rewardIconFactory = &rewardIconFactory;
    for (const auto& row : containers)
    {
        auto& items = _items.emplace_back();
        for (int column = 0; column < LayoutWidth; ++column)
            items.emplace_back(Stage().Instantiate(_rewardItemView, row->Owner()).Get<RewardItemView>());
    }
    _closed = _buttonView->AddListener([this] { OnHide(); });
    Start(
        [](ChestContentTab& tab) -> Engine::Task<>
        {
            while (true)
            {
                co_await tab.Stage().Screen.Resized;
                co_await tab.Clock().NextFrame(); // until the whole interface knows it
                if (!tab._previousRect)
                    continue;
                Engine::LayOutNow(*tab.Owner().Parent()); // the chest moves first
                // The picture that Place set last tells whether the bubble was flipped.
                tab.Place(*tab._previousRect, tab.tooltipBg->Picture == tab.tooltipsBgs[1]);
            }
        }(*this));
}

void ChestContentTab::OnShow(const Reward& reward, Engine::Rect& rect, bool flipped, bool xFlip)
{
    _haptics->LightHaptic();
    // An open bubble is closed by this call, whichever chest it names; the next call opens it
    // again.
    if (Owner().IsActiveSelf() || (_previousRect == &rect && _previousReward == reward.CurrencyAmounts))
    {
        // Without a chest the task that waits for resizing leaves the hidden bubble alone.
        _previousRect = nullptr;
        Owner().SetActive(false);
        return;
    }
    _previousRect = rect;
    _previousReward = reward.CurrencyAmounts;
    Fill(reward);
    Place(rect, flipped);
    Mirror(xFlip);
    Owner().SetActive(true);
    animation->Play(xFlip ? toolTipInNX : toolTipIn);
}

void ChestContentTab::Fill(const Reward& reward)
{
    std::size_t next = 0;
    for (std::size_t row = 0; row < _items.size(); ++row)
    {
        // A row shows if something is left for it. With three columns, four rewards fill the first
        // row and put one in the second; a third row is hidden.
        containers[row]->Owner().SetActive(next < reward.CurrencyAmounts.size());
        for (int column = 0; const auto& item : _items[row])
        {
            // Items past LayoutWidth are hidden, should it have been lowered since they were made.
            // What finds no free item is not shown.
            const bool isUsed = column++ < LayoutWidth && next < reward.CurrencyAmounts.size();
            item->Owner().SetActive(isUsed);
            if (isUsed)
                _rewardIconFactory->CreateIcon(*item, reward.CurrencyAmounts[next++]);
        }
    }
}

void ChestContentTab::Place(const Engine::Rect& chest, bool flipped)
{
    layoutGroup->Padding.Bottom = flipped ? 80 : 100;
    layoutGroup->Padding.Top = flipped ? 22 : -22;
    tooltipBg->Picture = tooltipsBgs[flipped ? 1 : 0];
    // Upwards is positive. For a chest 200 high, flipped gives -1.5 * 200 - 40 = -340, before the
    // correction for the screen's shape.
    const float offset = flipped ? -1.5f * chest.Height() - 40 : 40;
    Engine::Vec3f place = chest.Owner().WorldPosition();
    place.x += flipped ? chest.Width() / 2 : 0;
    place.y += GetCorrectResolutionValue(Stage().Screen.Size, offset);
    Owner().SetWorldPosition({place.x, place.y, 0});
    StayOnScreen();
}

void ChestContentTab::StayOnScreen()
{
    constexpr float margin = 16;
    // The size read below depends on the rows that Fill has just switched on or off.
    Engine::LayOutNow(Owner());
    const Engine::Vec2f screen = Engine::Canvas::FromScreen(Stage().Screen, Stage().Screen.Size);
    const Engine::Vec2f half = rectTransform->Size() * 0.5f;
    Engine::Vec3f place = Owner().WorldPosition();
    // std::max keeps the bounds in order, as std::clamp demands. In an interface 1080 wide, a
    // bubble of 1100 has the bounds 566 and 514, so both become 566.
    place.x = std::clamp(place.x, half.x + margin, std::max(half.x + margin, screen.x - half.x - margin));
    Owner().SetWorldPosition(place);
}

// The bubble alone: its rows still read from left to right.
void ChestContentTab::Mirror(bool isMirrored)
{
    const Engine::Vec3f scale{isMirrored ? -1.0f : 1.0f, 1, 1};
    rectTransform->Owner().LocalScale = scale;
    // Mirrored by the bubble and again by themselves, the rows come out upright: -1 * -1 = 1.
    for (const auto& row : layoutGroup->Owner().Children())
        row->LocalScale = scale;
}

void ChestContentTab::OnHide()
{
    // Cleared so that the next request for this chest opens the bubble instead of counting as a
    // repeat.
    _previousRect = nullptr;
    Owner().SetActive(false);
}

} // namespace Vorsk::Shared
