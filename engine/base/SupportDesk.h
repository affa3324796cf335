#pragma once

#include "engine/base/Event.h"

#include <map>
#include <string>
#include <vector>

namespace Engine
{

class IApplication;

// Where players find answers to what others have asked, and somebody to write to.
class ISupportDesk
{
public:
    using Values = std::map<std::string, std::string>;

    virtual ~ISupportDesk() = default;

    // Whoever runs the desk gives both.
    virtual void Install(const std::string& platformId, const std::string& domain) = 0;
    // Answered by an event.
    virtual void RequestUnreadMessageCount() = 0;
    virtual bool Login(const Values& user) = 0;
    virtual void Logout() = 0;
    virtual void ShowFAQs(const Values& configuration) = 0;

    // By its name.
    Event<const std::string&, const Values&> OnEvent;
};

// For devices that have none: its domain is the address of a page, or of a letter ("mailto:..."), and learns
// who asks.
class LinkSupportDesk final : public ISupportDesk
{
public:
    explicit LinkSupportDesk(IApplication& application)
        : _application(application)
    {
    }

    void Install(const std::string&, const std::string& domain) override { _address = domain; }
    void RequestUnreadMessageCount() override {}
    bool Login(const Values& user) override;
    void Logout() override { _user.clear(); }
    void ShowFAQs(const Values& configuration) override;

private:
    IApplication& _application;
    std::string _address;
    std::string _user;
};

// For tests.
class ScriptedSupportDesk final : public ISupportDesk
{
public:
    std::string Domain;
    std::string Unread;         // as it tells the number
    std::vector<Values> Logins; // of everybody so far
    bool TakesLogins = true;
    int Logouts = 0;
    std::vector<Values> Shown;

    void Install(const std::string&, const std::string& domain) override { Domain = domain; }
    void RequestUnreadMessageCount() override
    {
        OnEvent.Raise("receivedUnreadMessageCount", Values{{"count", Unread}});
    }
    bool Login(const Values& user) override
    {
        Logins.push_back(user);
        return TakesLogins;
    }
    void Logout() override { ++Logouts; }
    void ShowFAQs(const Values& configuration) override { Shown.push_back(configuration); }
};

} // namespace Engine
