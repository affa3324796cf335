/*
 * Keeps the coin counter behind what the player owns while coins still fly to it. ShowCoins sets
 * the total, ExpectCoins holds part of it back, and BringCoinsAsync starts coins whose landings
 * release that part. OnUpdate runs the shown number towards the target.
 */
#include "world/HomeView.h"

#include "core/audio/AudioService.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Vorsk::Shared
{

void HomeView::ShowCoins(std::int32_t coins)
{
    // -1 means that nothing was shown yet: the first total stands at once.
    if (std::exchange(_coins, coins) == -1)
        _shownCoins = CoinsAtHome();
    Coins->UpdateCoinLabel(static_cast<int>(std::lround(_shownCoins)));
}

float HomeView::CoinsAtHome() const
{
    return static_cast<float>(std::max(_coins - _expectedCoins, 0));
}

Engine::Task<> HomeView::BringCoinsAsync()
{
    constexpr int most = 9;
    const CanvasMovingParticleData& coin = *Effects->GetParticleData(CanvasParticleType::Coin);
    _flyingCoins = std::min(_expectedCoins, most);
    if (_flyingCoins > 0)
        _audio->PlayEvent(Audio::AudioEvents::CoinsFly);
    // Counts on its own, since landings lower _flyingCoins while this loop still waits.
    for (int waiting = _flyingCoins; waiting > 0; --waiting)
    {
        Effects->Start(Effects->SpawnAndMoveParticle(coin, Pet->Owner().WorldPosition(), Coins->GetRectIcon(),
                                                     "", [this] { LandCoin(); }));
        co_await Clock().DelayAsync(Engine::FrameClock::Seconds(coin.timeBetweenSpawns));
    }
}

void HomeView::LandCoin()
{
    // The last coin divides by 1 and takes the rest: 20 coins on 9 particles land as seven times
    // 2, then 3 and 3.
    _expectedCoins -= _expectedCoins / _flyingCoins--;
    _audio->PlayEvent(Audio::AudioEvents::CoinCollect);
    if (!_punch || !_punch->IsPlaying())
        _punch = Engine::PunchScale(Coins->GetRectIcon().Owner(), {0.25f, 0.25f, 0}, 0.15f, 3);
}

void HomeView::OnUpdate()
{
    const float missing = CoinsAtHome() - _shownCoins;
    if (missing == 0)
        return;
    // Slows down near the goal: at 60 frames a second, 100 missing give a step of 10, and 10 or
    // fewer the least step of 1.
    const float step = std::max(1.0f, std::abs(missing) * 6 * Clock().DeltaSeconds());
    _shownCoins = std::abs(missing) <= step ? CoinsAtHome() : _shownCoins + std::copysign(step, missing);
    Coins->UpdateCoinLabel(static_cast<int>(std::lround(_shownCoins)));
}

} // namespace Vorsk::Shared
