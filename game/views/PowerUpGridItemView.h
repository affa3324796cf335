#pragma once

#include "game/views/GridItemView.h"

#include <functional>

namespace Vorsk::Switcher
{
struct GridCoordinate;
}

namespace Vorsk::Game
{

// What all power-ups show alike: how they come onto the board, and that a colour bomb has armed them. Their
// views stay when the item leaves the board, until its effect is over.
class PowerUpGridItemView : public GridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnSpawn(bool hasOverlay) override;

protected:
    struct Effects
    {
        ParticleView Create;
        ParticleView Highlight;
    };
    virtual Effects OwnEffects() const = 0;

    virtual void Kill();

    // From where the boosters of a winning streak fly in. None: it grows on its cell.
    virtual const Engine::Object* StreakStart() const { return nullptr; }

    // Thrown in from the pet board.
    void FlyFromPetBoard(Switcher::GridCoordinate from, Switcher::GridCoordinate to);

    // Whether the picture and its shadow are seen. They make way for effects.
    void ShowPicture(bool isVisible) const;
    // Ends what has greeted or armed the power-up, before it goes off.
    void StopEffects();

    Engine::Task<> CallLaterAsync(int milliseconds, std::function<void()> call);

private:
    void Greet();
    void Highlight();
    void DropIn(int index);
    void FlyIn(int index, std::function<void()> done);

    bool _fromSim = false;
    Engine::Ref<VorskParticle> _creation;
    Engine::Ref<VorskParticle> _highlight;
};
BOOST_DESCRIBE_STRUCT(PowerUpGridItemView, (GridItemView), ())

} // namespace Vorsk::Game
