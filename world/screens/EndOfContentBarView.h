#pragma once

#include "engine/base/TaskScope.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "ui/controls/AnimatedView.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{
class ILevelProgressionManager;
class PlayButtonView;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// How many stages of the show are left until the next pet: events/ShowSteps.
class EndOfContentBarView : public Shared::AnimatedView
{
public:
    std::vector<Engine::Ref<Engine::Object>> endPositions; // the pet first, then the stages after it
    Engine::Ref<Engine::Object> bar;                       // the marker that walks over them

    // Walks there from the stage before. When it reaches the pet, the play button is glad.
    void UpdateBar(bool shouldAnimate);

    void Construct(const Shared::ILevelProgressionManager& progression, Shared::PlayButtonView& playButton)
    {
        _progression = &progression;
        _playButton = &playButton;
    }

private:
    Engine::Task<> WalkAsync(std::size_t place);
    void PlaceAt(std::size_t place) { bar->LocalPosition = endPositions[place]->LocalPosition; }

    const Shared::ILevelProgressionManager* _progression = nullptr;
    Shared::PlayButtonView* _playButton = nullptr;
    Engine::TaskScope _walk; // one at a time
};
BOOST_DESCRIBE_STRUCT(EndOfContentBarView, (Shared::AnimatedView), (endPositions, bar))

} // namespace Vorsk::World
