#pragma once

namespace Vorsk::Switcher
{
class ZandorItem;
class ZandorSimulation;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

class PetBoardView;

// Moves the pet and the projectiles between two ticks. What stands still keeps the place that its own
// animations give it.
class ZandorViewBridge
{
public:
    ZandorViewBridge(Switcher::ZandorSimulation& simulation, const PetBoardView& view)
        : _simulation(simulation)
        , _view(view)
    {
    }

    // From 0, the last tick but one, to 1, the last.
    void UpdateInterpolated(float alpha);

private:
    void InterpolateItem(float alpha, const Switcher::ZandorItem& item) const;
    void PullTo(const Switcher::ZandorItem& claw, const Switcher::ZandorItem& pet) const;

    Switcher::ZandorSimulation& _simulation;
    const PetBoardView& _view;
    bool _petWasMoving = false;
};

} // namespace Vorsk::Game
