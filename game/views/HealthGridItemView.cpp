/*
 * Shows obstacles that wear down hit by hit. Initialize finds the item's concrete type, shows the
 * picture for its health and listens for hits. Each hit then either changes the picture or sends
 * the visual off to shrink, and a table gives the sound and effect that go with it. Crates add the
 * removal of their view after the last hit, and bottles a tilt when they land.
 */
#include "game/views/HealthGridItemView.h"

#include "core/VorskHaptics.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/AppleGridItem.h"
#include "switcher/items/BoxGridItem.h"
#include "switcher/items/ChainGridItem.h"
#include "switcher/items/IceGridItem.h"
#include "switcher/items/StoneGridItem.h"
#include "switcher/items/WalnutGridItem.h"

#include <algorithm>
#include <iterator>

namespace Vorsk::Game
{

namespace
{

using Audio::AudioEvents;
using Switcher::GridColor;
using Switcher::GridItemType;

// What a hit sets off for one type and colour. The Hit fields serve while health is left, the End
// fields for the hit that uses it up.
struct Reaction
{
    GridItemType Type;
    GridColor Color;
    AudioEvents HitSound;
    AudioEvents EndSound;
    ParticleView HitEffect;
    ParticleView EndEffect;
};

// Type and colour are matched together, so the Box row without a colour serves only uncoloured
// crates and is no default for the others.
constexpr Reaction reactions[] = {
    {GridItemType::Chain, GridColor::None, AudioEvents::BreakChainBooster, AudioEvents::BreakChainBooster,
     ParticleView::ChainDebris, ParticleView::ChainDebris},
    {GridItemType::Apple, GridColor::None, AudioEvents::BlockerHit, AudioEvents::BlockerMilkDestroy,
     ParticleView::MilkBottleCapRemoved, ParticleView::DebrisGlass},
    {GridItemType::Ice, GridColor::None, AudioEvents::BlockerIceBreak, AudioEvents::BlockerIceDestroy,
     ParticleView::IceHitDebris, ParticleView::IceDeathEffect},
    {GridItemType::Stone, GridColor::None, AudioEvents::BlockerHit, AudioEvents::BlockerDestroy,
     ParticleView::DebrisGray, ParticleView::DebrisGray},
    {GridItemType::Walnut, GridColor::None, AudioEvents::BlockerHit, AudioEvents::BlockerDestroy,
     ParticleView::WalnutTopExplosionEffect, ParticleView::WalnutCrackedExplosionEffect},
    {GridItemType::Box, GridColor::None, AudioEvents::BlockerHit, AudioEvents::BlockerDestroy,
     ParticleView::PlankRemovalHit, ParticleView::DebrisBrown},
    {GridItemType::Box, GridColor::Red, AudioEvents::BlockerHit, AudioEvents::BlockerDestroy,
     ParticleView::PlankRemovalHitRed, ParticleView::DebrisRed},
    {GridItemType::Box, GridColor::Blue, AudioEvents::BlockerHit, AudioEvents::BlockerDestroy,
     ParticleView::PlankRemovalHitBlue, ParticleView::DebrisBlue},
    {GridItemType::Box, GridColor::Green, AudioEvents::BlockerHit, AudioEvents::BlockerDestroy,
     ParticleView::PlankRemovalHitGreen, ParticleView::DebrisGreen},
    {GridItemType::Box, GridColor::Yellow, AudioEvents::BlockerHit, AudioEvents::BlockerDestroy,
     ParticleView::PlankRemovalHitYellow, ParticleView::DebrisYellow}};

// A punch on the scale: a visual of scale 1 swings towards 1.07 in width and 0.93 in height, and
// then settles.
constexpr float squash = 0.07f;
constexpr float squashSeconds = 0.25f;
constexpr float hop = 0.2f;
constexpr float hopSeconds = 0.32f;

constexpr float landingTilt = 14;
constexpr float landingSeconds = 0.45f;

} // namespace

// Tries one concrete item type, and reports whether it fitted. Health and OnHit are reached
// through that type, which is why each is tried in turn.
template <class ItemType>
bool HealthGridItemView::Follow(Switcher::GridItem& item)
{
    auto* own = dynamic_cast<ItemType*>(&item);
    if (!own)
        return false;
    ShowHealth(own->Health);
    // Health is read when the event comes, not now, so OnHit gets what is left at that time. The
    // item is held by pointer and must live as long as the connection.
    Listen(own->OnHit, [this, own] { OnHit(own->Health); });
    return true;
}

void HealthGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                    bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    // The chain stops at the first type that fits, so one item is never listened to twice. If none
    // fits, no health is shown and no hit is heard here.
    Follow<Switcher::AppleGridItem>(item) || Follow<Switcher::BoxGridItem>(item) ||
        Follow<Switcher::ChainGridItem>(item) || Follow<Switcher::IceGridItem>(item) ||
        Follow<Switcher::StoneGridItem>(item) || Follow<Switcher::WalnutGridItem>(item);
}

