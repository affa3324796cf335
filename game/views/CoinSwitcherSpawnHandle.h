#pragma once

#include "engine/base/Vector.h"
#include "switcher/board/GridItemType.h"

#include <functional>

namespace Engine
{
class Object;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Switcher
{
class GridItem;
}

namespace Vorsk::Game
{

class AboveInterface;
class SwitcherGridView;
class VfxFactory;

// Carries what leaves the board to the display of the goals.
class CoinSwitcherSpawnHandle
{
public:
    using GoalPlace = std::function<Engine::Vec3f(Switcher::GridItemType)>; // in the world of the interface

    CoinSwitcherSpawnHandle(SwitcherGridView& board, VfxFactory& effects, Audio::IAudioService& audio,
                            Core::RandomSource& random, AboveInterface& above, GoalPlace goalPlace);

    // A copy of the picture flies to its goal, above all else, where the item counts. On levels with a pet it
    // has counted already, and nothing flies.
    void SpawnItemToBeCollected(const Switcher::GridItem& item, const Engine::Object& picture);

private:
    SwitcherGridView& _board;
    VfxFactory& _effects;
    Audio::IAudioService& _audio;
    Core::RandomSource& _random;
    AboveInterface& _above;
    GoalPlace _goalPlace;
};

} // namespace Vorsk::Game
