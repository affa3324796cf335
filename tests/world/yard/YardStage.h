#pragma once

#include "ContentStage.h"
#include "core/audio/RecordingAudio.h"
#include "engine/base/Container.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/interface/EventSystem.h"
#include "engine/stage/interface/Localization.h"
#include "people/IUserProfileManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/avatars/Registration.h"
#include "people/pets/PetFactory.h"
#include "people/pets/Registration.h"
#include "ui/controls/Registration.h"
#include "ui/effects/Registration.h"
#include "ui/screen/GlobalInputHandler.h"
#include "ui/views/Registration.h"
#include "world/screens/Registration.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/HomeView.h"
#include "world/yard/Registration.h"
#include "world/yard/WorldGeometryContainer.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::World
{

// The player has the id 1 and a cat. Who has an odd id plays for the cats, who has an even one for the dogs.
class KnownPlayers final : public Shared::IUserProfileManager
{
public:
    static Shared::Online::UserProfile Profile(std::int64_t id)
    {
        const Shared::Online::PetType type =
            id % 2 == 1 ? Shared::Online::PetType::Cat : Shared::Online::PetType::Dog;
        return {.id = id,
                .name = "Player " + std::to_string(id),
                .avatar = Shared::Online::PlayerAvatar{},
                .pet = Shared::Online::PlayerPet{
                    .name = "Pet " + std::to_string(id), .type = type, .colorId = 1 + id % 10}};
    }

    std::int64_t LocalUserId() const override { return Player.id; }
    const std::vector<std::string>& LocalUserRoles() const override { return _roles; }
    Shared::DeferredProfile FindUserProfile(std::int64_t id) override
    {
        return std::make_shared<Shared::Direct<std::int64_t, Shared::Online::UserProfile>>(id, Profile(id));
    }
    Shared::DeferredProfile FindUserProfileSecure(std::int64_t id) override { return FindUserProfile(id); }
    Shared::DeferredProfile FindUserProfileDeleteCache(std::int64_t id) override
    {
        return FindUserProfile(id);
    }
    Engine::Task<std::vector<std::optional<Shared::Online::UserProfile>>>
    FindUserProfiles(std::vector<std::int64_t> ids) override
    {
        std::vector<std::optional<Shared::Online::UserProfile>> profiles;
        for (const std::int64_t id : ids)
            profiles.emplace_back(Profile(id));
        co_return profiles;
    }
    const Shared::Online::UserProfile& PlayerUserProfile() const override { return Player; }
    void RefreshPlayer() override {}
    Engine::Task<> SavePet(Shared::Online::PlayerPet) override { co_return; }
    void SaveAvatar(std::string, Shared::Online::PlayerAvatar) override {}
    Shared::Online::UserProfile RandomUserProfile(Shared::Online::PetType, std::int64_t id) override
    {
        return Profile(id);
    }
    Shared::Online::UserProfile GetOnboardingDummyProfile() override { return Profile(2); }
    Shared::Online::UserProfile GetPlayerNemesisProfile(Shared::Online::PetType) override
    {
        return Profile(2);
    }
    Engine::Task<> GenerateAutoFilledProfile() override { co_return; }

    Shared::Online::UserProfile Player = Profile(1);

private:
    std::vector<std::string> _roles;
};

// The garden as it stands in content/.
struct YardStage : Shared::ContentStage
{
    YardStage()
        : Root(Build())
        , Services(
              [this](Engine::ContainerBuilder& builder)
              {
                  builder.Instance(Assets);
                  builder.Instance(Stage);
                  builder.Instance(Random).As<Core::RandomSource>();
                  builder.Instance(Haptics);
                  builder.Instance(Audio).As<Audio::IAudioService>();
                  builder.Instance(Players).As<Shared::IUserProfileManager>();
                  builder.Instance(Pointer);
                  Shared::InstallPets(builder, Engine::ContentFolder());
                  Shared::InstallAvatars(builder, Engine::ContentFolder());
                  builder.Instance(Texts);
                  builder.Instance(Root.GetInTree<Engine::Camera>());
                  InstallYard(builder, Root);
              })
    {
        Stage.Root().SetServices(Services);
        Stage.Wake(Root);
    }

    Engine::Object& Build()
    {
        Shared::AddControls(Components);
        Shared::AddViews(Components);
        Shared::AddCanvasEffects(Components);
        Shared::AddPets(Components);
        Shared::AddAvatars(Components);
        AddYard(Components);
        Stage.SortingLayers = {"Default", "SwitcherParticles"};
        using namespace Shared;
        AddHomeScreens(Components);
        Stage.Root().AddChild("Touch").Add<Engine::EventSystem>();
        return Stage.Build(Assets.Get<Engine::Template>("home/YardWithScenes")->Root(), Stage.Root());
    }

    Core::MersenneTwisterRandom Random{7};
    Audio::RecordingAudio Audio;
    KnownPlayers Players;
    Shared::GlobalInputHandler Pointer{Stage.Input, Stage.Screen};
    Engine::Localization Texts{Engine::ContentFolder() / "texts", "en"};
    Engine::Object& Root;
    Engine::Scope Services;
    Engine::Connection Ticked = Stage.Ticked.Connect([this] { Pointer.Tick(); });
};

} // namespace Vorsk::World
