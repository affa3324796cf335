#include "game/views/EffectPreWarm.h"

#include "game/views/VfxFactory.h"
#include "switcher/board/GridItemType.h"

namespace Vorsk::Game
{

namespace
{

using Switcher::GridColor;
using Switcher::GridItemType;

struct PrewarmEntry
{
    ParticleView View;
    int Amount;
};

constexpr PrewarmEntry globalParticles[] = {{ParticleView::RedPieceDestroy, 12},
                                            {ParticleView::BluePieceDestroy, 12},
                                            {ParticleView::GreenPieceDestroy, 12},
                                            {ParticleView::YellowPieceDestroy, 12},
                                            {ParticleView::SingleTileHighlighter, 50},
                                            {ParticleView::LineBlastEffect, 4},
                                            {ParticleView::LineBlastHorizontalCreate, 1},
                                            {ParticleView::LineBlastVerticalCreate, 1},
                                            {ParticleView::BombCreate, 1},
                                            {ParticleView::BombEffect, 2},
                                            {ParticleView::MissileCreate, 1},
                                            {ParticleView::MissileTakeOffEffect, 2},
                                            {ParticleView::MissileTargetHit, 2},
                                            {ParticleView::ColorBombCreate, 1},
                                            {ParticleView::ColorbombSpinning, 1},
                                            {ParticleView::ColorBombShootEffect, 12},
                                            {ParticleView::ColorBombDestroyEffect, 1},
                                            {ParticleView::ColorbombColorbombEffect, 1},
                                            {ParticleView::BombBombEffect, 1},
                                            {ParticleView::BombLineBlastTrigger, 1},
                                            {ParticleView::BigLineBlast, 4}};

struct GridItemPrewarmEntry
{
    GridItemType Type;
    GridColor Color;
    PrewarmEntry Particles;
};

constexpr GridItemPrewarmEntry gridItemParticles[] = {
    {GridItemType::Sand, GridColor::None, {ParticleView::GrassFullStateHit, 8}},
    {GridItemType::Sand, GridColor::None, {ParticleView::GrassDeadStateHit, 8}},
    {GridItemType::Cloud, GridColor::None, {ParticleView::CloudExplosionEffect, 6}},
    {GridItemType::Ice, GridColor::None, {ParticleView::IceHitDebris, 6}},
    {GridItemType::Ice, GridColor::None, {ParticleView::IceDeathEffect, 6}},
    {GridItemType::Stone, GridColor::None, {ParticleView::DebrisGray, 6}},
    {GridItemType::Box, GridColor::None, {ParticleView::PlankRemovalHit, 6}},
    {GridItemType::Box, GridColor::None, {ParticleView::DebrisBrown, 6}},
    {GridItemType::Box, GridColor::Red, {ParticleView::DebrisRed, 4}},
    {GridItemType::Box, GridColor::Blue, {ParticleView::DebrisBlue, 4}},
    {GridItemType::Box, GridColor::Green, {ParticleView::DebrisGreen, 4}},
    {GridItemType::Box, GridColor::Yellow, {ParticleView::DebrisYellow, 4}}};

} // namespace

void PreWarmEffects(VfxFactory& effects, std::span<const Switcher::GridItemTypeColor> items)
{
    for (const PrewarmEntry& entry : globalParticles)
        effects.PreWarm(entry.View, entry.Amount);
    for (const Switcher::GridItemTypeColor item : items)
        for (const GridItemPrewarmEntry& entry : gridItemParticles)
            if (item == Switcher::GridItemTypeColor{entry.Type, entry.Color})
                effects.PreWarm(entry.Particles.View, entry.Particles.Amount);
}

} // namespace Vorsk::Game
