#include "levels/start/PlayPopupView.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Object.h"
#include "events/EventIdExtensions.h"
#include "events/IOnlineEventManager.h"
#include "levels/start/IPlayPopupBottomAttachment.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/Popup.h"
#include "ui/screen/GlobalInputHandler.h"

#include <chrono>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;
using Online::EventId;
using Switcher::LevelDifficulty;

namespace
{

constexpr std::size_t petLook = 3;

void SetActive(const std::vector<Engine::Ref<Engine::Object>>& objects, bool isActive)
{
    for (const auto& object : objects)
        object->SetActive(isActive);
}

} // namespace

void PlayPopupView::Construct(Audio::IAudioService& audioService, Core::VorskHaptics& haptics,
                              GlobalInputHandler& globalInput, const LocalizationUtil& texts,
                              const IOnlineEventManager& events)
{
    _audioService = &audioService;
    _haptics = &haptics;
    _globalInput = &globalInput;
    _texts = &texts;
    _events = &events;
}

void PlayPopupView::OnCreate()
{
    _popup = Owner().Get<Popup>();
    _clicks.push_back(closeButton->AddListener(
        [this]
        {
            ClosedClicked.Raise();
            Hide(false);
        }));
    _clicks.push_back(playButtonView->AddListener(
        [this]
        {
            if (_playDisabled)
                return;
            _audioService->PlayEvent(Audio::AudioEvents::GenericClick);
            PlayClicked.Raise();
        }));
    for (const Consumable booster : CurrencyGroup::PreGameBoosters)
        _clicks.push_back(boosterPanel->FetchBooster(booster)->buttonView->AddListener(
            [this, booster] { BoosterClicked.Raise(booster); }));
}

Engine::Task<bool> PlayPopupView::Show()
{
    _audioService->PlayEvent(Audio::AudioEvents::PopupOpen);
    _popup->Show();
    animationComponent->Play();
    _shownTcs = {};
    return Run(WaitUntilHiddenAsync());
}

Engine::Task<bool> PlayPopupView::WaitUntilHiddenAsync()
{
    co_return co_await _shownTcs;
}

void PlayPopupView::Hide(bool playClicked)
{
    streakPanel->OnHide();
    EndTutorial();
    _popup->Hide();
    _shownTcs.Complete(playClicked);
}

bool PlayPopupView::IsShown() const
{
    return _popup->IsShown();
}

void PlayPopupView::Init(bool fromGame)
{
    EndTutorial();
    animationComponent->Default = inAnimations[0];
    levelFailed->SetActive(fromGame);
    playButtonView->mainText->String = fromGame ? tryAgainButton : playButton;
}

void PlayPopupView::SetupLabel(bool endOfContent, const Switcher::LevelConfigData& config,
                               std::int32_t currentLevel)
{
    if (endOfContent)
        titleLabel->String = {.Key = "PlayButton_BestInShow"};
    else if (!config.ZandorMode)
        titleLabel->String = {.Key = "PlayPopup_Level", .Arguments = {std::to_string(currentLevel)}};
    else
        titleLabel->String = {.Key = config.PetModeType == Switcher::ZandorModeType::Save
                                         ? "PlayPopup_PetSave"
                                         : "PlayPopup_PetGrolt"};
}

void PlayPopupView::SetupDifficulty(LevelDifficulty difficulty, const Switcher::LevelConfigData& config,
                                    bool endOfContentStyle)
{
    if (endOfContentStyle)
        playButtonView->SetEndOfContentStyle(config, difficulty, false, -1);
    else
        playButtonView->SetupDifficulty(difficulty, config);
    const bool hasPetLook = endOfContentStyle ? difficulty == LevelDifficulty::Normal : config.ZandorMode;
    const std::size_t look = hasPetLook ? petLook : static_cast<std::size_t>(difficulty);
    banner->Picture = banners[look];
    bg->Picture = backgrounds[look];
    titleLabel->Owner().Get<Engine::Text>().Style.OutlineColor = titleOutlines[look];
    SetActive(hardLabelObjects, difficulty == LevelDifficulty::Hard);
    SetActive(superHardLabelObjects, difficulty == LevelDifficulty::SuperHard);
    SetActive(petLabelObjects, config.ZandorMode);
}

void PlayPopupView::SetupInAnimation(bool configZandorMode, LevelDifficulty difficulty)
{
    const std::size_t look = !configZandorMode ? static_cast<std::size_t>(difficulty)
                             : _usePetLabeling ? petLook
                                               : 0;
    animationComponent->Default = inAnimations[look];
}

void PlayPopupView::ToggleCorrectTargets(bool showStreakMeter, bool isPetMode)
{
    streakPanel->Owner().SetActive(showStreakMeter);
    targetPanel->Owner().SetActive(!showStreakMeter && !isPetMode);
    petPanel->Owner().SetActive(!showStreakMeter && isPetMode);
    _bottomPetEnabled = showStreakMeter && isPetMode;
    petPanelBottom->Owner().SetActive(_bottomPetEnabled);
}

void PlayPopupView::ShowPetPanels(bool hasPet)
{
    petPanel->Owner().SetActive(hasPet && !_bottomPetEnabled);
    petPanelBottom->Owner().SetActive(hasPet && _bottomPetEnabled);
}

