#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// One of the three places on the podium of the long run, with its prize: events/PodiumPlace.
class EnduranceTopPlaceView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> avatarName;
    Engine::Ref<Engine::Object> frame; // of the avatar
    Engine::Ref<Engine::Object> avatarPlacementShadow;
    Engine::Ref<Engine::Object> avatarDoneFlag;
    Engine::Ref<ButtonView> fullButton;
    Engine::Ref<Engine::Image> chestIcon;
};
BOOST_DESCRIBE_STRUCT(EnduranceTopPlaceView, (),
                      (avatarName, frame, avatarPlacementShadow, avatarDoneFlag, fullButton, chestIcon))

} // namespace Vorsk::Shared
