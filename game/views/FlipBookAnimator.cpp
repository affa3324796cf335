/*
 * Steps through a list of pictures by the clock and shows each on a sprite renderer or, without
 * one, on an image. SetupView fills the list and Play starts it from the front, so Play belongs
 * after each SetupView.
 */
#include "game/views/FlipBookAnimator.h"

#include <utility>

namespace Vorsk::Game
{

void FlipBookAnimator::SetupView(const std::vector<Engine::Asset<Engine::Sprite>>& sprites)
{
    _sprites.clear();
    for (const auto& sprite : sprites)
        _sprites.push_back({sprite});
    // The list must not be empty: front() needs a first picture, here and in Play.
    Show(_sprites.front().FrameSprite);
}

void FlipBookAnimator::Play()
{
    _currentIndex = 0;
    _currentTime = 0;
    Show(_sprites.front().FrameSprite);
    _play = true;
}

void FlipBookAnimator::StopWhenDone(Engine::Asset<Engine::Sprite> targetStop)
{
    _stopWhenDone = true;
    _targetStop = std::move(targetStop);
}

void FlipBookAnimator::OnUpdate()
{
    if (!_play)
        return;
    // A wish to stop waits until the round is back at the first picture. If that is showing
    // already, it ends on this update.
    if (_stopWhenDone && _currentIndex == 0)
    {
        _play = _stopWhenDone = false;
        if (const auto last = std::exchange(_targetStop, {}))
            Show(last);
    }
    else if (_currentTime >= _sprites[_currentIndex].Duration)
    {
        _currentIndex = (_currentIndex + 1) % _sprites.size();
        // Time beyond the duration is dropped. With 0.016 seconds and updates of 0.01, the third
        // update changes the picture.
        _currentTime = 0;
        Show(_sprites[_currentIndex].FrameSprite);
    }
    else
        _currentTime += Clock().DeltaSeconds();
}

void FlipBookAnimator::Show(const Engine::Asset<Engine::Sprite>& sprite)
{
    if (_target)
        _target->Picture = sprite;
    else
        _targetImage->Picture = sprite;
}

} // namespace Vorsk::Game
