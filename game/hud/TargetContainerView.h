#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/Tween.h"
#include "engine/stage/interface/Localization.h"
#include "game/hud/GameTargetView.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/LevelData.h"

#include <boost/describe/class.hpp>

#include <optional>
#include <utility>
#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{
class CanvasEffectPlayer;
}

namespace Vorsk::Game
{

// What a level asks for, or the pet that it is about, and after all that the coins that it brings. The offer
// of more moves shows the goals too.
class TargetContainerView : public Engine::Component
{
public:
    std::vector<Engine::Ref<Engine::Object>> layouts; // for one goal, for two and so on
    std::vector<Engine::Ref<GameTargetView>> targets; // those of all layouts, one after the other
    Engine::Ref<Engine::Object> petLayout;
    Engine::Ref<Engine::Object> targetContainer;
    Engine::Ref<Engine::Object> rewardContainer; // takes its place after a win
    Engine::Ref<Engine::Text> rewardLabel;
    Engine::Ref<Engine::Object> coinStack;
    Engine::Ref<Engine::LocalizedText> targetTopLabel; // of the pet
    Engine::LocalizedString groltString;
    Engine::LocalizedString saveString;
    Engine::Ref<Engine::Rect> targetConTarget; // where coins and pets fly to
    float coinScalePunch = 0.1f;
    float coinScaleDuration = 0.1f;
    float coinScaleElastic = 0.2f;

    void SetupGoals(const std::vector<Switcher::Goal>& goals);
    void SetupPet(Switcher::ZandorModeType type);
    void UpdateGoal(Switcher::GridItemType type, Switcher::GridColor color, int amount);
    void FinnishGoal(Switcher::GridItemType type, Switcher::GridColor color);

    void SetupReward();
    void UpdateRewardLabel(int amount);

    // The first goal of this type, in the world of the interface.
    Engine::Vec3f GetTargetByType(Switcher::GridItemType type) const;
    Engine::Rect& TargetCon() const { return *targetConTarget; }

    void Construct(const Shared::GoalIconFactory& goalIconFactory, Audio::IAudioService& audioService,
                   Shared::CanvasEffectPlayer& effectPlayer)
    {
        _goalIconFactory = &goalIconFactory;
        _audioService = &audioService;
        _effectPlayer = &effectPlayer;
    }

private:
    void ShowLayout(Engine::Object* layout);
    GameTargetView& Find(Switcher::GridItemType type, Switcher::GridColor color) const;

    const Shared::GoalIconFactory* _goalIconFactory = nullptr;
    Audio::IAudioService* _audioService = nullptr;
    Shared::CanvasEffectPlayer* _effectPlayer = nullptr;
    std::vector<std::pair<Switcher::GridItemTypeColor, Engine::Ref<GameTargetView>>> _activeTargets;
    std::optional<Engine::Tween> _stackTweener;
};
BOOST_DESCRIBE_STRUCT(TargetContainerView, (),
                      (layouts, targets, petLayout, targetContainer, rewardContainer, rewardLabel, coinStack,
                       targetTopLabel, groltString, saveString, targetConTarget, coinScalePunch,
                       coinScaleDuration, coinScaleElastic))

} // namespace Vorsk::Game
