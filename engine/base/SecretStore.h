#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace Engine
{

class Worker;

// Keeps login tokens and the like where only the player's own game can read them. A phone has a place for
// them; everywhere else they lie in files.
class ISecretStore
{
public:
    virtual ~ISecretStore() = default;

    // Empty when there is none.
    virtual std::string Load(std::string_view name) const = 0;
    virtual void Save(std::string_view name, std::string_view secret) = 0;
};

// A file for every secret, which only its owner can read. The worker writes them.
class FileSecretStore final : public ISecretStore
{
public:
    FileSecretStore(std::filesystem::path folder, Worker& worker);

    std::string Load(std::string_view name) const override;
    void Save(std::string_view name, std::string_view secret) override;

private:
    std::filesystem::path _folder;
    Worker& _worker;
    std::map<std::string, std::string, std::less<>> _saved; // what a file may not hold yet
};

} // namespace Engine
