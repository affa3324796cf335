#include "ui/views/ChestContentTab.h"

#include "engine/stage/Stage.h"
#include "ui/screen/UIUtils.h"

namespace Vorsk::Shared
{

void ChestContentTab::Initialise(const RewardIconFactory& rewardIconFactory)
{
    _rewardIconFactory = &rewardIconFactory;
    for (const auto& row : containers)
        for (int column = 0; column < LayoutWidth; ++column)
        {
            _items.emplace_back(Stage().Instantiate(_rewardItemView, row->Owner()).Get<RewardItemView>());
            _items.back()->Owner().SetActive(false);
        }
    _closed = _buttonView->AddListener([this] { OnHide(); });
}

void ChestContentTab::OnShow(const Reward& reward, Engine::Rect& rect, bool flipped, bool xFlip)
{
    _haptics->LightHaptic();
    if (Owner().IsActiveSelf() || (_previousRect == &rect && _previousReward == reward.CurrencyAmounts))
    {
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
    for (const auto& row : containers)
        row->Owner().SetActive(false);
    for (std::size_t index = 0; index < _items.size(); ++index)
    {
        const bool isUsed = index < reward.CurrencyAmounts.size();
        _items[index]->Owner().SetActive(isUsed);
        if (!isUsed)
            continue;
        _items[index]->Owner().Parent()->SetActive(true);
        _rewardIconFactory->CreateIcon(*_items[index], reward.CurrencyAmounts[index]);
    }
}

void ChestContentTab::Place(const Engine::Rect& chest, bool flipped)
{
    layoutGroup->Padding.Bottom = flipped ? 80 : 100;
    layoutGroup->Padding.Top = flipped ? 22 : -22;
    tooltipBg->Picture = tooltipsBgs[flipped ? 1 : 0];
    const float offset = flipped ? -1.5f * chest.Height() - 40 : 40;
    Engine::Vec3f place = chest.Owner().WorldPosition();
    place.x += flipped ? chest.Width() / 2 : 0;
    place.y += GetCorrectResolutionValue(Stage().Screen.Size, offset);
    Owner().SetWorldPosition({place.x, place.y, 0});
}

// The bubble alone: its rows still read from left to right.
void ChestContentTab::Mirror(bool isMirrored)
{
    const Engine::Vec3f scale{isMirrored ? -1.0f : 1.0f, 1, 1};
    rectTransform->Owner().LocalScale = scale;
    for (const auto& row : layoutGroup->Owner().Children())
        row->LocalScale = scale;
}

void ChestContentTab::OnHide()
{
    _previousRect = nullptr;
    Owner().SetActive(false);
}

} // namespace Vorsk::Shared
