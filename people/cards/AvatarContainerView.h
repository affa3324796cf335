#pragma once

#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarView.h"
#include "ui/controls/AnimatedView.h"
#include "ui/controls/ButtonView.h"
#include "ui/controls/SpriteSwapper.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

class AvatarFactory;
class IUserProfileManager;

// The framed avatar of a player, with his team, country and level: kit/AvatarFrame. Each part but the avatar
// may be missing.
class AvatarContainerView : public AnimatedView
{
public:
    Engine::Ref<Engine::Image> avatarImage; // until there is an avatar
    Engine::Ref<ButtonView> buttonView;
    Engine::Ref<Engine::Rect> self;
    Engine::Ref<GradientImage> frameBg;
    Engine::Ref<GradientImage> flagBg;
    Engine::Ref<Engine::Rect> avatarViewTransform;
    Engine::Ref<SpriteSwapper> teamIcon;
    Engine::Ref<Engine::Image> flag;
    Engine::Ref<Engine::Text> levelText;
    Engine::Ref<Engine::Object> burnEffect;

    // Nothing is left of the player before. Who has no name or avatar yet has a picture in its place.
    void SetUserProfile(const Online::UserProfile& profile);
    void SetTeamIconEnemy(Online::PetType type);
    void SetStyle(UIStyleSetup style);
    void ToggleBurn(bool state);

    ButtonView& GetButtonView() const { return *buttonView; }
    Engine::Rect& Rect() const { return *self; }
    // None before the first profile.
    AvatarView* Avatar() const { return _avatar.Get(); }

    void Construct(AvatarFactory& avatars, const UIGradientLookup& gradients, Engine::Assets& assets,
                   const IUserProfileManager& profiles)
    {
        _profiles = &profiles;
        _avatars = &avatars;
        _gradients = &gradients;
        _assets = &assets;
    }

private:
    AvatarFactory* _avatars = nullptr;
    const UIGradientLookup* _gradients = nullptr;
    Engine::Assets* _assets = nullptr;
    const IUserProfileManager* _profiles = nullptr;
    Engine::Ref<AvatarView> _avatar;
};
BOOST_DESCRIBE_STRUCT(AvatarContainerView, (AnimatedView),
                      (avatarImage, buttonView, self, frameBg, flagBg, avatarViewTransform, teamIcon, flag,
                       levelText, burnEffect))

} // namespace Vorsk::Shared
