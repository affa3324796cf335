#pragma once

#include "people/IUserProfileManager.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// The player has the id 1 and a cat. Who has an odd id plays for the cats, who has an even one for the dogs.
class KnownPlayers final : public IUserProfileManager
{
public:
    static Online::UserProfile Profile(std::int64_t id)
    {
        const Online::PetType type = id % 2 == 1 ? Online::PetType::Cat : Online::PetType::Dog;
        return {.id = id,
                .name = "Player " + std::to_string(id),
                .avatar = Online::PlayerAvatar{},
                .pet = Online::PlayerPet{
                    .name = "Pet " + std::to_string(id), .type = type, .colorId = 1 + id % 10}};
    }

    std::int64_t LocalUserId() const override { return Player.id; }
    const std::vector<std::string>& LocalUserRoles() const override { return _roles; }
    DeferredProfile FindUserProfile(std::int64_t id) override
    {
        if (IsSilent)
            return std::make_shared<Deferred<std::int64_t, Online::UserProfile>>(id, std::nullopt);
        return std::make_shared<Direct<std::int64_t, Online::UserProfile>>(id, Profile(id));
    }
    DeferredProfile FindUserProfileSecure(std::int64_t id) override { return FindUserProfile(id); }
    Engine::Task<std::vector<std::optional<Online::UserProfile>>>
    FindUserProfiles(std::vector<std::int64_t> ids) override
    {
        std::vector<std::optional<Online::UserProfile>> profiles;
        for (const std::int64_t id : ids)
            profiles.emplace_back(Profile(id));
        co_return profiles;
    }
    void RefreshUserProfile(std::int64_t) override {}
    const Online::UserProfile& PlayerUserProfile() const override { return Player; }
    void RefreshPlayer() override {}
    Engine::Task<> SavePet(Online::PlayerPet) override { co_return; }
    void SaveAvatar(std::string, Online::PlayerAvatar) override {}
    Online::UserProfile DrawStranger(Online::PetType) const override { return Profile(FreshId); }
    Online::UserProfile RandomUserProfile(Online::PetType, std::int64_t id) override { return Profile(id); }
    Online::UserProfile GetOnboardingDummyProfile() override { return Profile(2); }
    Online::UserProfile GetPlayerNemesisProfile(Online::PetType) override { return Profile(2); }
    Engine::Task<> GenerateAutoFilledProfile() override { co_return; }

    Online::UserProfile Player = Profile(1);
    bool IsSilent = false; // whoever asks for somebody waits for ever

private:
    std::vector<std::string> _roles;
};

} // namespace Vorsk::Shared
