/*
 * Chooses who speaks in the bubble, what he says, its colours and the avatar's expressions, for a
 * pet that is rescued or lured. SetupDialogue ends the dialogue before it, sets the speaker and
 * name at once and starts PlayAsync, which waits a frame and then branches by win screen and mode.
 * Lines come from PetDialogueGenerator or, before the level that unlocks the first rescue or lure,
 * from the scripted texts of GetTextString. The waiting steps run inside _dialogue, so a new
 * SetupDialogue can end them midway.
 */
#include "levels/start/DialoguePanelView.h"

#include "core/WeightedRandom.h"
#include "engine/stage/Object.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/start/PetDialogueGenerator.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"
#include "ui/lookups/LocalizationUtil.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;
using Online::PetType;
using Online::UserProfile;
using enum AvatarViewAnimation;

namespace
{

constexpr const char* namelessRival = "Grolter";
constexpr const char* namelessPlayer = "You";

std::string NameOf(const UserProfile& profile, const char* nameless)
{
    // A missing name and an empty one are treated alike: both give nameless.
    const std::string name = profile.name.value_or("");
    return name.empty() ? nameless : name;
}

} // namespace

void DialoguePanelView::Construct(const UISpriteLookup& sprites, const IFeatureUnlockManager& features,
                                  const LocalizationUtil& texts, const Engine::Localization& tables,
                                  Core::RandomSource& random, IUserProfileManager& profiles,
                                  const SaveLureManager& saveLure)
{
    _sprites = &sprites;
    _features = &features;
    _texts = &texts;
    _tables = &tables;
    _random = &random;
    _profiles = &profiles;
    _saveLure = &saveLure;
}

void DialoguePanelView::SetupDialogue(const Online::PlayerPet& playerPet, const UserProfile& target,
                                      const UserProfile& self, Switcher::ZandorModeType mode,
                                      const std::vector<UserProfile>& burnList, bool winScreen,
                                      bool endOfContent)
{
    // Ended before anything is set, so that an older dialogue which is still waiting can't write
    // over the new speaker and text.
    _dialogue.End();
    if (tutorialPanelView) // none after the level
        tutorialPanelView->Close();
    SetSpeaker(target, self);
    const bool isWanted = std::ranges::find(burnList, target.id, &UserProfile::id) != burnList.end();
    // The burn mark needs all three: the player has a pet, the target's id is in the list, and the
    // mode is Lure. In a rescue it's off even for a listed target.
    avatarContainerView->ToggleBurn(PetTypeOf(self) != PetType::NotChosen && isWanted &&
                                    mode == Switcher::ZandorModeType::Lure);
    playerNameText->Content = NameOf(target, namelessRival);
    // Empty means that no line is chosen yet. SpeakAfter relies on this to tell whether a
    // thank-you line was put in meanwhile.
    bodyText->Content = "";
    _dialogue.Start(PlayAsync({playerPet, target, self, mode, winScreen, endOfContent}));
}

// Must come after SetupDialogue, which empties the text. If the line is there before the next
// frame, SpeakAfter keeps it; a later call replaces whatever line was chosen.
void DialoguePanelView::SetupFriendPetSavedDialogue(const std::string& petName)
{
    // A copy, so the pet's name goes into this line and the entry in the list keeps its own
    // arguments.
    Engine::LocalizedString line = Core::WeightedRandom::GetRandom(saveFriendDialogue, *_random);
    line.Arguments = {petName};
    bodyText->Content = _tables->Get(line);
}

// Takes the scene by value: it then lives in this coroutine, and the steps awaited below can hold
// references to it.
Engine::Task<> DialoguePanelView::PlayAsync(Scene scene)
{
    // Leaves the caller of SetupDialogue the rest of the frame to add a thank-you line before
    // SpeakAfter looks for one.
    co_await Clock().NextFrame();
    if (scene.WinScreen)
        SpeakAfter(scene);
    else if (scene.Mode == Switcher::ZandorModeType::Save)
        co_await SpeakBeforeSaveAsync(scene);
    else
        co_await SpeakBeforeLureAsync(scene);
}

