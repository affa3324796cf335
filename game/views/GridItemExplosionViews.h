#pragma once

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "switcher/board/GridItemType.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Switcher
{
class GridItem;
}

// Explosions for templates and scenes that know an item but not its effects. The board itself takes effects
// from the VfxFactory.
namespace Vorsk::Game
{

class VorskParticle;

// Plays what fits an item. Its effects are children, switched off until then.
class GridItemExplosionView : public Engine::Component
{
public:
    // The effect that was played has ended.
    Engine::Event<GridItemExplosionView&> Stopped;

    virtual void Play(const Switcher::GridItem& item) = 0;
    virtual void StopAll() {}

protected:
    void Show(const Engine::Ref<VorskParticle>& effect);

private:
    Engine::Connection _ended;
};

// Of a blocker or a bomb, which look the same each time.
class GridItemBlockerExplosionView final : public GridItemExplosionView
{
public:
    Engine::Ref<VorskParticle> Effect;

    void Play(const Switcher::GridItem&) override { Play(); }
    void Play() { Show(Effect); }
};
BOOST_DESCRIBE_STRUCT(GridItemBlockerExplosionView, (), (Effect))

class GridItemPieceExplosionView final : public GridItemExplosionView
{
public:
    Engine::Ref<VorskParticle> Red; // also without a colour
    Engine::Ref<VorskParticle> Blue;
    Engine::Ref<VorskParticle> Green;
    Engine::Ref<VorskParticle> Yellow;

    void Play(const Switcher::GridItem& item) override;
    // Raises an error for a colour that pieces don't have.
    void ColorPlay(Switcher::GridColor color);
    void StopAll() override;
};
BOOST_DESCRIBE_STRUCT(GridItemPieceExplosionView, (), (Red, Blue, Green, Yellow))

// A layer of it goes with each hit.
class GridItemSandExplosionView final : public GridItemExplosionView
{
public:
    Engine::Ref<VorskParticle> Layer1; // the last one
    Engine::Ref<VorskParticle> Layer2;

    void Play(const Switcher::GridItem& item) override;
};
BOOST_DESCRIBE_STRUCT(GridItemSandExplosionView, (), (Layer1, Layer2))

// Explosions of each type of item, made before they are needed and used again and again.
class GridItemExplosionPools : public Engine::Component
{
public:
    Engine::OrderedMap<Switcher::GridItemType, Engine::Asset<Engine::Template>> Explosions;
    int InitialCapacity = 100; // of each

    void OnCreate() override;

    // None for a type without an explosion. Whoever takes one brings it back.
    GridItemExplosionView* Get(Switcher::GridItemType type);
    void Return(Switcher::GridItemType type, GridItemExplosionView& explosion);
    void Clear();

private:
    GridItemExplosionView& Make(const Engine::Asset<Engine::Template>& explosion);

    Engine::OrderedMap<Switcher::GridItemType, std::vector<Engine::Ref<GridItemExplosionView>>> _free;
};
BOOST_DESCRIBE_STRUCT(GridItemExplosionPools, (), (Explosions, InitialCapacity))

} // namespace Vorsk::Game
