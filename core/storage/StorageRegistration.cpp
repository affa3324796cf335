/*
 * Gathers the four services that a storage works with from a scope; they are held by reference, so
 * they must outlive the storage.
 */
#include "core/storage/StorageRegistration.h"

#include "core/KeyValueStore.h"
#include "core/storage/Backend.h"
#include "engine/base/FrameClock.h"

namespace Vorsk::Shared
{

StorageServices GetStorageServices(Engine::Scope& scope)
{
    return {scope.Get<Core::IKeyValueStore>(), scope.Get<Online::IConnectionHandler>(),
            scope.Get<Online::ICurrentUser>(), scope.Get<Engine::FrameClock>()};
}

} // namespace Vorsk::Shared
