#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "people/avatars/AvatarView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Gives an avatar that stands in a scene a look: the one below, or else one by chance.
class AvatarAppearance : public Engine::Component
{
public:
    bool usePreset = false;
    bool useRandom = false;
    Engine::Ref<AvatarView> avatarView;
    int skinColor = 1;
    int head = 1;
    int iris = 1;
    int hair = 18;
    int hairColor = 1;
    int eyebrow = 2;
    int glasses = -1;
    int facialHair = 0;
    int headGear = -1;

    void SetAvatarAppearance();

    void OnStart() override;

private:
    void DrawLots();
};
BOOST_DESCRIBE_STRUCT(AvatarAppearance, (),
                      (usePreset, useRandom, avatarView, skinColor, head, iris, hair, hairColor, eyebrow,
                       glasses, facialHair, headGear))

} // namespace Vorsk::Shared
