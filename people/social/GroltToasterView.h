#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarView.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

class AvatarFactory;
class IUserProfileManager;
class LocalizationUtil;
struct UISpriteLookup;

// The face of who has lured the player's pet: friends/LureToaster. Touched once it says so, touched again
// while it does it leads to that player.
class GroltToasterView : public Engine::Component
{
public:
    Engine::Ref<Engine::ClipPlayer> anim;
    Engine::Ref<Engine::Rect> avatarPlaceHolder;
    Engine::Ref<Engine::Text> groltText;
    Engine::Ref<Engine::Text> swipeText; // the same words behind the others
    Engine::Ref<Engine::Image> petIcon;
    Engine::Ref<ButtonView> buttonView;

    Engine::Event<const Online::UserProfile&> OnProfileClicked;

    void Setup(Online::UserProfile userProfile);
    // With the animation, who has the pet laughs at the player.
    Engine::Task<> Show(bool animate) { return Run(ShowAsync(animate)); }
    void Hide() { Owner().SetActive(false); }

    bool DisableInput = false; // while a lesson wants the player elsewhere

    void Inject(const UISpriteLookup& sprites, const IUserProfileManager& profiles, AvatarFactory& avatars,
                const LocalizationUtil& texts)
    {
        _sprites = &sprites;
        _profiles = &profiles;
        _avatars = &avatars;
        _texts = &texts;
    }
    void OnCreate() override;
    void OnActivate() override;
    void OnDeactivate() override;

private:
    void SetWords();
    Engine::Task<> ShowAsync(bool animate);
    Engine::Task<> TauntAsync();
    Engine::Task<> TellAsync();
    void OnButtonClicked();

    const UISpriteLookup* _sprites = nullptr;
    const IUserProfileManager* _profiles = nullptr;
    AvatarFactory* _avatars = nullptr;
    const LocalizationUtil* _texts = nullptr;
    Online::UserProfile _userProfile;
    Engine::Ref<AvatarView> _avatar;
    bool _canClickForProfile = false;
    Engine::Connection _clicked;
    Engine::TaskScope _telling;
};
BOOST_DESCRIBE_STRUCT(GroltToasterView, (),
                      (anim, avatarPlaceHolder, groltText, swipeText, petIcon, buttonView))

} // namespace Vorsk::Shared
