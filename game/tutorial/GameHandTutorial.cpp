/*
 * Puts a hand on the board that acts out the move a tutorial step asks for. FindWay turns the step
 * into a start and an end cell, or nothing, and ChooseAnimation turns these into a direction;
 * SetupHand builds the hand from both and keeps it for TeardownHand. Only the latest hand is kept,
 * so an earlier one has to be torn down first.
 */
#include "game/tutorial/GameHandTutorial.h"

#include "core/Debug.h"
#include "engine/stage/Stage.h"
#include "game/tutorial/TutorialSettings.h"
#include "game/views/SwitcherGridView.h"

namespace Vorsk::Game
{

using Shared::TutorialHandAnimation;
using Switcher::TutorialHideType;
using Switcher::TutorialHighlightType;
using Switcher::TutorialMatchType;

namespace
{

constexpr float handScaleFactor = 1.2f; // of a cell

} // namespace

std::optional<GameHandTutorial::Way> GameHandTutorial::FindWay(const Switcher::TutorialStep& step)
{
    const bool isUse = step.HideType == TutorialHideType::OnBoosterUse;
    if (!isUse && step.HideType != TutorialHideType::OnMatch)
        return {};

    // What asks for anything at all has no move to show, unless it is a tap.
    const bool isReminder = step.HighlightType == TutorialHighlightType::UILastPetBoxOnly ||
                            step.HighlightType == TutorialHighlightType::UILastButterflies ||
                            step.TextKey == Switcher::TutorialTextKey::PetLevelGenericReminder;
    const bool isTap = step.ForcedMatchType == TutorialMatchType::Tap;
    if (isReminder || (isUse && step.HighlightType == TutorialHighlightType::UIInGameBooster4Use))
        if (!isUse || !isTap)
            return {};

    const auto& cells = step.MatchingTiles;
    if (cells.empty())
    {
        Debug::LogError("Can't start Hand tutorial with no matching tiles");
        return {};
    }
    // Cells after the second don't matter, and a tap stays on the first.
    return Way{cells[0], cells.size() == 1 || isTap ? cells[0] : cells[1]};
}

TutorialHandAnimation GameHandTutorial::ChooseAnimation(const Way& way, bool petLevel)
{
    // SetupHand turns the hand by 180 degrees on pet levels, so directions are reversed to match:
    // from X 2 to X 3 gives Left there and Right elsewhere.
    const int sign = petLevel ? -1 : 1;
    const int x = sign * (way.To.X - way.From.X);
    const int y = sign * (way.To.Y - way.From.Y);
    if (x == 1)
        return TutorialHandAnimation::Right;
    if (x == -1)
        return TutorialHandAnimation::Left;
    if (y == 1)
        return TutorialHandAnimation::Up;
    // Equal cells end here as a tap, and so do cells two or more apart in a line.
    return y == -1 ? TutorialHandAnimation::Down : TutorialHandAnimation::Tap;
}

void GameHandTutorial::SetupHand(const Switcher::TutorialStep& step, bool petLevel)
{
    const std::optional<Way> way = FindWay(step);
    if (!way)
        return;
    Engine::Object& hand = _gridView.Stage().Instantiate(_settings.GameHandTile, *_gridView.ItemsTransform,
                                                         _gridView.TransformSwitcherCoordToWorld(way->From));
    const float size = handScaleFactor * _gridView.Layout().CellSize;
    hand.LocalScale = {size, size, 1};
    hand.LocalRotation = {0, 0, petLevel ? 180.0f : 0.0f};
    hand.Get<Shared::GameHandTutorialAnimator>().PlayHandAnimation(ChooseAnimation(*way, petLevel));
    _activeHand = hand;
}

void GameHandTutorial::TeardownHand()
{
    if (_activeHand)
        _activeHand->Destroy();
}

} // namespace Vorsk::Game
