#pragma once

#include "core/storage/MergeStrat.h"
#include "engine/base/Task.h"
#include "online/IRPCHandler.h"
#include "online/PlayerMemory.h"
#include "online/StorageReloadHandler.h"

#include <optional>

namespace Vorsk::Shared
{

// The backend takes a profile only in parts. This remembers what it has confirmed, and sends what differs
// with the fewest calls.
class UserProfileSaveInterceptor final : public Online::IAccountCache
{
public:
    UserProfileSaveInterceptor(Online::IRPCHandler& rpcHandler, const Online::ICurrentUser& user);

    Engine::Task<Online::Result<Online::UserProfile>> LoadProfile(Online::Empty request);
    // Ends with the first call that fails. The next save sends the rest.
    Engine::Task<Online::Result<Online::Response>> SaveProfile(Online::UserProfile profile);

    // What the backend has confirmed. Nothing until the first answer.
    std::optional<Online::UserProfile>& Profile() { return *_profile; }
    void Reset() { Profile().reset(); }
    void ForgetAccount() override { Reset(); }

private:
    // A part that is missing here is never sent: another device may have set it.
    template <auto Part>
    bool IsNew(const Online::UserProfile& profile) const;
    template <auto... Parts>
    Engine::Task<Online::Result<Online::Response>>
    ConfirmAsync(Engine::Task<Online::Result<Online::Response>> call, const Online::UserProfile& profile);

    Online::IRPCHandler& _rpcHandler;
    const Online::ICurrentUser& _user;
    Online::PlayerMemory<std::optional<Online::UserProfile>> _profile;
};

// The server is right, but what it doesn't know yet stays.
struct UserProfileMergeStrat final : IMergeStrat<Online::UserProfile>
{
    Online::UserProfile Merge(const Online::UserProfile& local,
                              const Online::UserProfile& remote) const override;
};

} // namespace Vorsk::Shared
