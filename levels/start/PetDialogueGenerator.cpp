#include "levels/start/PetDialogueGenerator.h"

#include "core/Random.h"
#include "people/UserProfileExtensions.h"
#include "ui/lookups/LocalizationUtil.h"

namespace Vorsk::Shared
{

using Online::UserProfile;

std::string PetDialogueGenerator::Pick(bool isBefore, const char* key, int count,
                                       const std::string& petName) const
{
    const std::string line = key + std::to_string(1 + Core::PickIndex(_random, count));
    return isBefore ? _texts.GetMetaString("AvatarDialogue_" + line, {petName})
                    : _texts.GetCoreString("AvatarDialogueCore_" + line, {petName});
}

std::string PetDialogueGenerator::GetRandomPreLureText(const Online::PlayerPet& target) const
{
    return Pick(true, "PreLure", 7, target.name.value_or(""));
}

std::string PetDialogueGenerator::GetRandomOtherPreSaveText(const UserProfile& saveLureTarget) const
{
    return Pick(true, "PreSaveOther", 8, PetNameOf(saveLureTarget));
}

std::string PetDialogueGenerator::GetRandomSelfPreSaveText(const UserProfile& saveLureTarget) const
{
    return Pick(true, "PreSaveSelf", 6, PetNameOf(saveLureTarget));
}

std::string PetDialogueGenerator::GetRandomMockPreSaveText(const UserProfile& saveLureTarget) const
{
    return Pick(true, "PreSaveMock", 6, PetNameOf(saveLureTarget));
}

std::string PetDialogueGenerator::GetRandomPostSaveText(const UserProfile& target) const
{
    return Pick(false, "PostSaveSelf", 6, PetNameOf(target));
}

std::string PetDialogueGenerator::GetRandomOtherPostSaveText(const UserProfile& target) const
{
    return Pick(false, "PostSaveOther", 6, PetNameOf(target));
}

std::string PetDialogueGenerator::GetRandomPostLureText(const UserProfile& target) const
{
    return Pick(false, "PostLure", 9, PetNameOf(target));
}

} // namespace Vorsk::Shared
