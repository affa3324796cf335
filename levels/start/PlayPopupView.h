#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/motion/Clip.h"
#include "levels/start/BoosterPanel.h"
#include "levels/start/PetPanelView.h"
#include "levels/start/PlayButtonView.h"
#include "levels/start/StreakPanelView.h"
#include "levels/start/TargetPanelView.h"
#include "online/EventId.h"
#include "ui/controls/ButtonView.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/tutorial/TutorialPanelView.h"

#include <boost/describe/class.hpp>

#include <map>
#include <vector>

namespace Vorsk::Shared
{

class GlobalInputHandler;
class IOnlineEventManager;
class IPlayPopupBottomAttachment;
class LocalizationUtil;
class Popup;

// The last step before a level: levelstart/PlayPopup. It shows what the level wants, and lets the player
// choose boosters and play. What all of that means is up to the PlayPopupController.
class PlayPopupView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> bottomAttachmentPoint;
    Engine::Ref<TargetPanelView> targetPanel;
    Engine::Ref<PetPanelView> petPanel;
    Engine::Ref<PetPanelView> petPanelBottom; // together with the streak meter
    Engine::Ref<StreakPanelView> streakPanel;
    Engine::Ref<BoosterPanel> boosterPanel;
    Engine::Ref<TutorialPanelView> tutorialPanel;
    Engine::Ref<PlayButtonView> playButtonView;
    Engine::Ref<ButtonView> closeButton;
    Engine::Ref<Engine::LocalizedText> titleLabel;
    Engine::Ref<Engine::Object> levelFailed;
    Engine::Ref<Engine::Image> banner;
    Engine::Ref<Engine::Image> bg;
    // Normal, hard, very hard, with a pet.
    std::vector<Engine::Asset<Engine::Sprite>> banners;
    std::vector<Engine::Asset<Engine::Sprite>> backgrounds;
    std::vector<Engine::Color> titleOutlines;
    std::vector<Engine::Ref<Engine::Object>> hardLabelObjects;
    std::vector<Engine::Ref<Engine::Object>> superHardLabelObjects;
    std::vector<Engine::Ref<Engine::Object>> petLabelObjects;
    Engine::Ref<Engine::ClipPlayer> animationComponent;
    std::vector<Engine::Asset<Engine::Clip>> inAnimations;
    Engine::LocalizedString playButton;
    Engine::LocalizedString tryAgainButton;
    Engine::Ref<Engine::Image> dimmer;
    Engine::Ref<Engine::Image> dimmerBelowPoster;
    // They lie above the popup and last as long, so that no scene takes along what they hold.
    Engine::Ref<AboveDimmer> aboveDimmer;
    Engine::Ref<CanvasEffectPlayer> effects;

    Engine::Event<Consumable> BoosterClicked;
    Engine::Event<> PlayClicked;
    Engine::Event<> ClosedClicked;
    // The player wants to play and has no lives.
    Engine::Event<> OutOfLivesTrigger;

    // Answers when it is hidden: true for play, false when it was closed. One that is shown anew is
    // forgotten.
    Engine::Task<bool> Show();
    void Hide(bool playClicked);
    bool IsShown() const;

    // After a lost level it offers another try.
    void Init(bool fromGame);
    void SetupLabel(bool endOfContent, const Switcher::LevelConfigData& config, std::int32_t currentLevel);
    void SetupDifficulty(Switcher::LevelDifficulty difficulty, const Switcher::LevelConfigData& config,
                         bool endOfContentStyle);
    // The poster of a missing pet, which looks out above the popup, stays in the light.
    void SetPosterBehind(bool isThere)
    {
        dimmer->Tint.a = isThere ? 0 : dimmerBelowPoster->Tint.a;
        dimmerBelowPoster->Owner().SetActive(isThere);
    }
    void SetupMultiplier(int multi) { playButtonView->SetupMultiplier(multi, {}); }
    void ToggleCorrectTargets(bool showStreakMeter, bool isPetMode);
    void SetStreak(int amount, int fromAmount) { streakPanel->AnimateSetStreak(fromAmount, amount); }
    void SetupInAnimation(bool configZandorMode, Switcher::LevelDifficulty difficulty);
    // Of a pet's level. Without a pet there is none to show.
    void ShowPetPanels(bool hasPet);
    void SetupPetGoals(const Online::PlayerPet& pet, const Online::UserProfile& saveLureTarget,
                       Switcher::ZandorModeType mode, const std::vector<Online::UserProfile>& burnList,
                       bool endOfContent);
    void SetupLevelGoals(const std::vector<Switcher::GoalData>& goals) { targetPanel->SetupGoals(goals); }
    void UsePetLabeling(bool flag) { _usePetLabeling = flag; }