void DialoguePanelView::SpeakAfter(const Scene& scene)
{
    const PetDialogueGenerator lines(*_texts, *_random);
    if (scene.Mode == Switcher::ZandorModeType::Save)
    {
        // A friend may have said thank you.
        if (bodyText->Content.empty())
            bodyText->Content = scene.Target.id == scene.Self.id
                                    ? lines.GetRandomPostSaveText(scene.Target)
                                    : lines.GetRandomOtherPostSaveText(scene.Target);
        Loop(Idle0);
        // One chance for each expression, in the same order: 0.5 goes with Happy2 and 0.25 each
        // with Hearts and ThumbsUp. Both lists must have the same length.
        return Maybe({Happy2, Hearts, ThumbsUp}, {0.5f, 0.25f, 0.25f});
    }
    if (scene.EndOfContent)
        SetUpLureEoCProfile(scene.Target);
    else
        SetUpLureProfile(scene.Target, scene.Self);
    bodyText->Content = lines.GetRandomPostLureText(scene.Target);
    Loop(Angry2);
}

Engine::Task<> DialoguePanelView::SpeakBeforeSaveAsync(const Scene& scene)
{
    const PetDialogueGenerator lines(*_texts, *_random);
    const bool isOwnPet = scene.Target.id == scene.Self.id;
    // Asked only for the player's own pet. A friend's pet on the same level gets the usual lines
    // further down.
    if (isOwnPet && _features->UnlocksAtCurrentLevel(FeatureId::FirstRescue))
    {
        FirstSaveAnimation(scene.Self);
        co_return;
    }
    if (!isOwnPet)
    {
        bodyText->Content = lines.GetRandomOtherPreSaveText(scene.Target);
        Loop(Sad1);
        Maybe({CryRiver, Surprised}, {0.1f, 0.1f});
        co_return;
    }
    // The player's own pet: whoever has it mocks him, or else he speaks himself.
    bodyText->Content = lines.GetRandomSelfPreSaveText(scene.Target);
    const DeferredProfile search = _profiles->FindUserProfile(_saveLure->GetPlayerPetLuredId());
    const std::optional<UserProfile> lurer = co_await search->Result();
    // The player's own line, set before the search, is on show while it runs and stays if nobody
    // is found.
    if (!lurer)
        co_return;
    SetUpLureProfile(*lurer, scene.Self);
    bodyText->Content = lines.GetRandomMockPreSaveText(scene.Self);
    // SetUpLureProfile changes the avatar and the bubble but not the name, which SetupDialogue
    // wrote for the target.
    playerNameText->Content = NameOf(*lurer, namelessRival);
}

Engine::Task<> DialoguePanelView::SpeakBeforeLureAsync(const Scene& scene)
{
    const PetDialogueGenerator lines(*_texts, *_random);
    if (_features->UnlocksAtCurrentLevel(FeatureId::FirstLure))
    {
        co_await FirstLureAnimation(scene);
        co_return;
    }
    if (scene.EndOfContent)
        SetUpLureEoCProfile(scene.Target);
    else
        SetUpLureProfile(scene.Target, scene.Self);
    bodyText->Content = lines.GetRandomPreLureText(scene.Pet);
    Loop(Angry2);
}

// The nemesis speaks here instead of the target, so the speaker, the name and the line from
// SetupDialogue are all replaced.
void DialoguePanelView::FirstSaveAnimation(const UserProfile& self)
{
    const UserProfile nemesis = _profiles->GetPlayerNemesisProfile(PetTypeOf(self));
    SetSpeaker(nemesis, self);
    Loop(Angry2);
    playerNameText->Content = nemesis.name.value_or("");
    bodyText->Content = GetTextString(TextPop::EnemyGrolt, self);
}

// The player speaks, and his rival answers.
Engine::Task<> DialoguePanelView::FirstLureAnimation(const Scene& scene)
{
    // With the player as both arguments the two pet types are equal, which gives the bubble of his
    // own side.
    SetSpeaker(scene.Self, scene.Self);
    Loop(Happy2);
    playerNameText->Content = NameOf(scene.Self, namelessPlayer);
    bodyText->Content = GetTextString(TextPop::PlayerRevenge, scene.Self);
    co_await Clock().DelayAsync(500ms);
    tutorialPanelView->text->Content = GetTextString(TextPop::TutorialGrolt, scene.Self);
    tutorialPanelView->Show();
    // Half a second above and one here: the player's line stands for 1.5 seconds before the bubble
    // starts to close.
    co_await Clock().DelayAsync(1s);
    // The references in the lambda hold, because this coroutine waits here and keeps the scene
    // alive until the bubble is back.
    co_await AnimateSpeechBubble(
        [&]
        {
            SetSpeaker(scene.Target, scene.Self);
            Loop(Angry2);
            Maybe({Cursing}, {0.33f});
            playerNameText->Content = NameOf(scene.Target, namelessPlayer);
            bodyText->Content = GetTextString(TextPop::PlayerRevengeResponse, scene.Self);
        });
}

