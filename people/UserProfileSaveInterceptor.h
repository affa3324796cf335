#pragma once

#include "core/storage/LocalMutableStorage.h"
#include "core/storage/MergeStrat.h"
#include "engine/base/Task.h"
#include "online/IRPCHandler.h"

namespace Vorsk::Shared
{

// The backend takes a profile only in parts. This remembers what it has confirmed, also over the end of the
// game, and sends what differs with the fewest calls: another device may have changed the rest.
class UserProfileSaveInterceptor
{
public:
    using Confirmed = LocalMutableStorage<Online::UserProfile>;

    UserProfileSaveInterceptor(Online::IRPCHandler& rpcHandler, Confirmed& confirmed,
                               const Online::ICurrentUser& user);

    Engine::Task<Online::Result<Online::UserProfile>> LoadProfile(Online::Empty request);
    // Ends with the first call that fails. The next save sends the rest.
    Engine::Task<Online::Result<Online::Response>> SaveProfile(Online::UserProfile profile);

    // What the backend has confirmed. Empty until the first answer.
    const Online::UserProfile& Profile() const { return _confirmed.Data(); }
    void Reset() { _confirmed.Reset(); }

private:
    // A part that is missing here is never sent: another device may have set it.
    template <auto Part>
    bool IsNew(const Online::UserProfile& profile) const;
    template <auto... Parts>
    Engine::Task<Online::Result<Online::Response>>
    ConfirmAsync(Engine::Task<Online::Result<Online::Response>> call, const Online::UserProfile& profile);

    Online::IRPCHandler& _rpcHandler;
    Confirmed& _confirmed;
    const Online::ICurrentUser& _user;
};

// The server is right, but what it doesn't know yet stays.
struct UserProfileMergeStrat final : IMergeStrat<Online::UserProfile>
{
    Online::UserProfile Merge(const Online::UserProfile& local,
                              const Online::UserProfile& remote) const override;
};

} // namespace Vorsk::Shared