void HealthGridItemView::ShowHealth(int health) const
{
    // States count from 0 and health from 1: health 2 switches on HealthStates[1] and all others
    // off. Health 0, or more than there are states, shows none.
    for (std::size_t state = 0; state < HealthStates.size(); ++state)
        HealthStates[state]->SetActive(static_cast<int>(state) + 1 == health);
}

void HealthGridItemView::OnHit(int health)
{
    // A Stone that goes from 2 to 1 shows HealthStates[0] and plays BlockerHit. From 1 to 0 its
    // visual leaves, BlockerDestroy plays, and a piece below may hop.
    if (health > 0)
        ShowHealth(health);
    else
        LeaveVisual();
    const auto* reaction =
        std::ranges::find_if(reactions, [this](const Reaction& each)
                             { return each.Type == Item().Type && each.Color == Item().Color; });
    // A look without a row has already changed its picture, but gets no sound, effect or movement.
    if (reaction == std::end(reactions))
        return;
    FeelHit();
    PlaySound(health < 1 ? reaction->EndSound : reaction->HitSound);
    ShowEffect(health < 1 ? reaction->EndEffect : reaction->HitEffect, Owner().WorldPosition());
    // This must return before the squash: the visual is already shrinking away on the board, and
    // finishing its tweens would cut that short.
    if (health < 1)
        return LetPieceHop();
    Engine::FinishTweens(*ViewTransform);
    Engine::PunchScale(*ViewTransform, {squash, -squash, 0}, squashSeconds, 4, 0.3f);
}

// What was held is glad to be free.
void HealthGridItemView::LetPieceHop() const
{
    const Switcher::GridCell* cell = GridView().Grid().Get(Switcher::ToGridCoord(Item().Position));
    // Another item in the same cell means that this one lay over it, as a chain does. An obstacle
    // that fills the cell itself finds itself or nothing here, and nothing hops.
    const bool wasHeld = cell && cell->Item && cell->Item != &Item();
    const GridItemView* freed = wasHeld ? GridView().Views.GetGridItemView(*cell->Item) : nullptr;
    if (!freed || !freed->Foreground)
        return;
    Engine::Object& picture = freed->Foreground->Owner();
    // The jump ends where it starts, so an earlier one must be finished before the position is
    // read. Otherwise the picture would come to rest in mid-air.
    Engine::FinishTweens(picture);
    Engine::JumpTo(picture, picture.LocalPosition, hop, 1, hopSeconds);
}

void BoxGridItemView::OnHit(int health)
{
    // The base comes first, because it moves the visual to the board, where it can go on shrinking
    // after this view is removed.
    HealthGridItemView::OnHit(health);
    // FeelHit stays silent in just this case, so a hit is felt once and not twice.
    if (GridView().IsZandor()) // felt there, too
        Container().Haptics.LightHaptic();
    // The crate itself stays in the way for a moment, but there is nothing left to see.
    if (health < 1)
        GridView().Views.RemoveKeptAliveView(*this);
}

void AppleGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                   bool fromSim)
{
    HealthGridItemView::Initialize(item, container, fromSim);
    // The cast to a reference throws for any other item, so this view must only be given an
    // AppleGridItem.
    Listen(dynamic_cast<Switcher::AppleGridItem&>(item).OnLand, [this](bool flewLeft) { OnLand(flewLeft); });
}

// It tips over a little in the direction of its flight.
void AppleGridItemView::OnLand(bool flewLeft) const
{
    Engine::PunchRotation(*ViewTransform, {0, 0, flewLeft ? landingTilt : -landingTilt}, landingSeconds, 8,
                          0.6f);
}

} // namespace Vorsk::Game
