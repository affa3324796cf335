/*
 * Declares the popup for the golden heart. It works in two steps that the caller joins: await
 * ShowUntilTakenAsync, then call HideAndHandOutReward, which returns without waiting for the
 * animation or the flight.
 */
#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/ButtonView.h"
#include "ui/popups/Popup.h"
#include "ui/views/CountdownText.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{

class IRewardFlights;
class WorldInputToggler;

// The yard is full: events/GoldenHeart.
class GoldenHeartPopupView : public Engine::Component
{
public:
    Engine::Ref<Popup> popup;
    Engine::Ref<ButtonView> buttonView;
    // Counts down to the time passed to ShowUntilTakenAsync; its running out does not end that
    // task.
    Engine::Ref<CountdownText> PetsLeave;
    Engine::Ref<RewardItemView> goldenHeartRewardItemView; // flies to the lives
    Engine::Ref<Engine::ClipPlayer> anim;                  // takes the rest away

    // Ends when the player takes the heart. The yard is full until then at most.
    Engine::Task<> ShowUntilTakenAsync(Engine::DateTime petsLeave) { return Run(ShowAsync(petsLeave)); }
    void HideAndHandOutReward() { Start(HandOutAsync()); }

    // Must come before HideAndHandOutReward, which uses all three services. They are not owned and
    // have to outlive the view.
    void Construct(IRewardFlights& flights, WorldInputToggler& toggler, Audio::IAudioService& audio)
    {
        _flights = &flights;
        _toggler = &toggler;
        _audio = &audio;
    }

private:
    Engine::Task<> ShowAsync(Engine::DateTime petsLeave);
    Engine::Task<> HandOutAsync();
    // Started by HandOutAsync and not awaited there, so its end is independent of the animation's.
    Engine::Task<> DeliverGoldenHeart();

    IRewardFlights* _flights = nullptr;
    WorldInputToggler* _toggler = nullptr;
    Audio::IAudioService* _audio = nullptr;
};
BOOST_DESCRIBE_STRUCT(GoldenHeartPopupView, (),
                      (popup, buttonView, PetsLeave, goldenHeartRewardItemView, anim))

} // namespace Vorsk::Shared
