/*
 * Shows a player's name, avatar and team icon in a panel that Show and Hide switch on and off. The
 * three can be set in any order. Hide destroys the avatar, so a new one has to be set before the
 * next Show, while name and icon stay as they were.
 */
#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarView.h"

#include <boost/describe/class.hpp>

#include <string>

namespace Vorsk::World
{

// Tells whose pet a level is about: kit/SaveToaster.
class SaveToasterView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> _playerNameText;
    Engine::Ref<Engine::Rect> _avatarPlaceHolder;
    Engine::Ref<Engine::Object> _teamDogIcon;
    Engine::Ref<Engine::Object> _teamCatIcon;

    void SetPlayerName(const std::string& name) { _playerNameText->Content = name; }
    // Takes the place of the one before.
    void SetAvatarView(Shared::AvatarView& avatarView);
    void SetTeamIcon(Shared::Online::PetType petType);

    void Show() { Owner().SetActive(true); }
    void Hide();

private:
    void RemoveAvatar();

    // Set at run time by SetAvatarView and left out of the described fields.
    Engine::Ref<Shared::AvatarView> _avatarView;
};
BOOST_DESCRIBE_STRUCT(SaveToasterView, (), (_playerNameText, _avatarPlaceHolder, _teamDogIcon, _teamCatIcon))

} // namespace Vorsk::World
