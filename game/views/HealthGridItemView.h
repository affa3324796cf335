#pragma once

#include "game/views/GridItemView.h"

#include <vector>

namespace Vorsk::Game
{

// An obstacle in one cell that looks worse with every hit.
class HealthGridItemView : public GridItemView
{
public:
    // The one for health 1 first.
    std::vector<Engine::Ref<Engine::Object>> HealthStates;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

protected:
    // The item has less health now.
    virtual void OnHit(int health);

private:
    template <class ItemType>
    bool Follow(Switcher::GridItem& item);
    void ShowHealth(int health) const;
    void LetPieceHop() const;
};
BOOST_DESCRIBE_STRUCT(HealthGridItemView, (GridItemView), (HealthStates))

// A crate loses a plank with every hit.
class BoxGridItemView : public HealthGridItemView
{
public:
    void OnTap() override { Wobble(); }

private:
    void OnHit(int health) override;
};
BOOST_DESCRIBE_STRUCT(BoxGridItemView, (HealthGridItemView), ())

// A milk bottle.
class AppleGridItemView : public HealthGridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTapUp() override { Wobble(); }

private:
    void OnLand(bool flewLeft) const;
};
BOOST_DESCRIBE_STRUCT(AppleGridItemView, (HealthGridItemView), ())

} // namespace Vorsk::Game
