#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "events/ladder/RewardLadderView.h"
#include "people/IUserProfileManager.h"

#include <boost/describe/class.hpp>

#include <cstddef>
#include <vector>

namespace Vorsk::Shared
{

class PetFactory;
class SaveLureManager;

// How many places of the yard are taken: events/FullYard. When all are, lives have no end.
class FullYardPanelView : public Engine::Component
{
public:
    std::vector<Engine::Ref<Engine::Object>> barSteps; // with the pet that stands there
    Engine::Ref<Engine::Text> stepsText;
    Engine::Ref<RewardLadderView> rewardLadderView; // around it; may be missing

    void UpdateBar();

    void Construct(const SaveLureManager& yard, IUserProfileManager& profiles, const PetFactory& pets)
    {
        _yard = &yard;
        _profiles = &profiles;
        _pets = &pets;
    }
    void OnCreate() override;

private:
    void ShowPet(std::size_t step, const Online::UserProfile& owner);

    const SaveLureManager* _yard = nullptr;
    IUserProfileManager* _profiles = nullptr;
    const PetFactory* _pets = nullptr;
    std::vector<Engine::Connection> _guests; // may change their looks
    Engine::Connection _shown;
};
BOOST_DESCRIBE_STRUCT(FullYardPanelView, (), (barSteps, stepsText, rewardLadderView))

} // namespace Vorsk::Shared
