#include "core/storage/ServerSync.h"

#include "core/Debug.h"
#include "core/KeyValueStore.h"
#include "core/storage/Backend.h"
#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"

#include <exception>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

namespace
{

constexpr auto PendingSuffix = "-pendingRemoteSave";
constexpr auto OwnerSuffix = "-user";

} // namespace

ServerSync::ServerSync(const OnlineServices& services, IImmutableStorage<>& storage, std::string key,
                       Engine::FrameClock::Duration saveDelay, Upload upload)
    : _services(services)
    , _storage(storage)
    , _key(std::move(key))
    , _saveDelay(saveDelay)
    , _upload(std::move(upload))
    , _owner(Engine::ParseNumber<std::int64_t>(_services.Preferences.GetString(_key + OwnerSuffix, ""))
                 .value_or(0))
    , _pendingRemoteSave(_upload && _services.Preferences.GetInt(_key + PendingSuffix, 0) == 1)
{
    _connected = _services.Connection.OnConnected.Connect([this] { OnConnected(); });
}

void ServerSync::Claim()
{
    if (_owner == 0 && _services.User.UserId() != 0)
        SetOwner(_services.User.UserId());
}

bool ServerSync::IsCopyOfAnother() const
{
    const std::int64_t user = _services.User.UserId();
    return _owner != 0 && user != 0 && _owner != user;
}

Engine::Task<> ServerSync::UploadAsync()
{
    _savedMeanwhile = true;
    if (!_upload || _bufferingSave)
        co_return;
    Engine::Task<> upload = RunAsync(RunUploadAsync());
    co_await std::move(upload);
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
    if (IsCopyOfAnother())
    {
        _storage.Load();
        co_return;
    }
    _isSending = true;
    const Outcome outcome = co_await SendAsync();
    if (era == _era)
        EndUpload(outcome);
}

Engine::Task<ServerSync::Outcome> ServerSync::SendAsync()
{
    try
    {
        std::string json = _services.Preferences.GetString(_key, "");
        if (json.empty())
            co_return Outcome::GivenUp; // the mark has outlived the record
        auto sending = _upload(std::move(json));
        const Online::Result<Online::Response> answer = co_await std::move(sending);
        if (answer.HasError())
            co_return Outcome::Failed;
        if (!answer.Value || answer.Value->error == Online::ErrorCode::NoError)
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
    MarkUpload(_pendingRemoteSave);
    if (_savedMeanwhile)
        _tasks.Start(RunUploadAsync());
}

bool ServerSync::MayLoad()
{
    _pendingRemoteLoad = true; // until the server has answered
    return !_pendingRemoteSave;
}

bool ServerSync::EndLoad(int era, bool hasSucceeded)
{
    const bool counts = hasSucceeded && era == _era && !IsCopyOfAnother();
    _pendingRemoteLoad = !counts;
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
    _tasks.Start(RepeatFailedAsync());
}

Engine::Task<> ServerSync::RepeatFailedAsync()
{
    if (_pendingRemoteSave && !_bufferingSave)
        co_await RunUploadAsync();
    if (_pendingRemoteLoad || IsCopyOfAnother())
        _storage.Load();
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
    SetOwner(0);
}

Engine::Task<> ServerSync::RunAsync(Engine::Task<> work)
{
    std::vector<Engine::Task<>> tasks;
    tasks.push_back(std::move(work));
    Engine::Task<std::size_t> end = WhenAny(_tasks, std::move(tasks));
    co_await std::move(end);
}

void ServerSync::SetOwner(std::int64_t user)
{
    _owner = user;
    _services.Preferences.SetString(_key + OwnerSuffix, std::to_string(user));
}

void ServerSync::MarkUpload(bool isPending)
{
    _services.Preferences.SetInt(_key + PendingSuffix, isPending ? 1 : 0);
}

} // namespace Vorsk::Shared
