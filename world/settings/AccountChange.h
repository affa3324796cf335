#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <array>
#include <cstdint>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
template <class T>
class IMutableStorage;
class ErrorPopupView;
class LoadingScreen;
class SceneLoader;

namespace Online
{
class IConnectionHandler;
class ISignInService;
struct ConsumablesInventory;
struct LevelProgression;
struct PlayerFriends;
class StorageReloadHandler;
struct UserProfile;
} // namespace Online
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// Puts the account that the server now has for this device in the place of the one that plays. It outlives
// home, which goes on the way.
class AccountChange
{
public:
    struct Parties
    {
        Shared::Online::IConnectionHandler& Connection;
        Shared::Online::ISignInService& SignIn;
        Shared::Online::StorageReloadHandler& Storages;
        Shared::IMutableStorage<Shared::Online::LevelProgression>& Progress;
        Shared::IMutableStorage<Shared::Online::ConsumablesInventory>& Wallet;
        Shared::IMutableStorage<Shared::Online::UserProfile>& Profile;
        Shared::IMutableStorage<Shared::Online::PlayerFriends>& Friends;
        Shared::SceneLoader& Scenes;
        Shared::LoadingScreen& Cover;
        Shared::ErrorPopupView& Errors;
        Engine::Stage& Stage;
    };

    explicit AccountChange(const Parties& parties);

    // Ends at the start scene, or with an error popup when the server can't be reached; then the account
    // comes as soon as it can.
    Engine::Task<> ReloadGameWithNewData();
    // The same when the server hasn't said whether there is another account. If there is none, the player
    // stays where he is.
    Engine::Task<> ReloadIfChanged();

private:
    // All of these leave the game as it is when the login brings that player again.
    Engine::Task<> ReloadAsync(std::int64_t known);
    Engine::Task<> ReloadLaterAsync(std::int64_t known);
    bool IsPlayerBusy() const;
    // Once it is covered. False, and uncovered, without a connection.
    Engine::Task<bool> OpenAccountAsync(std::int64_t known);
    Engine::Task<bool> LoadAccountAsync();
    bool HasProgress() const;
    bool HasAllOfHome() const;

    const Parties _with;
    // Whose progress, wallet, profile and friends the server has told last.
    std::array<std::int64_t, 4> _owners{};
    std::array<Engine::Connection, 4> _loaded;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
