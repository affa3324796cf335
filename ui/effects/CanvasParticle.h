#pragma once

#include "engine/base/Task.h"
#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "switcher/board/GridItemType.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// What flies or bursts over the interface: a picture, a text, and particles around them.
class CanvasParticle : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> text;
    Engine::Ref<Engine::Text> multiplierText; // may be missing
    std::string SecondText;                   // for later
    Engine::Ref<Engine::ClipPlayer> animation;
    Engine::Ref<Engine::Rect> rect;
    Engine::Ref<Engine::Image> image;
    Engine::Asset<Engine::Clip> hideClip;
    Engine::Asset<Engine::Clip> showClip;
    Engine::Asset<Engine::Clip> multiplierShow;
    Engine::Ref<Engine::Object> _uiParticle; // holds the particle systems

    float HideDuration() const { return hideClip->Seconds; }
    bool IsPlaying() const;
    // Empty texts change nothing.
    void SetupText(const std::string& mainText, const std::string& secondText, int multiplier);
    void PlayAnimationClip(std::function<void()> callback);
    void PlayHideAnimationClip() { animation->Play(hideClip); }
    // Turns it along a direction that points to the left, or straight up or down.
    void SetRotation(Engine::Vec3f direction, bool overflow);
    Engine::Task<> SetSprite(Engine::Asset<Engine::Sprite> sprite, bool useNativeSize);
    // With maxSize the picture keeps its proportions and becomes 100 wide, whatever else is asked for.
    void SetSpriteSize(float width, float height, Engine::Vec2f scale, bool maxSize);
    void SetPosition(Engine::Vec3f newPos) { Owner().SetWorldPosition(newPos); }

private:
    Engine::Task<> PlayAsync(std::function<void()> callback);
};
BOOST_DESCRIBE_STRUCT(CanvasParticle, (),
                      (text, multiplierText, SecondText, animation, rect, image, hideClip, showClip,
                       multiplierShow, _uiParticle))

// With badges for x2, x3 and x4.
class MultiplierParticle : public CanvasParticle
{
public:
    std::vector<Engine::Ref<Engine::Object>> _multipliers;

    void SetupMultiplier(int index);
};
BOOST_DESCRIBE_STRUCT(MultiplierParticle, (CanvasParticle), (_multipliers))

// Whose text takes the colour of a piece.
class TextCanvasParticle : public CanvasParticle
{
public:
    std::vector<Engine::TextStyle> _fontMaterialVariants; // by colour
    Engine::Ref<Engine::Rect> _mainText;
    Engine::Ref<Engine::Rect> _multiplier;

    // A size of 0 keeps the sizes.
    void SetFontType(Switcher::GridColor color, float fontSize);
    void UpdateTextCallback() { text->Content = SecondText; }
};
BOOST_DESCRIBE_STRUCT(TextCanvasParticle, (CanvasParticle), (_fontMaterialVariants, _mainText, _multiplier))

// A row of places for rewards.
class RewardSequenceFitter : public Engine::Component
{
public:
    std::vector<Engine::Ref<Engine::Rect>> positions;
    Engine::Ref<Engine::Rect> layout;

    void Setup(int count);
    Engine::Vec3f GetPosition(int index) const;
};
BOOST_DESCRIBE_STRUCT(RewardSequenceFitter, (), (positions, layout))

} // namespace Vorsk::Shared
