/*
 * Lets a popup switch this strip on and off through the interface it shares with other
 * attachments. Hide and SetActiveGameObject merely toggle the owning object, so the portraits and
 * texts keep what they last showed.
 */
#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Localization.h"
#include "levels/start/IPlayPopupBottomAttachment.h"
#include "people/cards/AvatarContainerView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

class DuelEventManager;
class IUserProfileManager;

// Tells below the play popup that the level is a duel, and against whom: events/DuelStrip.
class DuelEventBottomAttachment : public Engine::Component, public IPlayPopupBottomAttachment
{
public:
    Engine::Ref<AvatarContainerView> avatarContainer;
    Engine::Ref<AvatarContainerView> ownAvatar;
    Engine::Ref<Engine::Text> playerName;
    Engine::Ref<Engine::LocalizedText> moves; // that the player is to keep

    void Show() override;
    void Hide() override { Owner().SetActive(false); }
    void SetActiveGameObject(bool state) override { Owner().SetActive(state); }
    // The strip has no moods: both mood calls are part of the interface and change nothing here.
    void SetupAsSad() override {}
    void SetAllAsHappy() override {}
    Engine::Object& GetTransform() override { return Owner(); }
    Engine::Rect* GetSelfTransform() override { return &Owner().Get<Engine::Rect>(); }

    // Keeps bare addresses, so both services must outlive this component, and Construct has to run
    // before anything uses them.
    void Construct(const DuelEventManager& duels, const IUserProfileManager& profiles)
    {
        _duels = &duels;
        _profiles = &profiles;
    }

private:
    const DuelEventManager* _duels = nullptr;
    const IUserProfileManager* _profiles = nullptr;
};
BOOST_DESCRIBE_STRUCT(DuelEventBottomAttachment, (), (avatarContainer, ownAvatar, playerName, moves))

} // namespace Vorsk::Shared
