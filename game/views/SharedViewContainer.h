#pragma once

namespace Vorsk::Core
{
class RandomSource;
class VorskHaptics;
} // namespace Vorsk::Core

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{
struct WorldToGameContext;
}

namespace Vorsk::Game
{

class RippleController;
class ScreenShake;
class SwitcherGridView;
class SwitcherInGameBoosterView;
class TileHighlighter;
class VfxFactory;
struct SwitcherGameSettings;

// What nearly every item view works with. It owns nothing and gets nothing new: a view that needs another
// service asks for it itself, as CuckooGridItemView does with Construct.
struct SharedViewContainer
{
    SwitcherGridView& GridView;
    const SwitcherGameSettings& Settings;
    const Shared::WorldToGameContext& WorldContext;
    Game::VfxFactory& VfxFactory;
    Game::RippleController& RippleController;
    Game::TileHighlighter& Highlighter;
    Game::ScreenShake& ScreenShake;
    Audio::IAudioService& Audio;
    Core::VorskHaptics& Haptics;
    SwitcherInGameBoosterView& BoosterView;
    Core::RandomSource& Random; // for looks. Never the level's own: views must not change how a level ends.
};

} // namespace Vorsk::Game
