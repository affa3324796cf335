#pragma once

#include "core/Random.h"
#include "engine/base/Task.h"
#include "engine/base/Vector.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "game/views/VorskParticle.h"
#include "switcher/board/GridItemType.h"

#include <functional>
#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
struct ApplicationStart;
}

namespace Vorsk::Shared
{
class CanvasEffectPlayer;
struct UISpriteLookup;
} // namespace Vorsk::Shared

namespace Vorsk::Switcher
{
class GridItem;
class SwitcherGoalsHandler;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

class AboveInterface;
class CoinRewardCalculator;
class SwitcherGridView;
class VfxFactory;

// Carries what leaves the board to the display of the goals: what was collected, and after a win the coins of
// the power-ups that go off. Nothing flies while levels are tested.
class CoinSwitcherSpawnHandle
{
public:
    // In the world of the interface: of a goal, or of the coins.
    struct Targets
    {
        std::function<Engine::Vec3f(Switcher::GridItemType)> Goal;
        std::function<Engine::Vec3f()> Coins;
    };

    CoinSwitcherSpawnHandle(SwitcherGridView& board, VfxFactory& effects,
                            Shared::CanvasEffectPlayer& canvasEffects, const Shared::UISpriteLookup& sprites,
                            CoinRewardCalculator& rewards, Audio::IAudioService& audio, AboveInterface& above,
                            const Core::ApplicationStart& start, Targets targets);

    // For a new level. The same seed gives the same flights: they end when the level says so.
    void Setup(int seed);

    // A copy of the picture flies to its goal, above all else, where the item counts. On levels with a pet it
    // has counted already, and nothing flies.
    void SpawnItemToBeCollected(const Switcher::GridItem& item, const Engine::Object& picture);
    void SpawnCoinToBeCollected(const Switcher::GridItem& item);
    // The same from any place in the world, also while the board is at rest. Each coin takes its own time.
    void SpawnCoinToBeCollectedCelebration(const Switcher::GridItem& item, Engine::Vec3f position);
    // A level that pays for its pet shows such coins as pieces in the colour of that pay.
    void SetupIfPetModeActive(bool pet) { _isPetModeActive = pet; }
    // Everything that still flies counts at once.
    void HideAllActiveFlyingCoinElements();

private:
    struct Flight
    {
        int Number;
        Switcher::GridItemType Type;
        Engine::Ref<Engine::Object> Picture;
        Engine::Ref<VorskParticle> Trail;
    };

    float FlightSeconds();
    Engine::Object& SetupFlyingItem(Engine::Vec3f position);
    Engine::Task<> CountAsync(int flight, float seconds);
    void Land(int flight, bool isSeen);
    Switcher::SwitcherGoalsHandler* Goals() const;

    SwitcherGridView& _board;
    VfxFactory& _effects;
    Shared::CanvasEffectPlayer& _canvasEffects;
    const Shared::UISpriteLookup& _sprites;
    CoinRewardCalculator& _rewards;
    Audio::IAudioService& _audio;
    AboveInterface& _above;
    const Core::ApplicationStart& _start;
    Targets _targets;
    Core::MersenneTwisterRandom _random{0};
    std::vector<Flight> _flights;
    int _lastFlight = 0;
    std::vector<Engine::Ref<Engine::Object>> _coins; // of a celebration
    bool _isPetModeActive = false;
};

} // namespace Vorsk::Game
