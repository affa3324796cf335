#include "people/SupportDeskService.h"

#include "engine/base/ParseNumber.h"
#include "people/IUserProfileManager.h"

namespace Vorsk::Shared
{

SupportDeskService::~SupportDeskService()
{
    if (_loggedIn)
        _support.Logout();
}

void SupportDeskService::Start()
{
    _support.Install(_settings.PlatformId, _settings.Domain);
    _event = _support.OnEvent.Connect(
        [this](const std::string& name, const Engine::ISupportDesk::Values& data) { OnEvent(name, data); });
    _support.RequestUnreadMessageCount();
}

void SupportDeskService::Open()
{
    // Another player may have signed in since.
    if (_loggedIn != _userProfileManager.LocalUserId())
        LogIn();
    _support.ShowFAQs({{"enableContactUs", "AFTER_VIEWING_FAQS"}});
    _hasUnreadMessages = false; // until the desk tells of new ones
}

void SupportDeskService::LogIn()
{
    if (_loggedIn)
        _support.Logout();
    _loggedIn.reset();
    const std::int64_t user = _userProfileManager.LocalUserId();
    // Players who have no id yet would all be one person there.
    if (user != 0 && _support.Login({{"userId", std::to_string(user)}}))
        _loggedIn = user;
}

void SupportDeskService::OnEvent(const std::string& name, const Engine::ISupportDesk::Values& data)
{
    if (name != "receivedUnreadMessageCount")
        return;
    const auto count = data.find("count");
    _hasUnreadMessages =
        count != data.end() && Engine::ParseNumber<std::int32_t>(count->second).value_or(0) > 0;
}

} // namespace Vorsk::Shared
