#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "levels/FeatureId.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{
class TutorialFunnelManager;
}

namespace Vorsk::Game
{

// Reports that the player has come to a level that opens a booster.
class BoosterUnlockedView : public Engine::Component
{
public:
    // Ends when the player may go on.
    Engine::Task<> Show(std::vector<Shared::FeatureId> id);
    void Hide() { Owner().SetActive(false); }

    void Construct(Shared::TutorialFunnelManager& tutorialFunnelManager)
    {
        _tutorialFunnelManager = &tutorialFunnelManager;
    }

private:
    Shared::TutorialFunnelManager* _tutorialFunnelManager = nullptr;
};
BOOST_DESCRIBE_STRUCT(BoosterUnlockedView, (), ())

} // namespace Vorsk::Game
