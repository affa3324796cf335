#pragma once

#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "switcher/board/TutorialConfig.h"
#include "ui/tutorial/GameHandTutorialAnimator.h"

#include <optional>

namespace Vorsk::Game
{

class SwitcherGridView;
class TutorialSettings;

// The hand that shows on the board what to do.
class GameHandTutorial
{
public:
    GameHandTutorial(SwitcherGridView& gridView, const TutorialSettings& settings)
        : _gridView(gridView)
        , _settings(settings)
    {
    }

    // On levels with a pet the board stands upside down, and the hand with it.
    void SetupHand(const Switcher::TutorialStep& step, bool petLevel);
    void TeardownHand();

    // Where a hand starts and ends; the same cell twice for a tap. Nothing for a step without a hand.
    struct Way
    {
        Switcher::GridCoordinate From;
        Switcher::GridCoordinate To;

        bool operator==(const Way&) const = default;
    };
    static std::optional<Way> FindWay(const Switcher::TutorialStep& step);
    static Shared::TutorialHandAnimation ChooseAnimation(const Way& way, bool petLevel);

private:
    SwitcherGridView& _gridView;
    const TutorialSettings& _settings;
    Engine::Ref<Engine::Object> _activeHand;
};

} // namespace Vorsk::Game
