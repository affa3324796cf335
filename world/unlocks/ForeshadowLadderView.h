#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/ScrollView.h"
#include "ui/controls/ButtonView.h"
#include "world/unlocks/ForeshadowContainerView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::World
{

class ForeshadowManager;
struct ForeshadowConfig;

// All features from the first, at the bottom, to the show after the last level. A medal stands where the
// player is: home/Ladder.
class ForeshadowLadderView : public Engine::Component
{
public:
    Engine::Ref<Engine::ScrollView> scrollRect;
    Engine::Ref<Shared::ButtonView> closeButton;
    Engine::Ref<Engine::Rect> foreshadowItemsRect; // around the steps
    Engine::Asset<Engine::Template> foreshadowConLeft;
    Engine::Asset<Engine::Template> foreshadowConRight;
    Engine::Ref<Engine::Text> eocTopText; // the level of the show
    Engine::Ref<Engine::Rect> foreshadowMedalRect;
    Engine::Ref<Engine::Text> foreshadowMedalText;
    Engine::Ref<Engine::Rect> progressFillBarRect;
    std::vector<Engine::Ref<Shared::ButtonView>> snapToMedalButtons;
    Engine::Ref<Engine::Rect> grassBundleRect; // is repeated up to the top
    std::vector<Engine::Ref<ForeshadowContainerView>> testingContainers;

    // Ends when the player has closed it. The medal may climb its last steps before his eyes.
    Engine::Task<> Show(std::int32_t currentLevel, bool animateLastSeenProgress);
    void Hide();

    void Construct(const ForeshadowManager& features, const ForeshadowConfig& config,
                   Dorvik::Events::Meta& tracking)
    {
        _features = &features;
        _config = &config;
        _tracking = &tracking;
    }
    void OnCreate() override;

private:
    void SetupForeshadowContainers(std::int32_t currentLevel);
    void GrowLeaves();
    void SetupProgressBarAndMedal(int lastUnlocked, float seconds);
    Engine::Task<> ClimbAsync();
    void ScrollToMedal(float seconds);

    const ForeshadowManager* _features = nullptr;
    const ForeshadowConfig* _config = nullptr;
    Dorvik::Events::Meta* _tracking = nullptr;
    std::vector<Engine::Ref<ForeshadowContainerView>> _spawnedContainers;
    int _lastUnlocked = -1; // of them
    float _medalHeight = 0; // where it stands, or climbs to
    Engine::Completion<> _closed;
    std::vector<Engine::Connection> _clicks;
};
BOOST_DESCRIBE_STRUCT(ForeshadowLadderView, (),
                      (scrollRect, closeButton, foreshadowItemsRect, foreshadowConLeft, foreshadowConRight,
                       eocTopText, foreshadowMedalRect, foreshadowMedalText, progressFillBarRect,
                       snapToMedalButtons, grassBundleRect, testingContainers))

} // namespace Vorsk::World
