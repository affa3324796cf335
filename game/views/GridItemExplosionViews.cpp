/*
 * Plays explosion effects that fit an item, and keeps spare explosion objects by item type. A view
 * picks one of its effects from the item's colour or health and hands it to Show, which starts it
 * and passes its end on through Stopped. The pools fill their free lists on creation, Get takes
 * from them or makes another, and Return puts an explosion back for the next taker.
 */
#include "game/views/GridItemExplosionViews.h"

#include "engine/base/Errors.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "game/views/VorskParticle.h"
#include "switcher/items/SandGridItem.h"

namespace Vorsk::Game
{

void GridItemExplosionView::Show(const Engine::Ref<VorskParticle>& effect)
{
    effect->Owner().SetActive(false); // one that still plays begins anew
    effect->Owner().SetActive(true);
    // The view passes itself along, so one listener can serve many explosions and still know which
    // has ended.
    _ended = effect->EffectDone.Connect([this] { Stopped.Raise(*this); });
}

void GridItemPieceExplosionView::Play(const Switcher::GridItem& item)
{
    ColorPlay(item.Color);
}

void GridItemPieceExplosionView::ColorPlay(Switcher::GridColor color)
{
    switch (color)
    {
    case Switcher::GridColor::None:
    case Switcher::GridColor::Red:
        return Show(Red);
    case Switcher::GridColor::Blue:
        return Show(Blue);
    case Switcher::GridColor::Green:
        return Show(Green);
    case Switcher::GridColor::Yellow:
        return Show(Yellow);
    default:
        throw Engine::ArgumentOutOfRangeError("color", "Unsupported GridColor: " +
                                                           std::string(Engine::EnumName(color)));
    }
}

void GridItemPieceExplosionView::StopAll()
{
    // Which effect was played isn't remembered, so all four are switched off.
    for (const Engine::Ref<VorskParticle>& effect : {Red, Blue, Green, Yellow})
        effect->Owner().SetActive(false);
}

void GridItemSandExplosionView::Play(const Switcher::GridItem& item)
{
    const auto* sand = dynamic_cast<const Switcher::SandGridItem*>(&item);
    // Health is what the hit has left: 1 plays Layer2, 0 plays Layer1. With any other health, or
    // another type of item, nothing plays and Stopped isn't raised.
    if (sand && sand->Health == 0)
        Show(Layer1);
    else if (sand && sand->Health == 1)
        Show(Layer2);
}

void GridItemExplosionPools::OnCreate()
{
    for (const auto& [type, explosion] : Explosions)
        for (int i = 0; i < InitialCapacity; ++i)
            _free[type].emplace_back(Make(explosion));
}

GridItemExplosionView* GridItemExplosionPools::Get(Switcher::GridItemType type)
{
    const auto explosion = Explosions.find(type);
    if (explosion == Explosions.end())
        return nullptr;
    Engine::Ref<GridItemExplosionView> taken;
    // The one returned last is taken first. Its object may have been destroyed while it lay here,
    // which leaves the reference empty, and then a new one is made.
    if (auto& free = _free[type]; !free.empty())
    {
        taken = free.back();
        free.pop_back();
    }
    return taken ? taken.Get() : &Make(explosion->second);
}

void GridItemExplosionPools::Return(Switcher::GridItemType type, GridItemExplosionView& explosion)
{
    // Duplicates aren't looked for, so each explosion must come back once only, or two takers
    // would share it.
    _free[type].emplace_back(explosion);
}

void GridItemExplosionPools::Clear()
{
    // Only free explosions are destroyed. Those still taken stay with their takers.
    for (const auto& [type, explosions] : _free)
        for (const Engine::Ref<GridItemExplosionView>& explosion : explosions)
            if (explosion)
                explosion->Owner().Destroy();
    _free.clear();
}

GridItemExplosionView& GridItemExplosionPools::Make(const Engine::Asset<Engine::Template>& explosion)
{
    return Stage().Instantiate(explosion, Owner()).Get<GridItemExplosionView>();
}

} // namespace Vorsk::Game
