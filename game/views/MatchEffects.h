#pragma once

namespace Vorsk::Switcher
{
struct Match;
}

namespace Vorsk::Game
{

class RippleController;
class SwitcherGridView;
class VfxFactory;

// What a match shows besides its pieces: one ring around all of them, and a push at its neighbours. In a
// cascade each match is a size larger than the one before.
class MatchEffects
{
public:
    MatchEffects(SwitcherGridView& view, VfxFactory& effects, RippleController& ripples)
        : _view(view)
        , _effects(effects)
        , _ripples(ripples)
    {
    }

    void Show(const Switcher::Match& match);
    // The player has made a move. What follows is its cascade.
    void BeginCascade() { _step = 0; }

private:
    SwitcherGridView& _view;
    VfxFactory& _effects;
    RippleController& _ripples;
    int _step = 0;
};

} // namespace Vorsk::Game
