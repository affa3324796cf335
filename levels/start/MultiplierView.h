#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "switcher/board/LevelData.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

#include <optional>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Shared
{

struct UISpriteLookup;

// What kind of level a badge belongs to.
struct LevelLook
{
    Switcher::LevelDifficulty Difficulty = Switcher::LevelDifficulty::Normal;
    bool IsPet = false;
    bool EndOfContent = false;
};

// How many times over the next level counts.
class MultiplierView : public Engine::Component
{
public:
    Engine::Ref<Engine::Image> multiplierImage;
    Engine::Ref<Engine::ClipPlayer> anim; // Multiplier_Drops and Multiplier_Increases
    Engine::Ref<Engine::Object> labelDuration;
    Engine::Ref<CountdownText> countdownText;

    // It may last until a time.
    void SetupMultiplier(const LevelLook& look, int multi, std::optional<Engine::DateTime> endTime);
    void IncreaseMultiplier(const LevelLook& look, int multi, std::optional<Engine::DateTime> endTime);
    void DecreaseMultiplier();

    void Construct(const UISpriteLookup& sprites, Audio::IAudioService& audioService,
                   Core::VorskHaptics& haptics)
    {
        _sprites = &sprites;
        _audioService = &audioService;
        _haptics = &haptics;
    }

private:
    void PutBadgeBack();
    void ShowBadge(const LevelLook& look, int multi, std::optional<Engine::DateTime> endTime);
    Engine::Task<> IncreaseAsync(LevelLook look, int multi, std::optional<Engine::DateTime> endTime);
    Engine::Task<> DropAsync();

    const UISpriteLookup* _sprites = nullptr;
    Audio::IAudioService* _audioService = nullptr;
    Core::VorskHaptics* _haptics = nullptr;
    Engine::TaskScope _change;
};
BOOST_DESCRIBE_STRUCT(MultiplierView, (), (multiplierImage, anim, labelDuration, countdownText))

} // namespace Vorsk::Shared
