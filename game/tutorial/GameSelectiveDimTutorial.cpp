#include "game/tutorial/GameSelectiveDimTutorial.h"

#include "engine/stage/Camera.h"
#include "game/hud/GameScreenView.h"
#include "game/views/GridItemView.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/GridItem.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/tutorial/ArrowPointerSystem.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

namespace Vorsk::Game
{

using Shared::Consumable;
using Switcher::GridItemType;
using Switcher::TutorialHighlightType;
using Switcher::TutorialTextKey;

namespace
{

constexpr std::pair<TutorialHighlightType, Consumable> boosterSteps[] = {
    {TutorialHighlightType::UIInGameBooster1Unlock, Consumable::InGameBooster1},
    {TutorialHighlightType::UIInGameBooster2Unlock, Consumable::InGameBooster2},
    {TutorialHighlightType::UIInGameBooster3Unlock, Consumable::InGameBooster3},
    {TutorialHighlightType::UIInGameBooster4Unlock, Consumable::InGameBooster4}};

constexpr std::pair<TutorialHighlightType, GridItemType> itemSteps[] = {
    {TutorialHighlightType::BoxOnly, GridItemType::Box},
    {TutorialHighlightType::BottleOnly, GridItemType::Apple},
    {TutorialHighlightType::CoconutOnly, GridItemType::Walnut},
    {TutorialHighlightType::StoneOnly, GridItemType::Stone},
    {TutorialHighlightType::SodaBoxOnly, GridItemType::Soda},
    {TutorialHighlightType::BearOnly, GridItemType::Cuckoo},
    {TutorialHighlightType::ButterflyOnly, GridItemType::Butterfly},
    {TutorialHighlightType::CloudOnly, GridItemType::Cloud},
    {TutorialHighlightType::MusicBoxOnly, GridItemType::MusicBox},
    {TutorialHighlightType::IceOnly, GridItemType::Ice},
    {TutorialHighlightType::PetBoxOnly, GridItemType::PetBox},
    {TutorialHighlightType::FireworkOnly, GridItemType::Firework},
    {TutorialHighlightType::BottleSpawnerOnly, GridItemType::BottleSpawner}};

template <class Table>
const auto* Find(const Table& table, TutorialHighlightType highlight)
{
    const auto found = std::ranges::find(table, highlight, [](const auto& row) { return row.first; });
    return found == std::end(table) ? nullptr : &found->second;
}

bool IsAboutUse(TutorialTextKey key)
{
    return key == TutorialTextKey::FirstInBoosterUse || key == TutorialTextKey::SecondInBoosterUse ||
           key == TutorialTextKey::ThirdInBoosterUse || key == TutorialTextKey::FourthInBoosterUse;
}

} // namespace

void GameSelectiveDimTutorial::SetupDim(const Switcher::TutorialStep& step)
{
    if (const Consumable* booster = Find(boosterSteps, step.HighlightType))
        PointAtBooster(*booster);
    else if (const GridItemType* item = Find(itemSteps, step.HighlightType))
        LightUp(*item);
    if (IsAboutUse(step.TextKey))
        _aboveDimmer.AttachAsChild(_screen.boosterActiveView->Owner());
}

void GameSelectiveDimTutorial::PointAtBooster(Consumable booster)
{
    BoosterInGameItemView& button = _screen.bottomBarView->FetchBooster(booster);
    button.EnableTutorialHand();
    _arrowPointerSystem.ShowArrowPointerOnScreen(button.Owner(), *_gridView.Camera, {75, -300},
                                                 booster == Consumable::InGameBooster4 ? 180 : 200);
    _gridView.Start(_aboveDimmer.EnableDimmer(false));
    _aboveDimmer.AttachAsChild(button.Owner());
    _isIngameBoosterDimActive = true;
}

void GameSelectiveDimTutorial::LightUp(GridItemType type)
{
    for (GridItemView* view : _gridView.Views.GetAllItemsOf())
        if (view->Item().Type == type)
        {
            view->OnTutorialHighlight();
            _highlightedItems.emplace_back(view);
        }
}

void GameSelectiveDimTutorial::TeardownDim(bool inGameBooster)
{
    _arrowPointerSystem.HideArrowPointer();
    for (const Engine::Ref<GridItemView>& view : std::exchange(_highlightedItems, {}))
        if (view)
            view->OnDisableTutorialHighlight();
    if (!std::exchange(_isIngameBoosterDimActive, false))
        return;
    for (const auto& button : _screen.bottomBarView->boosters)
        button->DisableTutorialHand();
    if (!inGameBooster)
        _gridView.Start(_aboveDimmer.DisableDimmer(true));
}

} // namespace Vorsk::Game