    void ResetBooster(Consumable booster) { boosterPanel->ResetBooster(booster); }
    void ToggleBooster(Consumable booster) { boosterPanel->ToggleBooster(booster); }
    template <class Amount>
    void SetBoosterAmount(Consumable booster, Amount amount)
    {
        boosterPanel->SetBoosterAmount(booster, amount);
    }
    void LockBoosters() { boosterPanel->BoosterLock(); }
    void ShakeLock(Consumable booster, std::int32_t level)
    {
        boosterPanel->FetchBooster(booster)->ShakeLock(level);
    }
    void ToggleAllBoosters();
    // After a purchase that was made from it.
    void ShowFromPreLevelBooster();

    // Unlocks the boosters before the player's eyes. Until then nobody can play.
    void PrepareBoosterTutorial();
    void BoosterTutorial();

    // Events place their banners below the popup, one each, and take them away again.
    void RegisterBottomAttachment(Online::EventId eventId, IPlayPopupBottomAttachment& attachment);
    bool HasBottomAttachment(Online::EventId eventId) const { return _attachments.contains(eventId); }
    // It stays registered while it is elsewhere.
    IPlayPopupBottomAttachment& BorrowBottomAttachment(Online::EventId eventId) const;
    void ReturnBorrowBottomAttachment(IPlayPopupBottomAttachment& attachment);
    void RemoveBottomAttachment(Online::EventId eventId);
    // Only the most important one.
    void HandleShowingOfBottomPopups(bool isEndOfContent);
    void DisableAllBottomPopups();
    void DisableAllBottomPopupsExceptId(Online::EventId eventId);

    void Construct(Audio::IAudioService& audioService, Core::VorskHaptics& haptics,
                   GlobalInputHandler& globalInput, const LocalizationUtil& texts,
                   const IOnlineEventManager& events);
    void OnCreate() override;

private:
    Engine::Task<bool> WaitUntilHiddenAsync();
    Engine::Task<> PlayBoosterTutorialAsync();
    Engine::Task<> PlayEffectOnLocks();
    Engine::Task<> AllowTutorialAnyClick();
    void EndTutorial();
    Online::EventId ChooseBottomAttachment(bool isEndOfContent) const;

    Audio::IAudioService* _audioService = nullptr;
    Core::VorskHaptics* _haptics = nullptr;
    GlobalInputHandler* _globalInput = nullptr;
    const LocalizationUtil* _texts = nullptr;
    const IOnlineEventManager* _events = nullptr;
    Engine::Ref<Popup> _popup;
    std::vector<Engine::Connection> _clicks;
    bool _playDisabled = false;
    bool _usePetLabeling = false;
    bool _bottomPetEnabled = false;
    Engine::Completion<bool> _shownTcs;
    std::map<Online::EventId, IPlayPopupBottomAttachment*> _attachments;
    Engine::TaskScope _tutorial;
};
BOOST_DESCRIBE_STRUCT(PlayPopupView, (),
                      (bottomAttachmentPoint, targetPanel, petPanel, petPanelBottom, streakPanel,
                       boosterPanel, tutorialPanel, playButtonView, closeButton, titleLabel, levelFailed,
                       banner, bg, banners, backgrounds, titleOutlines, hardLabelObjects,
                       superHardLabelObjects, petLabelObjects, animationComponent, inAnimations, playButton,
                       tryAgainButton, dimmer, dimmerBelowPoster, aboveDimmer, effects))

} // namespace Vorsk::Shared
