#pragma once

#include "ResultOf.h"
#include "app/records/StoredRecords.h"
#include "economy/Player.h"
#include "engine/base/Files.h"
#include "engine/base/TemporaryFolder.h"
#include "levels/ILevelProgressionManager.h"
#include "online/ISignInService.h"
#include "online/InboxManager.h"
#include "people/IUserProfileManager.h"
#include "people/Registration.h"
#include "tests/backend/GameState.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

// The test backend without its network.
struct Town : FakeBackend
{
    std::string Answer(std::int64_t user, std::string_view method, const std::string& request,
                       Engine::DateTime now) override
    {
        Calls.push_back(std::string(method));
        State.Now = [this, now] { return (now - ClockBehind).UnixMilliseconds(); };
        const boost::json::value answer = State.Answer(user, method, boost::json::parse(request).as_object());
        SpreadNews();
        return boost::json::serialize(answer);
    }

    void SpreadNews()
    {
        for (const Tests::Notification& news : State.TakeNotifications())
            for (Player* device : Devices)
                if (device->IsConnected() && device->UserId() == news.To)
                    device->Get<Online::NotificationHandlerRegistry>().TryInvoke(
                        news.Name, boost::json::serialize(news.Body));
    }

    auto CallsOf(std::string_view method) const { return std::ranges::count(Calls, method); }

    Tests::GameState State;
    Engine::DateTime::Duration ClockBehind{}; // those of the devices
    std::vector<Player*> Devices;
    std::vector<std::string> Calls;
};

// Knows whom the scripted device has signed in.
struct NeighboursSignIn final : Online::ISignInService
{
    explicit NeighboursSignIn(const Player& player)
        : Device(player)
    {
    }

    std::int64_t UserId() const override { return Device.UserId(); }
    bool IsSignedIn() const override { return UserId() != 0; }
    const Online::LoginResponse& Login() const override { return Answer; }
    Engine::Task<Online::Result<Online::LoginResponse>> SignIn() override
    {
        co_return Online::Result<Online::LoginResponse>::Success(Answer);
    }
    void SignOut() override {}
    void ResetUserId() override {}
    Engine::Task<Online::Result<Online::BindResponse>> Bind(Online::SignInSource, std::string,
                                                            std::int64_t) override
    {
        co_return Online::Result<Online::BindResponse>::Error("Nobody has an identity elsewhere");
    }

    const Player& Device;
    Online::LoginResponse Answer;
};

// A player and the device that he plays on, with everything that the game has around the levels.
struct Neighbour
{
    // What else the game is built of comes from the installer.
    Neighbour(Vorsk::Shared::Town& town, std::int64_t id, Engine::ManualClock& clock,
              Engine::Installer more = {})
        : Town(town)
        , More(std::move(more))
        , Device(town, id, clock, [this](Engine::ContainerBuilder& builder) { Install(builder); })
    {
        Town.Devices.push_back(&Device);
    }
    ~Neighbour() { std::erase(Town.Devices, &Device); }

    template <class T>
    T& Get()
    {
        return Device.Get<T>();
    }

    template <class T>
    T Finish(Engine::Task<T> task)
    {
        for (int i = 0; i < 1'000 && !task.IsDone(); ++i)
            Device.Play(100ms);
        return ResultOf(std::move(task));
    }

    // Comes to the level with a face and a pet, and is known to the backend.
    void MoveIn(const std::string& name, Online::PetType pet, int level)
    {
        Device.GoOnline();
        Device.Play(1s);
        Get<ILevelProgressionManager>().SetCurrentLevel(level);
        Get<IUserProfileManager>().SaveAvatar(name, {.headId = 1});
        const Engine::Task<> saving =
            Get<IUserProfileManager>().SavePet({.name = "Pet of " + name, .type = pet, .colorId = 3});
        Device.Play(3s);
    }

    void Install(Engine::ContainerBuilder& builder)
    {
        Engine::SetUserDataFolder(Folder / "");
        builder
            .Single<NeighboursSignIn>([this](Engine::Scope&)
                                      { return std::make_unique<NeighboursSignIn>(Device); })
            .As<Online::ISignInService>();
        builder.Single<Online::InboxManager>().As<Online::IInboxManager>();
        InstallPeople(builder, "content");
        InstallPeopleRecords(builder);
        if (More)
            More(builder);
    }

    Vorsk::Shared::Town& Town;
    Engine::Installer More;
    Engine::TemporaryFolder Folder;
    Player Device;
};

} // namespace Vorsk::Shared
