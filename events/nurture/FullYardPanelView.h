#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "events/ladder/RewardLadderView.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

class SaveLureManager;

// How many places of the yard are taken: events/FullYard. When all are, lives have no end.
class FullYardPanelView : public Engine::Component
{
public:
    std::vector<Engine::Ref<Engine::Object>> barSteps; // who stands on each place
    Engine::Ref<Engine::Text> stepsText;
    Engine::Ref<RewardLadderView> rewardLadderView; // around it; may be missing

    void UpdateBar();

    void Construct(const SaveLureManager& yard) { _yard = &yard; }
    void OnCreate() override;

private:
    const SaveLureManager* _yard = nullptr;
    Engine::Connection _shown;
};
BOOST_DESCRIBE_STRUCT(FullYardPanelView, (), (barSteps, stepsText, rewardLadderView))

} // namespace Vorsk::Shared
