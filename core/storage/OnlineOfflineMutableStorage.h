#pragma once

#include "core/KeyValueStore.h"
#include "core/storage/Backend.h"
#include "core/storage/MergeStrat.h"
#include "core/storage/ServerSync.h"
#include "core/storage/Storage.h"
#include "engine/base/Json.h"

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

// The storage of a record that the backend keeps too. The device's copy is read and written at once, so the
// game goes on without a connection; the server's copy follows and is merged with it.
template <class T>
class OnlineOfflineMutableStorage : public IMutableStorage<T>
{
public:
    // The backend's operations for this record.
    using RemoteLoad = std::function<Engine::Task<Online::Result<T>>(Online::Empty)>;
    using RemoteSave = std::function<Engine::Task<Online::Result<Online::Response>>(T)>;

    // Without a remote save the server's copy is never written. The key is the full name of the record unless
    // another is given.
    OnlineOfflineMutableStorage(const OnlineServices& services, RemoteLoad remoteLoad,
                                std::shared_ptr<const IMergeStrat<T>> mergeStrat, RemoteSave remoteSave = {},
                                std::chrono::milliseconds saveDelay = std::chrono::seconds(5),
                                std::optional<std::string> key = {})
        : _key(key ? *std::move(key) : Engine::FullTypeName<T>())
        , _preferences(services.Preferences)
        , _mergeStrat(std::move(mergeStrat))
        , _remoteLoad(std::move(remoteLoad))
        , _remoteSave(std::move(remoteSave))
        , _sync(services, *this, _key, saveDelay, UploadFunction())
    {
    }

    void LoadOffline()
    {
        if (_sync.IsCopyOfAnother())
            return Reset();
        const std::string json = _preferences.GetString(_key, "");
        if (!json.empty())
            this->_data = Engine::FromJson<T>(json);
        _sync.Claim();
    }

    void Load() override
    {
        LoadOffline();
        _sync.Start(LoadRemoteAsync());
    }

    Engine::Task<> LoadAsync() override
    {
        LoadOffline();
        return _sync.RunAsync(LoadRemoteAsync());
    }

    void Save() override
    {
        SaveOffline();
        _sync.Start(_sync.UploadAsync());
    }

    Engine::Task<> SaveAsync() override
    {
        SaveOffline();
        return _sync.UploadAsync();
    }

    void Reset() override
    {
        _sync.Reset();
        this->_data = T{};
        SaveOffline();
    }

private:
    void SaveOffline()
    {
        _preferences.SetString(_key, Engine::ToJson(this->_data));
        _sync.Claim();
    }

    Engine::Task<> LoadRemoteAsync()
    {
        if (!_sync.MayLoad())
            co_return;
        const int era = _sync.Era();
        const Online::Result<T> remote = co_await _remoteLoad(Online::Empty{});
        if (!_sync.EndLoad(era, !remote.HasError() && remote.Value))
            co_return;

        this->_data = _mergeStrat->Merge(this->_data, *remote.Value);
        if (Engine::RecordsEqual(this->_data, *remote.Value))
            SaveOffline();
        else
            Save();
        this->OnDataUpdated.Raise(this->_data);
    }

    ServerSync::Upload UploadFunction() const
    {
        if (!_remoteSave)
            return {};
        return [this](const std::string& json) { return _remoteSave(Engine::FromJson<T>(json)); };
    }

    std::string _key;
    Core::IKeyValueStore& _preferences;
    std::shared_ptr<const IMergeStrat<T>> _mergeStrat;
    RemoteLoad _remoteLoad;
    RemoteSave _remoteSave;
    ServerSync _sync; // last, since its tasks use the others
};

} // namespace Vorsk::Shared
