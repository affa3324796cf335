#include "online/StorageReloadHandler.h"

#include <utility>

namespace Vorsk::Shared::Online
{

StorageReloadHandler::StorageReloadHandler(std::vector<IMutableStorage<>*> mutableStorages,
                                           std::vector<IImmutableStorage<>*> immutableStorages,
                                           std::vector<IAccountCache*> caches)
    : _storages(mutableStorages.begin(), mutableStorages.end())
    , _caches(std::move(caches))
{
    _storages.insert(_storages.end(), immutableStorages.begin(), immutableStorages.end());
}

Engine::Task<> StorageReloadHandler::ReloadStorage()
{
    // All are reset before the first load, so that none sees a value of the account before.
    for (IImmutableStorage<>* storage : _storages)
        storage->Reset();
    for (IAccountCache* cache : _caches)
        cache->ForgetAccount();

    std::vector<Engine::Task<>> loads;
    for (IImmutableStorage<>* storage : _storages)
        loads.push_back(storage->LoadAsync());
    co_await WhenAll(std::move(loads));
}

} // namespace Vorsk::Shared::Online
