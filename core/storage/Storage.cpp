/*
 * Loads a storage and, on any exception, logs it, puts a default record in place and loads once
 * more; what the second load raises reaches the caller.
 */
#include "core/storage/Storage.h"

#include "core/Debug.h"
#include "engine/base/Log.h"

#include <exception>

namespace Vorsk::Shared
{

void LoadOrReset(IImmutableStorage<>& storage)
{
    try
    {
        storage.Load();
    }
    catch (...)
    {
        Debug::LogError("A stored record can't be read and starts anew: " +
                        Engine::Describe(std::current_exception()));
        storage.Reset();
        storage.Load();
    }
}

} // namespace Vorsk::Shared
