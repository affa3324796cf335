#pragma once

#include "engine/stage/Color.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

namespace Engine
{
class ClipPlayer;
class Text;
} // namespace Engine

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Game
{

// A number over an item: the damage of hits that follow each other closely. It goes when they cease.
class DamagePop : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> Sticker; // behind a heavy hit
    Engine::Ref<Engine::Text> ValueText;
    Engine::Ref<Engine::ClipPlayer> Animation;
    // Of the letters, at their top and bottom.
    Engine::Color HeavyHitTop{1, 0.6979f, 0.4009f, 1};
    Engine::Color HeavyHitBottom{0.8679f, 0.18123f, 0, 1};
    Engine::Color NormalHitTop{1, 1, 1, 1};
    Engine::Color NormalHitBottom{0.6462f, 0.7566f, 1, 1};

    void Construct(Core::RandomSource& random) { _random = &random; }
    // `killed`: the hit has destroyed the item.
    void UpdateValue(int value, bool killed);
    float TimeElapsed() const { return _timeElapsed; }

    void OnUpdate() override;

private:
    Core::RandomSource* _random = nullptr;
    int _currentValue = 0;
    float _timeElapsed = 0; // since the last hit
    float _totalTimeElapsed = 0;
    bool _heavyActive = false;
    bool _killed = false;
    bool _isLeaving = false;
};
BOOST_DESCRIBE_STRUCT(DamagePop, (),
                      (Sticker, ValueText, Animation, HeavyHitTop, HeavyHitBottom, NormalHitTop,
                       NormalHitBottom))

} // namespace Vorsk::Game
