#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Task.h"

#include <vector>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared::Online
{

// Holds something of the current account that lies in no storage.
class IAccountCache
{
public:
    virtual ~IAccountCache() = default;
    virtual void ForgetAccount() = 0;
};

// Replaces everything that the game knows of one account by what another one has.
class StorageReloadHandler
{
public:
    StorageReloadHandler(std::vector<IMutableStorage<>*> mutableStorages,
                         std::vector<IImmutableStorage<>*> immutableStorages,
                         std::vector<IAccountCache*> caches, Core::IKeyValueStore& keyValueStore);

    // Forgets everything of the account, and asks nobody.
    void ResetStorage();
    // Ends when the change of the account can't be undone by the end of the game any more.
    Engine::Task<> ReloadStorage();

private:
    std::vector<IImmutableStorage<>*> _storages;
    std::vector<IAccountCache*> _caches;
    Core::IKeyValueStore& _keyValueStore;
};

} // namespace Vorsk::Shared::Online
