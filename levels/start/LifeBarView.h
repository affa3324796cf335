#pragma once

#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/AnimatedView.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

#include <string>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{

// The player's lives, and when the next one is back: levelstart/LifeBar. It shows what it is given.
class LifeBarView : public AnimatedView
{
public:
    Engine::Ref<Engine::Rect> iconRect;
    Engine::Ref<Engine::Text> amount;
    Engine::Ref<Engine::Object> infiniteIcon;
    Engine::Ref<Engine::Object> goldenIcon;
    Engine::Ref<CountdownText> timeText;
    Engine::LocalizedString goldenHeartLabel;
    Engine::Ref<Engine::ClipPlayer> goldenAnimator;
    Engine::Asset<Engine::Clip> goldenInClip;
    Engine::Asset<Engine::Clip> goldenInClipFromPopup;
    Engine::Asset<Engine::Clip> goldenOutClip;
    Engine::Asset<Engine::Clip> goldenOutNeutralClip;
    Engine::Asset<Engine::Clip> goldenLoopClip;

    void UpdateLifeLabel(const std::string& label) { amount->Content = label; }
    void UpdateTimeLabel(Engine::DateTime::Duration timeSpan) { timeText->SetExpireTimeSpan(timeSpan); }
    void ToggleInfiniteLife(bool state);

    // Lives without end because the yard is full. Switched off, the caller shows time and number anew.
    Engine::Task<> ToggleGoldenLife(bool state, bool animate, bool fromPopup);

    // Where lives fly to.
    Engine::Rect& IconRect() const { return *iconRect; }
    Engine::Text& Amount() const { return *amount; }

    void Construct(Audio::IAudioService& audioService, const Engine::Localization& texts)
    {
        _audioService = &audioService;
        _texts = &texts;
    }
    void OnActivate() override;

private:
    bool _isGolden = false;
    Audio::IAudioService* _audioService = nullptr;
    const Engine::Localization* _texts = nullptr;
};
BOOST_DESCRIBE_STRUCT(LifeBarView, (AnimatedView),
                      (iconRect, amount, infiniteIcon, goldenIcon, timeText, goldenHeartLabel, goldenAnimator,
                       goldenInClip, goldenInClipFromPopup, goldenOutClip, goldenOutNeutralClip,
                       goldenLoopClip))

} // namespace Vorsk::Shared
