#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/Vector.h"
#include "engine/stage/Color.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarView.h"
#include "people/pets/PetView.h"
#include "world/yard/InspectPetButton.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{
class AvatarFactory;
class GlobalInputHandler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// The tag of a pet that was tapped, with the face of its owner: home/PetTag. A tap on the same pet or
// anywhere else takes it away.
class InspectPetView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> _avatarHolder;
    Engine::Ref<Engine::Text> _petNameText;
    Engine::Color _yourTeamTextColor;
    Engine::Color _enemyTeamTextColor;
    Engine::Ref<Engine::Object> _yourTeamToaster;
    Engine::Ref<Engine::Object> _enemyTeamToaster;
    Engine::Ref<InspectPetButton> avatarButton;
    Engine::Ref<Engine::Button> tagButton;
    Engine::Ref<Engine::Rect> tag;                   // moves inwards at the edge of the screen,
    std::vector<Engine::Ref<Engine::Rect>> pointers; // which go on pointing at the pet

    // A tap on the tag asks for the owner.
    std::function<void(std::int64_t userId)> Clicked;

    // Over a pet at a place on the interface. It steps onto a pedestal.
    Engine::Task<> ShowAsync(Engine::Vec3f position, Shared::PetView& pet, Shared::PedestalColor color,
                             Shared::Online::UserProfile profile, bool isYourTeam)
    {
        return Run(PlayShowAsync(position, &pet, color, std::move(profile), isYourTeam));
    }
    // The pet stays on the ground, since it eats.
    Engine::Task<> ShowAsyncNoPillow(Engine::Vec3f position, Shared::PetView& pet,
                                     Shared::Online::UserProfile profile, bool isYourTeam)
    {
        return Run(PlayShowAsync(position, &pet, {}, std::move(profile), isYourTeam));
    }
    // Where it is.
    Engine::Task<> ShowAsyncNoPetView(Shared::Online::UserProfile profile, bool isYourTeam)
    {
        return Run(PlayShowAsync({}, {}, {}, std::move(profile), isYourTeam));
    }
    void Hide();
    void HideClearAll() { Hide(); }

    bool IsShowing() const { return _isShowing; }
    // -1 when nobody was shown, or a second tap on the pet has closed the tag.
    std::int64_t CurrentUserId() const { return _profile ? _profile->id : -1; }

    void Inject(Shared::GlobalInputHandler& input, Shared::AvatarFactory& avatars,
                Audio::IAudioService& audio)
    {
        _input = &input;
        _avatars = &avatars;
        _audio = &audio;
    }
    void OnCreate() override;

private:
    Engine::Task<> PlayShowAsync(std::optional<Engine::Vec3f> position, Engine::Ref<Shared::PetView> pet,
                                 std::optional<Shared::PedestalColor> color,
                                 Shared::Online::UserProfile profile, bool isYourTeam);
    Engine::Task<> CloseAfterTapAsync();
    void PointAt(Engine::Vec3f position);
    void ShowProfile(bool isYourTeam);
    void SetPedestal(Shared::PedestalColor color);
    void AskForOwner();

    Shared::GlobalInputHandler* _input = nullptr;
    Shared::AvatarFactory* _avatars = nullptr;
    Audio::IAudioService* _audio = nullptr;
    std::optional<Shared::Online::UserProfile> _profile;
    Engine::Ref<Shared::PetView> _pet;
    Engine::Ref<Shared::AvatarView> _avatar;
    bool _isShowing = false;
    bool _avatarClicked = false;
    bool _petClicked = false;
    std::vector<Engine::Connection> _connections;
};
BOOST_DESCRIBE_STRUCT(InspectPetView, (),
                      (_avatarHolder, _petNameText, _yourTeamTextColor, _enemyTeamTextColor, _yourTeamToaster,
                       _enemyTeamToaster, avatarButton, tagButton, tag, pointers))

} // namespace Vorsk::World
