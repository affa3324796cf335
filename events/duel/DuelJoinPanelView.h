#pragma once

#include "engine/stage/Ref.h"
#include "events/ladder/GenericEventPanelView.h"
#include "people/cards/AvatarContainerView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Duels in the popup in which players join them: the player against somebody of the other team.
class DuelJoinPanelView : public GenericEventPanelView
{
public:
    Engine::Ref<AvatarContainerView> ownAvatar;
    Engine::Ref<AvatarContainerView> rival;

    void OnShow() override;

    void Construct(const IUserProfileManager& profiles) { _profiles = &profiles; }

private:
    const IUserProfileManager* _profiles = nullptr;
};
BOOST_DESCRIBE_STRUCT(DuelJoinPanelView, (GenericEventPanelView), (ownAvatar, rival))

} // namespace Vorsk::Shared
