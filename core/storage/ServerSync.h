#pragma once

#include "core/storage/Backend.h"
#include "core/storage/RecordOwner.h"
#include "core/storage/RetryTimer.h"
#include "core/storage/Storage.h"
#include "core/storage/StorageServices.h"
#include "engine/base/Event.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

// Decides when a stored record travels to the server and back. All saves within the delay become one upload
// of the text that is stored when the delay ends, and one upload is under way at a time. What failed is
// repeated after a while, and when the connection stands again. A load waits while something is unsent: it
// would bring back what the player has left behind. The device's copy belongs to one player, and nothing of
// it reaches another player's account.
class ServerSync
{
public:
    // Sends the stored record.
    using Upload = std::function<Engine::Task<Online::Result<Online::Response>>()>;

    // Without an upload the server's copy is never written.
    ServerSync(const StorageServices& services, IImmutableStorage<>& storage, RecordOwner& owner,
               std::string key, Engine::FrameClock::Duration saveDelay, Upload upload);

    // A copy that has never met the server's is merged with it before anything is sent: a device that is new
    // to an account must not replace what the player has reached.
    bool HasMetServer() const { return _hasMetServer; }
    void MeetServer();

    // The server hasn't confirmed the last save.
    bool IsUnsent() const { return _pendingRemoteSave || _bufferingSave; }

    // To be called when the record has been stored on the device. Ends when the upload that this save began
    // has been answered; at once when it joins one that waits.
    Engine::Task<> UploadAsync();

    // What was asked of the server before a reset, or for another player, no longer counts.
    struct Question
    {
        int Era; // rises with every reset
        std::int64_t User;

        bool operator==(const Question&) const = default;
    };

    bool MayLoad();
    // As soon as nothing is unsent.
    void LoadLater() { _pendingRemoteLoad = true; }
    // Answers whether the server's copy may be taken; if not, the load is repeated.
    bool EndLoad(const Question& question, bool hasSucceeded);

    Question Ask() const { return {_era, _services.User.UserId()}; }
    bool IsCurrent(const Question& question) const { return question == Ask() && !_owner.IsAnother(); }

    void Reset();

    // The work ends with the storage, not with who waits for it.
    Engine::Task<> Run(Engine::Task<> work) { return _tasks.Run(std::move(work)); }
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
    void Repeat();
    void SetMetServer(bool hasMet);
    void MarkUpload(bool isPending);

    StorageServices _services;
    IImmutableStorage<>& _storage;
    RecordOwner& _owner;
    std::string _key;
    Engine::FrameClock::Duration _saveDelay;
    Upload _upload;

    int _era = 0;
    bool _hasMetServer;
    bool _pendingRemoteSave;
    bool _pendingRemoteLoad = false;
    bool _bufferingSave = false;
    bool _isSending = false;
    bool _savedMeanwhile = false;
    bool _wasRefused = false;

    Engine::Connection _connected;
    RetryTimer _retry;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
