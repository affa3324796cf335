#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/motion/Clip.h"
#include "switcher/board/LevelData.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Game
{

// The banner that sweeps over the whole width of the screen, with a pet in levels that are about one. It
// waits beside the screen, where it is drawn too, so that its pictures are there when it comes.
class GameSwipeView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> swipeText;
    Engine::Ref<Engine::Rect> petPlaceHolder;
    Engine::Ref<Engine::ClipPlayer> anim;
    std::vector<Engine::Ref<Shared::VorskImage>> swapImg;

    void SetupDifficulty(const Shared::UISwapLookup& lookup, Switcher::LevelDifficulty difficulty, bool isPet,
                         bool endOfContentOverride);
    // Takes the place of the one before. It must be an object of the interface.
    void SetPetView(Engine::Object& pet);

    // Ends when the banner has passed.
    Engine::Task<> PlayAsync(std::string text);

    void Construct(Audio::IAudioService& audioService, Core::VorskHaptics& haptics)
    {
        _audioService = &audioService;
        _haptics = &haptics;
    }
    void OnCreate() override;

private:
    Engine::Task<> PassAsync();
    void SwipeSoundTrigger();

    Audio::IAudioService* _audioService = nullptr;
    Core::VorskHaptics* _haptics = nullptr;
    Engine::Ref<Engine::Object> _petView;
    Engine::Connection _swept;
};
BOOST_DESCRIBE_STRUCT(GameSwipeView, (), (swipeText, petPlaceHolder, anim, swapImg))

} // namespace Vorsk::Game
