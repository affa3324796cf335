#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/SupportDesk.h"
#include "people/ISupportService.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Vorsk::Shared
{

class IUserProfileManager;

// Given by whoever runs the support desk. Without a domain there is none.
struct SupportSettings
{
    std::string PlatformId = {};
    std::string Domain = {};
};

// Leads players to the support desk, which learns their user id and nothing else.
class SupportDeskService final : public ISupportService, public Engine::IStartable
{
public:
    SupportDeskService(Engine::ISupportDesk& support, const SupportSettings& settings,
                       const IUserProfileManager& userProfileManager)
        : _support(support)
        , _settings(settings)
        , _userProfileManager(userProfileManager)
    {
    }
    ~SupportDeskService() override;

    void Start() override;
    void Open() override;
    bool HasUnreadMessages() const override { return _hasUnreadMessages; }

private:
    void LogIn();
    void OnEvent(const std::string& name, const Engine::ISupportDesk::Values& data);

    Engine::ISupportDesk& _support;
    const SupportSettings& _settings;
    const IUserProfileManager& _userProfileManager;
    std::optional<std::int64_t> _loggedIn; // the player whom the desk knows
    bool _hasUnreadMessages = false;
    Engine::Connection _event;
};

} // namespace Vorsk::Shared
