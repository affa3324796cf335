#pragma once

#include "economy/Rewards.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

class IRewardFlights;

// The show is over, and this is the player's place in it: a trophy for the first three, a rosette for others.
// A tap sends the prize to its counters: events/Ceremony. All of it is in the wallet already.
class EndOfContentCeremonyView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> container; // around the prize of the first three
    Engine::Asset<Engine::Template> itemTemplate;
    Engine::Ref<ButtonView> fullButton;
    Engine::Ref<Engine::Object> trophyWrapper;
    std::vector<Engine::Ref<Engine::Object>> topThreePlacement;
    std::vector<Engine::Ref<Engine::Object>> topThreeSpawnPoints; // the last one serves all that follow
    Engine::Ref<Engine::Object> belowTopThreeWrapper;
    Engine::Ref<Engine::LocalizedText> belowTopThreeText;
    Engine::Ref<Engine::Object> belowTopThreeSpawnPoints; // around the prize of others, in a row
    Engine::Ref<Engine::ClipPlayer> animation;            // Show, Hide

    // Places count from 1. Ends when everything has flown away.
    Engine::Task<> StartPanel(Reward reward, std::int32_t placement);

    void Construct(const RewardIconFactory& icons, IRewardFlights& flights, Audio::IAudioService& audio,
                   Core::VorskHaptics& haptics)
    {
        _icons = &icons;
        _flights = &flights;
        _audio = &audio;
        _haptics = &haptics;
    }

private:
    Engine::Task<> PlayAsync(Reward reward, std::int32_t placement);
    std::vector<Engine::Ref<RewardItemView>> Spawn(const Reward& reward, bool isTopThree);

    const RewardIconFactory* _icons = nullptr;
    IRewardFlights* _flights = nullptr;
    Audio::IAudioService* _audio = nullptr;
    Core::VorskHaptics* _haptics = nullptr;
};
BOOST_DESCRIBE_STRUCT(EndOfContentCeremonyView, (),
                      (container, itemTemplate, fullButton, trophyWrapper, topThreePlacement,
                       topThreeSpawnPoints, belowTopThreeWrapper, belowTopThreeText, belowTopThreeSpawnPoints,
                       animation))

} // namespace Vorsk::Shared