// Takes the look of the other side without comparing pets, unlike SetSpeaker. The name and the
// line are left to the caller.
void DialoguePanelView::SetUpLureProfile(const UserProfile& lurer, const UserProfile& self)
{
    avatarContainerView->SetUserProfile(lurer);
    SetDialogVisual(1, _sprites->RequestPetIcon(PetTypeOf(lurer), PetTypeOf(self)));
    Loop(Angry2);
    Maybe({Cursing}, {0.33f});
}

// Needs no profile of the player: the style of the opposite team and the enemy icon are set
// outright, whatever pet the lurer has.
void DialoguePanelView::SetUpLureEoCProfile(const UserProfile& lurer)
{
    avatarContainerView->SetUserProfile(lurer);
    avatarContainerView->SetStyle(UIStyleSetup::AvatarOppositeTeam);
    SetDialogVisual(1, _sprites->RequestEnemyPetIcon(PetTypeOf(lurer)));
    Loop(Angry2);
}

// The new speaker and line go in between the two clips, once the old bubble has played its way out
// and before the next one comes in.
Engine::Task<> DialoguePanelView::AnimateSpeechBubble(std::function<void()> setupSecond)
{
    co_await anim->PlayAndWaitAsync("Dialogue_OUT");
    setupSecond();
    co_await anim->PlayAndWaitAsync("Dialogue_IN");
}

// A player without a pet has no other team yet.
void DialoguePanelView::SetSpeaker(const UserProfile& speaker, const UserProfile& self)
{
    const PetType own = PetTypeOf(self) == PetType::NotChosen ? PetTypeOf(speaker) : PetTypeOf(self);
    avatarContainerView->SetUserProfile(speaker);
    // If the player has no pet, own is the speaker's type and the index is 0. If he has one and
    // the speaker's differs, it is 1.
    SetDialogVisual(PetTypeOf(speaker) == own ? 0 : 1, _sprites->RequestPetIcon(PetTypeOf(speaker), own));
}

// Index 0 is the player's side and 1 the other. It also picks the background, so panelBgs needs at
// least two entries in that order.
void DialoguePanelView::SetDialogVisual(int index, SpriteAsset icon)
{
    petImg->Picture = std::move(icon);
    bodyImg->Picture = _sprites->panelBgs[static_cast<std::size_t>(index)];
    playerNameText->Tint = bodyText->Tint = index == 1 ? enemyColor : sameColor;
}

void DialoguePanelView::Loop(AvatarViewAnimation expression)
{
    // No avatar, no expression. The task isn't awaited, so the dialogue goes on while it plays.
    if (AvatarView* avatar = avatarContainerView->Avatar())
        Start(avatar->PlayAnimationAsync(expression, true, false));
}

void DialoguePanelView::Maybe(std::vector<AvatarViewAnimation> expressions, std::vector<float> chances)
{
    // Both lists are moved into the call, since the animation may still run after this method has
    // returned.
    if (AvatarView* avatar = avatarContainerView->Avatar())
        Start(avatar->PlayAnimationWithChanceAsync(std::move(expressions), false, true, std::move(chances)));
}

std::string DialoguePanelView::GetTextString(TextPop text, const UserProfile& self) const
{
    // The nemesis follows from the player's pet type, not from the target of the scene.
    const UserProfile nemesis = _profiles->GetPlayerNemesisProfile(PetTypeOf(self));
    const std::string nemesisName = nemesis.name.value_or("");
    switch (text)
    {
    case TextPop::EnemyGrolt:
        return _texts->GetMetaString("PlayPop_EnemyGrolt", {PetNameOf(self)});
    case TextPop::PlayerRevenge:
        return _texts->GetMetaString("PlayPop_PlayerRevenge", {nemesisName});
    case TextPop::FriendInNeedOfHelp:
        return _texts->GetMetaString("PlayPop_FriendInNeedOfHelp", {self.name.value_or("")});
    case TextPop::PlayerRevengeResponse:
        return _texts->GetMetaString("PlayPop_PlayerRevengeResponse", {PetNameOf(nemesis)});
    case TextPop::TutorialGrolt:
        // The order of the arguments is part of the text's format: the rival's pet, the rival,
        // then the player's pet.
        return _texts->GetMetaString("PlayPop_TutorialGrolt",
                                     {PetNameOf(nemesis), nemesisName, PetNameOf(self)});
    }
    // Reached only by a value outside the enum, as each of its members has a case.
    return "????????";
}

} // namespace Vorsk::Shared
