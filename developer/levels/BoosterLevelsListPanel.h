#pragma once

#include "economy/Consumables.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Developer
{

// A booster that a tested level may begin with.
class PreGameBoosterItemTestingView : public Engine::Component
{
public:
    Engine::Ref<Shared::ButtonView> buttonView;
    Engine::Ref<Engine::Object> unselectedBg;
    Engine::Ref<Engine::Object> selectedBg;
    Engine::Ref<Engine::Object> selectedBoosterAmount;
    Engine::Ref<Engine::Object> normalIcon;

    void ToggleBooster();
    void OnCreate() override { Show(); }

private:
    void Show();

    bool _isActive = false;
};
BOOST_DESCRIBE_STRUCT(PreGameBoosterItemTestingView, (),
                      (buttonView, unselectedBg, selectedBg, selectedBoosterAmount, normalIcon))

class BoosterLevelsListPanel : public Engine::Component
{
public:
    std::vector<Engine::Ref<PreGameBoosterItemTestingView>> boosterViews; // in the order of the boosters

    // None for what is no such booster.
    PreGameBoosterItemTestingView* FetchBooster(Shared::Consumable booster) const;
    void ToggleBooster(Shared::Consumable booster);
};
BOOST_DESCRIBE_STRUCT(BoosterLevelsListPanel, (), (boosterViews))

} // namespace Vorsk::Developer
