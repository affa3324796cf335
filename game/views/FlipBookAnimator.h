#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/interface/Image.h"

#include <boost/describe/class.hpp>

#include <cstddef>
#include <vector>

namespace Vorsk::Game
{

struct FlipBookFrame
{
    Engine::Asset<Engine::Sprite> FrameSprite;
    float Duration = 0.016f; // seconds
};
BOOST_DESCRIBE_STRUCT(FlipBookFrame, (), (FrameSprite, Duration))

// Shows one picture after the other, over and over. Pictures that are known beforehand are better in a clip.
class FlipBookAnimator : public Engine::Component
{
public:
    Engine::Ref<Engine::SpriteRenderer> _target;
    Engine::Ref<Engine::Image> _targetImage; // where there is no _target
    std::vector<FlipBookFrame> _sprites;

    void SetupView(const std::vector<Engine::Asset<Engine::Sprite>>& sprites);
    void Play();
    void Stop() { _play = false; }
    // Goes on to the first picture, and ends with that or with the one that is given.
    void StopWhenDone(Engine::Asset<Engine::Sprite> targetStop = {});

    void OnUpdate() override;

private:
    void Show(const Engine::Asset<Engine::Sprite>& sprite);

    bool _play = false;
    bool _stopWhenDone = false;
    std::size_t _currentIndex = 0;
    float _currentTime = 0;
    Engine::Asset<Engine::Sprite> _targetStop;
};
BOOST_DESCRIBE_STRUCT(FlipBookAnimator, (), (_target, _targetImage, _sprites))

} // namespace Vorsk::Game
