#pragma once

#include "engine/base/Task.h"
#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Clip.h"
#include "people/avatars/AvatarView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::World
{

// In the show after the last level another player carries off a pet: events/LureBalloon. It plays once, and
// is gone.
class EndOfContentLureEffectController : public Engine::Component
{
public:
    Engine::Ref<Engine::ClipPlayer> animation;
    Engine::Ref<Engine::Object> avatarAnchor;
    Engine::Asset<Engine::Clip> clip; // with the event "TogglePetCallback" as the pet vanishes
    Engine::Vec3f _avatarPos{0, -0.15f, 0};
    Engine::Vec3f _avatarScale{0.2f, 0.2f, 0.2f};

    // The pet stays where it is, switched off and without a size.
    Engine::Task<> PlayLureEffect(Shared::AvatarView& avatar, Engine::Object& pet);
    void TogglePetCallback();

    void OnCreate() override;

private:
    Engine::Ref<Engine::Object> _petView;
    Engine::Connection _petVanishes;
};
BOOST_DESCRIBE_STRUCT(EndOfContentLureEffectController, (),
                      (animation, avatarAnchor, clip, _avatarPos, _avatarScale))

} // namespace Vorsk::World