void PlayPopupView::SetupPetGoals(const Online::PlayerPet& pet, const Online::UserProfile& saveLureTarget,
                                  Switcher::ZandorModeType mode,
                                  const std::vector<Online::UserProfile>& burnList, bool endOfContent)
{
    PetPanelView& panel = _bottomPetEnabled ? *petPanelBottom : *petPanel;
    panel.SetupPet(pet, saveLureTarget, mode, burnList, false, false, _bottomPetEnabled && endOfContent);
    if (_usePetLabeling)
        SetActive(petLabelObjects, true);
}

void PlayPopupView::ToggleAllBoosters()
{
    for (const Consumable booster : CurrencyGroup::PreGameBoosters)
        ToggleBooster(booster);
}

void PlayPopupView::ShowFromPreLevelBooster()
{
    _popup->Show();
}

void PlayPopupView::PrepareBoosterTutorial()
{
    _playDisabled = true;
    LockBoosters();
}

void PlayPopupView::BoosterTutorial()
{
    _tutorial.Start(PlayBoosterTutorialAsync());
}

Engine::Task<> PlayPopupView::PlayBoosterTutorialAsync()
{
    _playDisabled = true;
    for (const auto& slot : boosterPanel->BoosterViews())
    {
        slot->ForceDisableEmptyAmount();
        slot->LockBooster();
    }
    Start(aboveDimmer->EnableDimmer(false));
    co_await Clock().DelayAsync(100ms);
    for (const auto& slot : boosterPanel->BoosterViews())
        aboveDimmer->AttachAsChild(slot->Owner());
    tutorialPanel->text->Content = _texts->GetMetaString("Tutorial_PlayPopUsePowerups");
    tutorialPanel->Show();
    aboveDimmer->AttachAsChild(tutorialPanel->Owner());
    co_await PlayEffectOnLocks();
    ToggleAllBoosters();
    aboveDimmer->AttachAsChild(playButtonView->Owner());
    _playDisabled = false;
    co_await AllowTutorialAnyClick();
}

Engine::Task<> PlayPopupView::PlayEffectOnLocks()
{
    if (!effects->IsCanvasAvailable())
        co_return;
    const CanvasMovingParticleData* unlock =
        effects->GetParticleData(CanvasParticleType::InGameBoosterChainUnlock);
    co_await Clock().DelayAsync(350ms);
    for (const auto& slot : boosterPanel->BoosterViews())
    {
        effects->SpawnAndForget(unlock->mainEffect, slot->Owner().WorldPosition(),
                                CanvasParticleRenderOrder::Front);
        _audioService->PlayEvent(Audio::AudioEvents::BreakChainBooster);
        _haptics->LightHaptic();
        slot->FadeLock();
        co_await Clock().DelayAsync(250ms);
    }
    co_await Clock().DelayAsync(350ms);
}

// The touch may already be a press of the play button, which is back in its place when the finger lifts.
Engine::Task<> PlayPopupView::AllowTutorialAnyClick()
{
    co_await _globalInput->AwaitablePointerDown();
    tutorialPanel->Close();
    aboveDimmer->ForceDetachAll();
    Start(aboveDimmer->DisableDimmer(true));
}

// However it is interrupted, nothing stays above the popup and no shade over the screen.
void PlayPopupView::EndTutorial()
{
    _tutorial.End();
    _playDisabled = false;
    tutorialPanel->Close();
    aboveDimmer->ForceDetachAll();
    aboveDimmer->Owner().SetActive(false);
}

void PlayPopupView::RegisterBottomAttachment(EventId eventId, IPlayPopupBottomAttachment& attachment)
{
    if (!_attachments.emplace(eventId, &attachment).second)
        throw Engine::ArgumentError("This event has a banner below the play popup already.");
    ReturnBorrowBottomAttachment(attachment);
}

IPlayPopupBottomAttachment& PlayPopupView::BorrowBottomAttachment(EventId eventId) const
{
    const auto found = _attachments.find(eventId);
    if (found == _attachments.end())
        throw Engine::KeyNotFoundError("This event has no banner below the play popup.");
    return *found->second;
}

void PlayPopupView::ReturnBorrowBottomAttachment(IPlayPopupBottomAttachment& attachment)
{
    attachment.GetTransform().SetParent(*bottomAttachmentPoint, Engine::Keep::Local);
}

void PlayPopupView::RemoveBottomAttachment(EventId eventId)
{
    if (const auto found = _attachments.find(eventId); found != _attachments.end())
    {
        found->second->GetTransform().Destroy();
        _attachments.erase(found);
    }
}

EventId PlayPopupView::ChooseBottomAttachment(bool isEndOfContent) const
{
    if (_attachments.contains(EventId::Duel))
        return EventId::Duel;
    if (isEndOfContent && _attachments.contains(EventId::EndOfContent))
        return EventId::EndOfContent;
    for (const EventId race : Races)
        if (_attachments.contains(race) && _events->Status(race))
            return race;
    return EventId::None;
}

void PlayPopupView::HandleShowingOfBottomPopups(bool isEndOfContent)
{
    const EventId chosen = ChooseBottomAttachment(isEndOfContent);
    if (chosen != EventId::None)
        _attachments.at(chosen)->Show();
    DisableAllBottomPopupsExceptId(chosen);
}

void PlayPopupView::DisableAllBottomPopups()
{
    DisableAllBottomPopupsExceptId(EventId::None);
}

void PlayPopupView::DisableAllBottomPopupsExceptId(EventId eventId)
{
    for (const auto& [id, attachment] : _attachments)
        if (id != eventId)
            attachment->SetActiveGameObject(false);
}

} // namespace Vorsk::Shared
