#include "game/petviews/DamagePop.h"

#include "core/Random.h"
#include "engine/stage/Object.h"
#include "engine/stage/Text.h"
#include "engine/stage/Tween.h"
#include "engine/stage/motion/Clip.h"

#include <string>

namespace Vorsk::Game
{

namespace
{

constexpr float secondsAfterLastHit = 0.5f;
constexpr float shrinkSeconds = 0.1f;
constexpr float secondsBeforeNextBounce = 0.15f;
constexpr int hitsToNextBounce = 3;
constexpr int maximalLean = 15; // degrees, of the sticker

} // namespace

void DamagePop::UpdateValue(int value, bool killed)
{
    if (value > 1)
    {
        Sticker->SetActive(true);
        Sticker->LocalRotation.z =
            static_cast<float>(Core::PickIndex(*_random, 2 * maximalLean) - maximalLean);
        _heavyActive = true;
    }
    ValueText->Style.Top = _heavyActive ? HeavyHitTop : NormalHitTop;
    ValueText->Style.Bottom = _heavyActive ? HeavyHitBottom : NormalHitBottom;

    _timeElapsed = 0;
    _currentValue += value;
    if (_currentValue % hitsToNextBounce == 0 && _totalTimeElapsed > secondsBeforeNextBounce)
        Animation->Stop();
    _killed = killed;
    Animation->Play();
}

void DamagePop::OnUpdate()
{
    if (_isLeaving)
        return;
    _timeElapsed += Clock().DeltaSeconds();
    _totalTimeElapsed += Clock().DeltaSeconds();
    ValueText->Content = std::to_string(_currentValue);
    if (_timeElapsed <= secondsAfterLastHit)
        return;
    if (!_killed)
        return Owner().Destroy();
    _isLeaving = true;
    Engine::ScaleTo(Owner(), 0, shrinkSeconds).OnComplete([this] { Owner().Destroy(); });
}

} // namespace Vorsk::Game
