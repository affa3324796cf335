#pragma once

#include "core/storage/Backend.h"
#include "core/storage/Storage.h"
#include "engine/base/Event.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <cstdint>
#include <functional>
#include <string>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{

// What every server-backed storage works with.
struct OnlineServices
{
    Core::IKeyValueStore& Preferences;
    Online::IConnectionHandler& Connection;
    const Online::ICurrentUser& User;
    Engine::FrameClock& Clock;
};

// Decides when a stored record travels to the server and back. All saves within the delay become one upload
// of the text that is stored when the delay ends, and one upload is under way at a time. What failed is
// repeated when the connection stands again, the upload before the load. The device's copy belongs to one
// player, and nothing of it reaches another player's account.
class ServerSync
{
public:
    // Sends the stored text.
    using Upload = std::function<Engine::Task<Online::Result<Online::Response>>(std::string)>;

    // Without an upload the server's copy is never written.
    ServerSync(const OnlineServices& services, IImmutableStorage<>& storage, std::string key,
               Engine::FrameClock::Duration saveDelay, Upload upload);

    // A copy on the device that is nobody's yet becomes the present player's.
    void Claim();
    // When another player has signed in since.
    bool IsCopyOfAnother() const;

    // To be called when the record has been stored on the device. Ends when the upload that this save began
    // has been answered; at once when it joins one that waits.
    Engine::Task<> UploadAsync();

    // A load waits for the next connection while an upload is pending: it would bring back what the player
    // has left behind.
    bool MayLoad();
    // Rises with every reset. What was asked of the server before a reset no longer counts.
    int Era() const { return _era; }
    // Answers whether the server's copy may be taken; if not, the load is repeated.
    bool EndLoad(int era, bool hasSucceeded);

    void Reset();

    // The work ends with the storage, not with who waits for it.
    Engine::Task<> RunAsync(Engine::Task<> work);
    void Start(Engine::Task<> work) { _tasks.Start(std::move(work)); }

private:
    enum class Outcome
    {
        Stored,
        Failed,
        Refused,
        GivenUp
    };

    Engine::Task<> RunUploadAsync();
    Engine::Task<Outcome> SendAsync();
    void EndUpload(Outcome outcome);
    void OnConnected();
    Engine::Task<> RepeatFailedAsync();
    void SetOwner(std::int64_t user);
    void MarkUpload(bool isPending);

    OnlineServices _services;
    IImmutableStorage<>& _storage;
    std::string _key;
    Engine::FrameClock::Duration _saveDelay;
    Upload _upload;

    std::int64_t _owner = 0; // of the device's copy; 0 is nobody yet
    int _era = 0;
    bool _pendingRemoteSave = false;
    bool _pendingRemoteLoad = false;
    bool _bufferingSave = false;
    bool _isSending = false;
    bool _savedMeanwhile = false;
    bool _wasRefused = false;

    Engine::Connection _connected;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
