#pragma once

#include "ContentStage.h"
#include "core/audio/RecordingAudio.h"
#include "engine/base/Container.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/interface/EventSystem.h"
#include "engine/stage/interface/Localization.h"
#include "events/nurture/Registration.h"
#include "people/KnownPlayers.h"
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
#include "world/yard/MetaAmbienceHandler.h"
#include "world/yard/Registration.h"
#include "world/yard/WorldGeometryContainer.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::World
{

using Shared::KnownPlayers;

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
                  builder.Instance(Root.Get<WorldGeometryContainer>());
                  builder.Instance(Root.Get<MetaAmbienceHandler>());
                  builder.Single<HomeView>();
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
        Shared::AddNurtureViews(Components);
        AddYard(Components);
        Stage.SortingLayers = {"Default", "SwitcherParticles"};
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
