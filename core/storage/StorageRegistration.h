#pragma once

#include "core/storage/MergeStrat.h"
#include "core/storage/OnlineOfflineMutableStorage.h"
#include "engine/base/Container.h"

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>

// Registers the storages of records that the backend keeps too. The record's type and its backend operations
// are all that a registration must name; unless it says otherwise, the server is right.
namespace Vorsk::Shared
{

// They choose the operations from the services of the scope, once, when the storage is built.
template <class T>
using LoadDelegate = std::function<typename OnlineOfflineMutableStorage<T>::RemoteLoad(Engine::Scope&)>;
template <class T>
using SaveDelegate = std::function<typename OnlineOfflineMutableStorage<T>::RemoteSave(Engine::Scope&)>;

OnlineServices GetOnlineServices(Engine::Scope& scope);

template <class T>
Engine::Registration<OnlineOfflineMutableStorage<T>>
RegisterOnlineStorage(Engine::ContainerBuilder& builder, LoadDelegate<T> load, SaveDelegate<T> save,
                      std::shared_ptr<const IMergeStrat<T>> mergeStrat, std::optional<std::string> key)
{
    using Storage = OnlineOfflineMutableStorage<T>;
    return builder.Single<Storage>(
        [=](Engine::Scope& scope)
        {
            return std::make_unique<Storage>(GetOnlineServices(scope), load(scope), mergeStrat,
                                             save ? save(scope) : typename Storage::RemoteSave(),
                                             std::chrono::seconds(1), key);
        });
}

// For records that the game changes. Without a save delegate the server's copy is never written.
template <class T>
auto RegisterMutableStorage(
    Engine::ContainerBuilder& builder, LoadDelegate<T> load, SaveDelegate<T> save,
    std::shared_ptr<const IMergeStrat<T>> mergeStrat = std::make_shared<RemoteMergeStrat<T>>(),
    std::optional<std::string> key = {})
{
    return RegisterOnlineStorage<T>(builder, std::move(load), std::move(save), std::move(mergeStrat),
                                    std::move(key))
        .template As<IMutableStorage<T>, IMutableStorage<>>();
}

// For records that the game only reads.
template <class T>
auto RegisterImmutableStorage(
    Engine::ContainerBuilder& builder, LoadDelegate<T> load,
    std::shared_ptr<const IMergeStrat<T>> mergeStrat = std::make_shared<RemoteMergeStrat<T>>(),
    std::optional<std::string> key = {})
{
    return RegisterOnlineStorage<T>(builder, std::move(load), {}, std::move(mergeStrat), std::move(key))
        .template As<IImmutableStorage<T>, IImmutableStorage<>>();
}

} // namespace Vorsk::Shared
