/*
 * Puts the real pet content on a stage for tests, with one scope of services that the stage's root
 * passes on to the objects below it.
 */
#pragma once

#include "ContentStage.h"
#include "core/Random.h"
#include "engine/base/Container.h"
#include "people/pets/Registration.h"

#include <gtest/gtest.h>

namespace Vorsk::Shared
{

// A stage with the real cats and dogs.
class PetStage : public testing::Test, protected ContentStage
{
protected:
    PetStage()
        : Services(
              [this](Engine::ContainerBuilder& builder)
              {
                  builder.Instance(Assets);
                  builder.Instance(Random).As<Core::RandomSource>();
                  builder.Instance(Haptics);
                  InstallPets(builder, Engine::ContentFolder());
              })
    {
        AddPets(Components);
        Stage.Root().SetServices(Services);
    }

    // Declared before Services, whose construction already binds it. The fixed seed makes random
    // pets repeatable.
    Core::MersenneTwisterRandom Random{7};
    Engine::Scope Services;
};

} // namespace Vorsk::Shared
