#include "core/storage/ServerSync.h"

#include "core/Debug.h"
#include "core/KeyValueStore.h"
#include "core/storage/Backend.h"
#include "engine/base/Log.h"

#include <exception>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

constexpr auto pendingSuffix = "-pendingRemoteSave";
constexpr auto metSuffix = "-hasMetServer";

} // namespace

ServerSync::ServerSync(const StorageServices& services, IImmutableStorage<>& storage, RecordOwner& owner,
                       std::string key, Engine::FrameClock::Duration saveDelay, Upload upload)
    : _services(services)
    , _storage(storage)
    , _owner(owner)
    , _key(std::move(key))
    , _saveDelay(saveDelay)
    , _upload(std::move(upload))
    , _hasMetServer(_services.Preferences.GetInt(_key + metSuffix, 0) == 1)
    , _pendingRemoteSave(_upload && _services.Preferences.GetInt(_key + pendingSuffix, 0) == 1)
    , _retry(_services.Connection, _services.Clock, [this] { Repeat(); })
{
    _connected = _services.Connection.OnConnected.Connect([this] { OnConnected(); });
}

void ServerSync::MeetServer()
{
    SetMetServer(true);
    _pendingRemoteLoad = false;
}

Engine::Task<> ServerSync::UploadAsync()
{
    _savedMeanwhile = true;
    if (!_upload || _bufferingSave)
        co_return;
    co_await _tasks.Run(RunUploadAsync());
}

Engine::Task<> ServerSync::RunUploadAsync()
{
    const int era = _era;
    _bufferingSave = true;
    MarkUpload(true); // for the next run, if this one ends before the server has answered
    co_await _services.Clock.DelayAsync(_saveDelay);
    if (era != _era)
        co_return;

    _savedMeanwhile = false;
    if (_owner.IsAnother())
    {
        LoadOrReset(_storage);
        co_return;
    }
    _owner.Claim();
    _isSending = true;
    const Outcome outcome = co_await SendAsync();
    if (era == _era)
        EndUpload(outcome);
}

Engine::Task<ServerSync::Outcome> ServerSync::SendAsync()
{
    try
    {
        if (_services.Preferences.GetString(_key, "").empty())
            co_return Outcome::GivenUp; // the mark has outlived the record
        const Online::Result<Online::Response> answer = co_await _upload();
        if (answer.HasError())
            co_return Outcome::Failed;
        if (Online::HasSucceeded(answer))
            co_return Outcome::Stored;
        Debug::LogError("The server refused \"" + _key + "\" with error " +
                        std::to_string(static_cast<int>(answer.Value->error)));
    }
    catch (...)
    {
        Debug::LogError("Could not send \"" + _key + "\": " + Engine::Describe(std::current_exception()));
    }
    co_return Outcome::Refused;
}

void ServerSync::EndUpload(Outcome outcome)
{
    // A record that is refused for ever would keep the server's copy out for ever.
    if (outcome == Outcome::Refused && _wasRefused)
        outcome = Outcome::GivenUp;

    _bufferingSave = false;
    _isSending = false;
    _wasRefused = outcome == Outcome::Refused;
    _pendingRemoteLoad |= outcome == Outcome::GivenUp;
    _pendingRemoteSave = outcome == Outcome::Failed || outcome == Outcome::Refused;
    if (outcome == Outcome::Stored)
        SetMetServer(true);
    MarkUpload(_pendingRemoteSave);
    if (_pendingRemoteSave)
        _retry.Start();
    if (_savedMeanwhile)
        _tasks.Start(RunUploadAsync());
    else if (_pendingRemoteLoad && !_pendingRemoteSave)
        LoadOrReset(_storage);
}

bool ServerSync::MayLoad()
{
    _pendingRemoteLoad = true; // until the server has answered
    return !_pendingRemoteSave && !_bufferingSave;
}

bool ServerSync::EndLoad(const Question& question, bool hasSucceeded)
{
    // What was saved since the question is newer than the answer.
    const bool counts = hasSucceeded && IsCurrent(question) && !_pendingRemoteSave && !_bufferingSave;
    _pendingRemoteLoad = true;
    if (counts)
        MeetServer();
    else
        _retry.Start();
    return counts;
}

void ServerSync::OnConnected()
{
    // The connection before has taken the answer with it.
    if (_isSending)
    {
        ++_era;
        _isSending = false;
        _bufferingSave = false;
        _pendingRemoteSave = true;
    }
    _owner.Claim();
    _pendingRemoteLoad = true; // another device may have changed it meanwhile
    if (_owner.IsAnother())
        LoadOrReset(_storage);
    else
        Repeat();
}

void ServerSync::Repeat()
{
    if (_bufferingSave)
        return;
    if (_pendingRemoteSave)
        _tasks.Start(RunUploadAsync());
    else if (_pendingRemoteLoad)
        LoadOrReset(_storage);
}

void ServerSync::Reset()
{
    if (_pendingRemoteSave || _bufferingSave)
        MarkUpload(false);
    ++_era;
    _pendingRemoteSave = false;
    _bufferingSave = false;
    _isSending = false;
    _savedMeanwhile = false;
    _wasRefused = false;
    SetMetServer(false);
    _owner.Forget();
}

void ServerSync::SetMetServer(bool hasMet)
{
    if (std::exchange(_hasMetServer, hasMet) != hasMet)
        _services.Preferences.SetInt(_key + metSuffix, hasMet ? 1 : 0);
}

void ServerSync::MarkUpload(bool isPending)
{
    _services.Preferences.SetInt(_key + pendingSuffix, isPending ? 1 : 0);
}

} // namespace Vorsk::Shared
