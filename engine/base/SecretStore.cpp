#include "engine/base/SecretStore.h"

#include "engine/base/Files.h"

#include <utility>

namespace Engine
{

FileSecretStore::FileSecretStore(std::filesystem::path folder)
    : _folder(std::move(folder))
{
}

std::string FileSecretStore::Load(std::string_view name) const
{
    return ReadFile(_folder / name).value_or("");
}

void FileSecretStore::Save(std::string_view name, std::string_view secret)
{
    WriteFileSafely(_folder / name, secret, FileAccess::OwnerOnly);
}

} // namespace Engine
