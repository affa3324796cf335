#pragma once

#include "engine/stage/Component.h"
#include "switcher/board/GridCoordinate.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Switcher
{
enum class InGameBoosterTypes : std::uint8_t;
}

namespace Vorsk::Game
{

class VorskParticle;
struct SharedViewContainer;

// Shows the boosters that a player uses in the middle of a level. What they do to the board is told by the
// level in its own time; these movements are made to meet it.
class SwitcherInGameBoosterView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> Hammer;
    Engine::Ref<Engine::Object> ShuffleAnimation;
    // Where the boosters of a winning streak fly in from.
    Engine::Ref<Engine::Object> LineBlastStart;
    Engine::Ref<Engine::Object> BombStart;
    Engine::Ref<Engine::Object> ColorBombStart;

    // The cell of a rocket is the one outside the board where it starts.
    void InGameBoosterActivated(const SharedViewContainer& container, Switcher::InGameBoosterTypes booster,
                                Switcher::GridCoordinate cell);
    // Its line blast flies on in its place.
    void LaunchRocket(const SharedViewContainer& container);

    void OnDestroy() override { _whack.End(); }

private:
    Engine::Task<> WhackSequenceAsync(const SharedViewContainer& container, Switcher::GridCoordinate cell);
    void ShowRocket(const SharedViewContainer& container, Switcher::GridCoordinate cell, bool isHorizontal);
    Engine::Task<> ShuffleSequenceAsync(const SharedViewContainer& container);

    Engine::Ref<VorskParticle> _rocket; // that waits for its start
    Engine::TaskScope _whack;           // there is one hammer: the next blow ends the last one
};
BOOST_DESCRIBE_STRUCT(SwitcherInGameBoosterView, (),
                      (Hammer, ShuffleAnimation, LineBlastStart, BombStart, ColorBombStart))

} // namespace Vorsk::Game
