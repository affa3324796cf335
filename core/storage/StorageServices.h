/*
 * Bundles the services of a storage as references; forward declarations are enough for that, so
 * code that calls a service includes its header itself.
 */
#pragma once

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{

namespace Online
{
class IConnectionHandler;
class ICurrentUser;
} // namespace Online

// What storages work with.
struct StorageServices
{
    Core::IKeyValueStore& Preferences;
    Online::IConnectionHandler& Connection;
    const Online::ICurrentUser& User;
    Engine::FrameClock& Clock;
};

} // namespace Vorsk::Shared
