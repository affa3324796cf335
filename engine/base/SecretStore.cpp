#include "engine/base/SecretStore.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Worker.h"

#include <tuple>
#include <utility>

namespace Engine
{

FileSecretStore::FileSecretStore(std::filesystem::path folder, Worker& worker)
    : _folder(std::move(folder))
    , _worker(worker)
{
}

std::string FileSecretStore::Load(std::string_view name) const
{
    const auto saved = _saved.find(name);
    return saved != _saved.end() ? saved->second : ReadFile(_folder / name).value_or("");
}

void FileSecretStore::Save(std::string_view name, std::string_view secret)
{
    _saved.insert_or_assign(std::string(name), secret);
    const auto write = [file = _folder / name, secret = std::string(secret)]
    {
        try
        {
            WriteFileSafely(file, secret, FileAccess::OwnerOnly);
        }
        catch (...)
        {
            Log(LogLevel::Exception, std::current_exception());
        }
    };
    std::ignore = _worker.RunAsync(write);
}

} // namespace Engine
