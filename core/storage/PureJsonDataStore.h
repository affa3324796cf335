#pragma once

#include "core/storage/DataFile.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Worker.h"

#include <filesystem>
#include <string_view>

namespace Vorsk::Shared
{

template <class T>
class IPureJsonDataStore
{
public:
    virtual ~IPureJsonDataStore() = default;

    // A new value when none can be read.
    virtual T Load() = 0;
    // Ends when the file is written. Later changes of the value don't reach it.
    virtual Engine::Task<> Save(const T& value) = 0;
};

// Keeps one value in a file of its own.
template <class T>
class PureJsonDataStore final : public IPureJsonDataStore<T>
{
public:
    PureJsonDataStore(Engine::Worker& worker, std::string_view filename)
        : _worker(worker)
        , _dataPath(DataPathOf(filename))
    {
    }

    T Load() override
    {
        T value{};
        ReadWholeData(_dataPath, [&](std::string_view json) { value = Engine::FromJson<T>(json); });
        return value;
    }

    Engine::Task<> Save(const T& value) override
    {
        return _worker.RunAsync([path = _dataPath, json = Engine::ToJson(value)]
                                { Engine::WriteFileSafely(path, json); });
    }

private:
    Engine::Worker& _worker;
    std::filesystem::path _dataPath;
};

} // namespace Vorsk::Shared
