#pragma once

#include "core/storage/DataFile.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Worker.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

namespace Vorsk::Shared
{

// Keeps a dictionary in a file, one line "key=JSON" an entry. A key holds neither "=" nor a line break.
template <class T>
class JsonDataStore
{
public:
    using Dictionary = Engine::OrderedMap<std::string, T>;

    JsonDataStore(Engine::Worker& worker, std::string_view filename)
        : DataPath(DataPathOf(filename))
        , _worker(worker)
    {
    }

    // Empty when there is no file.
    Dictionary LoadSync() const { return Read(DataPath); }

    Engine::Task<Dictionary> Load() const
    {
        const auto dictionary = std::make_shared<Dictionary>();
        co_await _worker.RunAsync([dictionary, path = DataPath] { *dictionary = Read(path); });
        co_return std::move(*dictionary);
    }

    // Ends when the file is written.
    Engine::Task<> Save(const Dictionary& dictionary)
    {
        std::string lines;
        for (const auto& [key, value] : dictionary)
            lines += key + "=" + Engine::ToJson(value) + "\n";
        return _worker.RunAsync([path = DataPath, lines = std::move(lines)]
                                { Engine::WriteFileSafely(path, lines); });
    }

    const std::filesystem::path DataPath;

private:
    static Dictionary Read(const std::filesystem::path& path)
    {
        Dictionary dictionary;
        ReadDataLines(path, [&](const std::string& key, std::string_view json)
                      { dictionary.insert_or_assign(key, Engine::FromJson<T>(json)); });
        return dictionary;
    }

    Engine::Worker& _worker;
};

} // namespace Vorsk::Shared
