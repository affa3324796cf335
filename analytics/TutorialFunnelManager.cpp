/*
 * Turns a place in a tutorial into a numbered, named step and reports it. Levels and boosters are
 * found by the beginning of a step's name, and the count is added to that step's number.
 */
#include "analytics/TutorialFunnelManager.h"

#include "analytics/events/Onboarding.h"
#include "core/Debug.h"
#include "engine/base/Record.h"
#include "online/ProgressRecords.h"

#include <string_view>

namespace Vorsk::Shared
{

void TutorialFunnelManager::TutorialFunnel(TutorialFunnelSteps currentStep, const std::string& value)
{
    const std::int64_t number = static_cast<std::int64_t>(currentStep);
    const std::string_view name = Engine::EnumName(currentStep);
    // The sum can land on a number without a step: level 5 with move 1 gives 801, which is logged
    // as an error and not reported.
    if (name.empty())
        Debug::LogErrorFormat("Tutorial step {0} not found in dictionary", {std::to_string(number)});
    else
        _onboardingTracking.TutorialFunnel(number, std::string(name), value);
}

void TutorialFunnelManager::LevelTutorialFunnel(int levelNumber, int moveNumber, const std::string& value)
{
    StepAfter("Lvl" + std::to_string(levelNumber), moveNumber, value);
}

void TutorialFunnelManager::ConsumableTutorialFunnel(Online::Consumable consumable, int stepNumber,
                                                     const std::string& value)
{
    StepAfter(Engine::EnumName(consumable), stepNumber, value);
}

void TutorialFunnelManager::StepAfter(std::string_view name, int steps, const std::string& value)
{
    // Level 8 with move 1 finds Lvl8FirstMove, 1200, and reports 1201. The order matters: "Lvl2"
    // also begins Lvl20FirstMove, so Lvl2FirstMove has to come first. Without a match nothing is
    // reported.
    for (const auto& step : Engine::NamedValues<TutorialFunnelSteps>)
        if (step.Name.starts_with(name))
            return TutorialFunnel(static_cast<TutorialFunnelSteps>(static_cast<int>(step.Value) + steps),
                                  value);
}

} // namespace Vorsk::Shared
