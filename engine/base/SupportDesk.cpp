#include "engine/base/SupportDesk.h"

#include "engine/base/Application.h"

#include <string_view>

namespace Engine
{

bool LinkSupportDesk::Login(const Values& user)
{
    _user = user.at("userId");
    return true;
}

void LinkSupportDesk::ShowFAQs(const Values&)
{
    if (_address.empty())
        return;
    const bool isLetter = _address.starts_with("mailto:");
    std::string link = _address;
    if (!_user.empty())
        link += (_address.find('?') == std::string::npos ? '?' : '&') +
                std::string(isLetter ? "subject=User%20" : "userId=") + _user;
    _application.OpenLink(link);
}

} // namespace Engine
