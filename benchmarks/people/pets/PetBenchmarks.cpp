/*
 * Sets up what pets need to live on a stage, fills the stage with sixty of them and times its
 * frames. Assets and component types come first, then the services from which the pet factory is
 * taken, then the pets. The measured loop only steps, draws and sorts, so loading and making the
 * pets don't count.
 */
#include "core/Random.h"
#include "core/VorskHaptics.h"
#include "engine/base/Container.h"
#include "engine/base/Haptics.h"
#include "engine/base/Preferences.h"
#include "engine/stage/Content.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Interface.h"
#include "engine/stage/motion/Motion.h"
#include "people/pets/PetFactory.h"
#include "people/pets/Registration.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace Vorsk::Shared
{

// A frame of the fullest screen. It may take 3 ms.
static void PlaySixtyPets(benchmark::State& state)
{
    const std::filesystem::path content = Engine::ContentFolder();
    Engine::Assets assets;
    Engine::ComponentRegistry components;
    Engine::AddPictures(assets, content);
    Engine::AddStyles(assets, content);
    Engine::AddClips(assets, content);
    Engine::AddSkeletons(assets, content);
    Engine::AddTemplates(assets, content, components);
    Engine::AddDrawing(components);
    Engine::AddInterface(components);
    Engine::AddMotion(components);
    Engine::AddFigures(components);
    AddPets(components);
    // A fixed start value gives the same sequence, and so comparable pets, in each run.
    Core::MersenneTwisterRandom random(1);
    Engine::NoHapticDevice motor;
    Engine::MemoryPreferences preferences;
    Engine::Stage stage;
    Core::VorskHaptics haptics(motor, preferences, stage.Clock);
    // Offers the objects above to whatever the container builds. They are declared before it and
    // so outlive it. The random source is registered under its interface, for those who ask for
    // that type.
    Engine::Scope services(
        [&](Engine::ContainerBuilder& builder)
        {
            builder.Instance(assets);
            builder.Instance(random).As<Core::RandomSource>();
            builder.Instance(haptics);
            InstallPets(builder, content);
        });
    // Done before the first pet is added, so the services are there for everything below the root.
    stage.Root().SetServices(services);
    const auto& pets = services.Get<PetFactory>();
    for (int index = 0; index < 60; ++index)
    {
        // Even numbers are cats and odd ones dogs, thirty of each.
        const auto type = index % 2 == 0 ? Online::PetType::Cat : Online::PetType::Dog;
        PetView& pet = *pets.GetWorldPet(pets.CreateRandomPet(type), stage.Root());
        // Triggered once for each pet, before the loop. No round triggers it again.
        pet.GetAnimator().TriggerRandomMetaIdle();
    }
    Engine::RenderQueue queue;
    for (auto _ : state)
    {
        stage.Step(std::chrono::milliseconds(16));
        queue.Clear();
        stage.Draw(queue);
        queue.Sort();
    }
}
BENCHMARK(PlaySixtyPets)->Unit(benchmark::kMicrosecond);

} // namespace Vorsk::Shared
