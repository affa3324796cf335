/*
 * Shows an avatar, a name and a line about a pet in a speech bubble, and holds the dialogue as a
 * task that the next one replaces. Construct has to run before the first dialogue, since the
 * private steps use its pointers unchecked. SetupDialogue packs its arguments into a Scene for
 * PlayAsync, which hands it to one of the Speak methods; these set the look through SetSpeaker or
 * the SetUpLure methods, and all of those end in SetDialogVisual.
 */
#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Color.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/motion/Clip.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarViewAnimation.h"
#include "people/cards/AvatarContainerView.h"
#include "switcher/board/LevelData.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/tutorial/TutorialPanelView.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <string>
#include <vector>

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Shared
{

class IFeatureUnlockManager;
class IUserProfileManager;
class LocalizationUtil;
class SaveLureManager;

// The scripted lines of the first rescue and the first lure.
enum class TextPop
{
    EnemyGrolt = 0,
    PlayerRevenge = 1,
    FriendInNeedOfHelp = 2,
    PlayerRevengeResponse = 3,
    TutorialGrolt = 4
};

// A player who speaks about a pet, in a bubble: before its level and after it.
class DialoguePanelView : public Engine::Component
{
public:
    Engine::Ref<Engine::Image> petImg;
    Engine::Ref<Engine::Image> bodyImg;
    Engine::Ref<AvatarContainerView> avatarContainerView;
    Engine::Ref<Engine::Text> playerNameText;
    Engine::Ref<Engine::Text> bodyText;
    // Tints both the name and the line while the speaker is on the player's side; enemyColor does
    // so for the other side.
    Engine::Color sameColor;
    Engine::Color enemyColor;
    Engine::Ref<Engine::ClipPlayer> anim; // Dialogue_IN, Dialogue_OUT and SocialHeartIN
    // SetupDialogue accepts a panel without one, but the first lure writes to it unchecked, so a
    // panel that can play that scene needs it.
    Engine::Ref<TutorialPanelView> tutorialPanelView;
    // One is drawn at random, and the name of the pet is the only argument it gets.
    std::vector<Engine::LocalizedString> saveFriendDialogue;

    // One that is still going on ends.
    void SetupDialogue(const Online::PlayerPet& playerPet, const Online::UserProfile& target,
                       const Online::UserProfile& self, Switcher::ZandorModeType mode,
                       const std::vector<Online::UserProfile>& burnList, bool winScreen, bool endOfContent);
    void SetupFriendPetSavedDialogue(const std::string& petName);
    // Uses the same player as the clips that swap the bubble in the first lure.
    void AnimateExtraLife() { anim->Play("SocialHeartIN"); }

    // Only addresses are kept, so whatever is passed in must outlive the panel.
    void Construct(const UISpriteLookup& sprites, const IFeatureUnlockManager& features,
                   const LocalizationUtil& texts, const Engine::Localization& tables,
                   Core::RandomSource& random, IUserProfileManager& profiles,
                   const SaveLureManager& saveLure);

private:
    // Holds copies of what SetupDialogue got by reference, because the dialogue goes on in later
    // frames, when the caller's objects may be gone.
    struct Scene
    {
        Online::PlayerPet Pet;
        Online::UserProfile Target;
        Online::UserProfile Self;
        Switcher::ZandorModeType Mode;
        bool WinScreen;
        bool EndOfContent;
    };

    Engine::Task<> PlayAsync(Scene scene);
    void SpeakAfter(const Scene& scene);
    // The reference stays valid across the waits, since PlayAsync owns the scene and awaits this
    // task to its end.
    Engine::Task<> SpeakBeforeSaveAsync(const Scene& scene);
    Engine::Task<> SpeakBeforeLureAsync(const Scene& scene);
    void FirstSaveAnimation(const Online::UserProfile& self);
    Engine::Task<> FirstLureAnimation(const Scene& scene);
    void SetUpLureProfile(const Online::UserProfile& lurer, const Online::UserProfile& self);
    void SetUpLureEoCProfile(const Online::UserProfile& lurer);
    Engine::Task<> AnimateSpeechBubble(std::function<void()> setupSecond);

    void SetSpeaker(const Online::UserProfile& speaker, const Online::UserProfile& self);
    void SetDialogVisual(int index, SpriteAsset icon);
    void Loop(AvatarViewAnimation expression);
    void Maybe(std::vector<AvatarViewAnimation> expressions, std::vector<float> chances);
    std::string GetTextString(TextPop text, const Online::UserProfile& self) const;

    const UISpriteLookup* _sprites = nullptr;
    const IFeatureUnlockManager* _features = nullptr;
    const LocalizationUtil* _texts = nullptr;
    const Engine::Localization* _tables = nullptr;
    Core::RandomSource* _random = nullptr;
    IUserProfileManager* _profiles = nullptr;
    const SaveLureManager* _saveLure = nullptr;
    // Holds the running PlayAsync. Declared last, so it is destroyed before the members that its
    // task uses.
    Engine::TaskScope _dialogue;
};
BOOST_DESCRIBE_STRUCT(DialoguePanelView, (),
                      (petImg, bodyImg, avatarContainerView, playerNameText, bodyText, sameColor, enemyColor,
                       anim, tutorialPanelView, saveFriendDialogue))

} // namespace Vorsk::Shared
