#pragma once

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Vorsk::Shared
{

struct FixedNames
{
    std::string Player;
    std::string Pet;
};
BOOST_DESCRIBE_STRUCT(FixedNames, (), (Player, Pet))

// By the type of the nemesis's pet.
struct NemesisNames
{
    FixedNames Dog;
    FixedNames Cat;
};
BOOST_DESCRIBE_STRUCT(NemesisNames, (), (Dog, Cat))

// The names of players and pets that exist only on the device, and those that the editors suggest.
struct RandomProfileSettings
{
    std::vector<std::string> DogNames;
    std::vector<std::string> CatNames;
    std::vector<std::string> PetNames;
    std::vector<std::string> MaleNames;
    std::vector<std::string> FemaleNames;
    std::vector<std::string> Countries;
    std::vector<std::string> AvatarRandomNames;
    FixedNames Onboarding;
    NemesisNames Nemesis;
};
BOOST_DESCRIBE_STRUCT(RandomProfileSettings, (),
                      (DogNames, CatNames, PetNames, MaleNames, FemaleNames, Countries, AvatarRandomNames,
                       Onboarding, Nemesis))

} // namespace Vorsk::Shared
