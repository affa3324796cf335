#pragma once

#include "core/storage/LocalMutableStorage.h"
#include "core/storage/MergeStrat.h"
#include "core/storage/OnlineOfflineMutableStorage.h"
#include "engine/base/Container.h"

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <utility>

// Registers storages. A key is written out where the record is registered: a class may change its name, the
// key of what players have stored may not. Unless the registration says otherwise, the server is right about
// a record that the backend keeps too.
namespace Vorsk::Shared
{

StorageServices GetStorageServices(Engine::Scope& scope);

// Only the device keeps the record.
template <class T>
auto RegisterLocalStorage(Engine::ContainerBuilder& builder, std::string key,
                          PlayerChange playerChange = PlayerChange::StartsAnew)
{
    using Storage = LocalMutableStorage<T>;
    return builder
        .Single<Storage>([key, playerChange](Engine::Scope& scope)
                         { return std::make_unique<Storage>(GetStorageServices(scope), key, playerChange); })
        .template As<IMutableStorage<T>, IMutableStorage<>>();
}

// They choose the operations from the services of the scope, once, when the storage is built.
template <class T>
using LoadDelegate = std::function<typename OnlineOfflineMutableStorage<T>::RemoteLoad(Engine::Scope&)>;
template <class T>
using SaveDelegate = std::function<typename OnlineOfflineMutableStorage<T>::RemoteSave(Engine::Scope&)>;

template <class T>
Engine::Registration<OnlineOfflineMutableStorage<T>>
RegisterOnlineStorage(Engine::ContainerBuilder& builder, std::string key, LoadDelegate<T> load,
                      SaveDelegate<T> save, std::shared_ptr<const IMergeStrat<T>> mergeStrat)
{
    using Storage = OnlineOfflineMutableStorage<T>;
    return builder.Single<Storage>(
        [=](Engine::Scope& scope)
        {
            return std::make_unique<Storage>(GetStorageServices(scope), load(scope), mergeStrat,
                                             save ? save(scope) : typename Storage::RemoteSave(),
                                             std::chrono::seconds(1), key);
        });
}

// For records that the game changes. Without a save delegate the server's copy is never written.
template <class T>
auto RegisterMutableStorage(
    Engine::ContainerBuilder& builder, std::string key, LoadDelegate<T> load, SaveDelegate<T> save,
    std::shared_ptr<const IMergeStrat<T>> mergeStrat = std::make_shared<RemoteMergeStrat<T>>())
{
    return RegisterOnlineStorage<T>(builder, std::move(key), std::move(load), std::move(save),
                                    std::move(mergeStrat))
        .template As<IMutableStorage<T>, IMutableStorage<>>();
}

// For records that the game only reads.
template <class T>
auto RegisterImmutableStorage(
    Engine::ContainerBuilder& builder, std::string key, LoadDelegate<T> load,
    std::shared_ptr<const IMergeStrat<T>> mergeStrat = std::make_shared<RemoteMergeStrat<T>>())
{
    return RegisterOnlineStorage<T>(builder, std::move(key), std::move(load), {}, std::move(mergeStrat))
        .template As<IImmutableStorage<T>, IImmutableStorage<>>();
}

} // namespace Vorsk::Shared
