#include "online/StorageReloadHandler.h"

#include "core/KeyValueStore.h"

#include <utility>

namespace Vorsk::Shared::Online
{

StorageReloadHandler::StorageReloadHandler(std::vector<IMutableStorage<>*> mutableStorages,
                                           std::vector<IImmutableStorage<>*> immutableStorages,
                                           std::vector<IAccountCache*> caches,
                                           Core::IKeyValueStore& keyValueStore)
    : _storages(mutableStorages.begin(), mutableStorages.end())
    , _caches(std::move(caches))
    , _keyValueStore(keyValueStore)
{
    _storages.insert(_storages.end(), immutableStorages.begin(), immutableStorages.end());
}

void StorageReloadHandler::ResetStorage()
{
    for (IImmutableStorage<>* storage : _storages)
        storage->Reset();
    for (IAccountCache* cache : _caches)
        cache->ForgetAccount();
}

Engine::Task<> StorageReloadHandler::ReloadStorage()
{
    for (IAccountCache* cache : _caches)
        cache->ForgetAccount();
    // Each puts away by itself what another player has, and finds what this one had here before. To reset it
    // would throw away what the server doesn't know yet.
    std::vector<Engine::Task<>> loads;
    for (IImmutableStorage<>* storage : _storages)
        loads.push_back(storage->LoadAsync());
    Engine::Task<bool> save = _keyValueStore.SaveAtOnceAsync();
    co_await WhenAll(std::move(loads));
    co_await std::move(save);
}

} // namespace Vorsk::Shared::Online
