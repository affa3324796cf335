#include "people/MadeUpProfiles.h"

#include "core/Random.h"
#include "core/WeightedRandom.h"
#include "engine/base/Errors.h"
#include "engine/base/Record.h"
#include "people/RandomProfileSettings.h"
#include "people/UserProfileExtensions.h"

#include <array>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;

using Core::WeightedRandom::GetRandom;

namespace
{

constexpr std::int64_t created = 1'710'158'400'000; // 2024-03-11 12:00:00 UTC
constexpr std::array<std::int64_t, 7> randomHair{7, 6, 3, 2, 0, 1, 0};

// Both ends included.
std::int64_t Draw(Core::RandomSource& random, int from, int to)
{
    return from + Core::PickIndex(random, to - from + 1);
}

} // namespace

std::int64_t DrawMadeUpId(PetType petType)
{
    return -static_cast<std::int64_t>(petType) - 1000 * Draw(Core::WeightedRandom::DefaultRandom(), 2, 9999);
}

PetType PetTypeOfMadeUp(std::int64_t userId)
{
    const auto type = static_cast<PetType>(-(userId % 1000));
    return Engine::EnumName(type).empty() ? PetType::Cat : type;
}

// The order of the draws is fixed.
UserProfile MakeUpProfile(std::int32_t seed, PetType petType, const RandomProfileSettings& names)
{
    Core::MersenneTwisterRandom random(seed);
    UserProfile profile{.created = created};
    PlayerAvatar avatar{.eyeBrowId = 1};
    PlayerPet pet{.type = petType};
    avatar.headId = Draw(random, 1, 2);
    profile.name = GetRandom(avatar.headId == 1 ? names.MaleNames : names.FemaleNames, random);
    pet.name = GetRandom(names.PetNames, random);
    pet.colorId = Draw(random, 1, 10);
    pet.patternId = Draw(random, 0, 9);
    profile.level = Draw(random, 1, 124);
    profile.country = GetRandom(names.Countries, random);
    avatar.skinToneId = Draw(random, 1, 9);
    avatar.hairColorId = Draw(random, 1, 5);
    avatar.hairId = randomHair[static_cast<std::size_t>(Draw(random, 0, 6))];
    profile.avatar = avatar;
    profile.pet = std::move(pet);
    return profile;
}

UserProfile MakeOnboardingProfile(const RandomProfileSettings& names)
{
    return {.name = names.Onboarding.Player,
            .country = "GB",
            .avatar = PlayerAvatar{.headId = 2,
                                   .skinToneId = 3,
                                   .hairId = 19,
                                   .hairColorId = 3,
                                   .eyeColorId = 3,
                                   .eyeBrowId = 1},
            .pet =
                PlayerPet{.name = names.Onboarding.Pet, .type = PetType::Dog, .patternId = 5, .colorId = 1},
            .level = 1,
            .created = created};
}

UserProfile MakeNemesisProfile(PetType ownType, const RandomProfileSettings& names)
{
    if (ownType != PetType::Cat && ownType != PetType::Dog)
        throw Engine::ArgumentOutOfRangeError("type",
                                              std::to_string(static_cast<int>(ownType)) + " is no team");
    const bool hasCat = ownType == PetType::Dog;
    const FixedNames& own = hasCat ? names.Nemesis.Cat : names.Nemesis.Dog;
    return {.name = own.Player,
            .country = "GB",
            .avatar = PlayerAvatar{.headId = 1,
                                   .skinToneId = 3,
                                   .hairId = 6,
                                   .hairColorId = hasCat ? 4 : 5,
                                   .eyeColorId = 4,
                                   .eyeBrowId = 1},
            .pet = PlayerPet{.name = own.Pet,
                             .type = Opposite(ownType),
                             .patternId = hasCat ? 1 : 6,
                             .colorId = hasCat ? 10 : 9},
            .level = 127,
            .created = created};
}

} // namespace Vorsk::Shared
