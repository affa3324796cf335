#pragma once

#include "engine/stage/motion/Clip.h"
#include "game/views/CoinSwitcherSpawnHandle.h"
#include "game/views/GridItemView.h"
#include "switcher/board/GridCoordinate.h"

namespace Vorsk::Game
{

// Sits on an item and rides along, until a hit lets it fly.
class InsectGridItemView : public GridItemView
{
public:
    Engine::Ref<Engine::ClipPlayer> Wings;

    void Construct(CoinSwitcherSpawnHandle& collector) { _collector = &collector; }

protected:
    virtual void TakeOff();
    virtual void Settle();

    // From the pet board. One that turns to another cell starts over.
    void FlyIn(Switcher::GridCoordinate from, Switcher::GridCoordinate to, int ticks);
    void FlyAway();

private:
    void FlyOffBoard();
    Engine::Task<> FoldWingsAsync();

    CoinSwitcherSpawnHandle* _collector = nullptr;
};
BOOST_DESCRIBE_STRUCT(InsectGridItemView, (GridItemView), (Wings))

class ButterflyGridItemView : public InsectGridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
};
BOOST_DESCRIBE_STRUCT(ButterflyGridItemView, (InsectGridItemView), ())

// The first hit only opens its shell.
class LadybugGridItemView : public InsectGridItemView
{
public:
    Engine::Ref<Engine::Object> Closed;
    Engine::Ref<Engine::Object> Open;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

private:
    void TakeOff() override;
    void Settle() override;
    void ShowOpen(bool isOpen) const;
    void OnHit();

    bool _isHit = false;
};
BOOST_DESCRIBE_STRUCT(LadybugGridItemView, (InsectGridItemView), (Closed, Open))

} // namespace Vorsk::Game
