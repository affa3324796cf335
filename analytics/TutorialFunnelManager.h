#pragma once

#include <boost/describe/enum.hpp>

#include <cstdint>
#include <string>
#include <string_view>

namespace Vorsk::Dorvik::Events
{
class Onboarding;
}

namespace Vorsk::Shared
{

namespace Online
{
enum class Consumable : std::int32_t;
}

// The steps of a new player, in their order. What is reported are their numbers and names.
enum class TutorialFunnelSteps : std::int32_t
{
    Lvl1ClickThroughTakeover = 0,
    Lvl1FirstMove = 1,
    Lvl1SecondMove = 2,
    Lvl1ThirdMove = 3,
    Lvl1FourthMove = 4,
    PetCutSceneStart = 50,
    PetCutSceneEnd = 51,
    PetCreatorStart = 100,
    PetCreatorSelectPet = 101,
    PetCreatorSavePressed = 102,
    MultiplierClickPlay = 200,
    Lvl2FirstMove = 300,
    Lvl2SecondMove = 301,
    Lvl3FirstMove = 400,
    Lvl3SecondMove = 401,
    FirstSaveTutorial = 500,
    Lvl4FirstMove = 600,
    PreGameBoosterUnlockedClickPlay = 700,
    Lvl5FirstMove = 800,
    Lvl6FirstMove = 900,
    InGameBooster1TutorialClaimPressed = 1000,
    InGameBooster1TutorialBoosterPressed = 1001,
    InGameBooster1TutorialBoosterUsed = 1002,
    SaveEventInfoTutorial = 1100,
    Lvl8FirstMove = 1200,
    Lvl8SecondMove = 1201,
    AvatarCreatorTopTabPressed = 1300,
    AvatarCreatorNextPressed = 1301,
    AvatarCreatorSavePressed = 1302,
    GroltEventInfoTutorial = 1400,
    GroltTutorialClickPlay = 1401,
    Lvl14FirstMove = 1500,
    InGameBooster2TutorialClaimPressed = 1600,
    InGameBooster2TutorialBoosterPressed = 1601,
    InGameBooster2TutorialBoosterUsed = 1602,
    Lvl20FirstMove = 1700,
    CollectEventTutorial = 1800,
    InGameBooster3TutorialClaimPressed = 1900,
    InGameBooster3TutorialBoosterPressed = 1901,
    InGameBooster3TutorialBoosterUsed = 1902,
    Level30FirstMove = 2000,
    InGameBooster4TutorialClaimPressed = 2100,
    InGameBooster4TutorialBoosterPressed = 2101,
    InGameBooster4TutorialBoosterUsed = 2102
};
BOOST_DESCRIBE_ENUM(TutorialFunnelSteps, Lvl1ClickThroughTakeover, Lvl1FirstMove, Lvl1SecondMove,
                    Lvl1ThirdMove, Lvl1FourthMove, PetCutSceneStart, PetCutSceneEnd, PetCreatorStart,
                    PetCreatorSelectPet, PetCreatorSavePressed, MultiplierClickPlay, Lvl2FirstMove,
                    Lvl2SecondMove, Lvl3FirstMove, Lvl3SecondMove, FirstSaveTutorial, Lvl4FirstMove,
                    PreGameBoosterUnlockedClickPlay, Lvl5FirstMove, Lvl6FirstMove,
                    InGameBooster1TutorialClaimPressed, InGameBooster1TutorialBoosterPressed,
                    InGameBooster1TutorialBoosterUsed, SaveEventInfoTutorial, Lvl8FirstMove, Lvl8SecondMove,
                    AvatarCreatorTopTabPressed, AvatarCreatorNextPressed, AvatarCreatorSavePressed,
                    GroltEventInfoTutorial, GroltTutorialClickPlay, Lvl14FirstMove,
                    InGameBooster2TutorialClaimPressed, InGameBooster2TutorialBoosterPressed,
                    InGameBooster2TutorialBoosterUsed, Lvl20FirstMove, CollectEventTutorial,
                    InGameBooster3TutorialClaimPressed, InGameBooster3TutorialBoosterPressed,
                    InGameBooster3TutorialBoosterUsed, Level30FirstMove, InGameBooster4TutorialClaimPressed,
                    InGameBooster4TutorialBoosterPressed, InGameBooster4TutorialBoosterUsed)

// Reports how far new players come. Every call reports, also a step that was reached before.
class TutorialFunnelManager
{
public:
    explicit TutorialFunnelManager(Dorvik::Events::Onboarding& onboardingTracking)
        : _onboardingTracking(onboardingTracking)
    {
    }

    void TutorialFunnel(TutorialFunnelSteps currentStep, const std::string& value = {});
    // Counts the steps of a level's tutorial from 0. Most levels have none.
    void LevelTutorialFunnel(int levelNumber, int moveNumber, const std::string& value = {});
    // 0 when the booster is claimed, 1 when its button is pressed, 2 when it is used. Only boosters within a
    // level have such steps.
    void ConsumableTutorialFunnel(Online::Consumable consumable, int stepNumber,
                                  const std::string& value = {});

private:
    // So many behind the first step whose name begins so.
    void StepAfter(std::string_view name, int steps, const std::string& value);

    Dorvik::Events::Onboarding& _onboardingTracking;
};

} // namespace Vorsk::Shared
