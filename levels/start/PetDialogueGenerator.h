#pragma once

#include "online/PlayerRecords.h"

#include <string>

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Shared
{

class LocalizationUtil;

// What players say about a pet before its level and after it: one of several lines by chance.
class PetDialogueGenerator
{
public:
    PetDialogueGenerator(const LocalizationUtil& texts, Core::RandomSource& random)
        : _texts(texts)
        , _random(random)
    {
    }

    std::string GetRandomPreLureText(const Online::PlayerPet& target) const;
    std::string GetRandomOtherPreSaveText(const Online::UserProfile& saveLureTarget) const;
    std::string GetRandomSelfPreSaveText(const Online::UserProfile& saveLureTarget) const;
    std::string GetRandomMockPreSaveText(const Online::UserProfile& saveLureTarget) const;

    std::string GetRandomPostSaveText(const Online::UserProfile& target) const;
    std::string GetRandomOtherPostSaveText(const Online::UserProfile& target) const;
    std::string GetRandomPostLureText(const Online::UserProfile& target) const;

private:
    // Those before the level belong to the world, the others to the level.
    std::string Pick(bool isBefore, const char* key, int count, const std::string& petName) const;

    const LocalizationUtil& _texts;
    Core::RandomSource& _random;
};

} // namespace Vorsk::Shared
