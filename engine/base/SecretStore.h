#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace Engine
{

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

// A file for every secret, which only its owner can read.
class FileSecretStore final : public ISecretStore
{
public:
    explicit FileSecretStore(std::filesystem::path folder);

    std::string Load(std::string_view name) const override;
    void Save(std::string_view name, std::string_view secret) override;

private:
    std::filesystem::path _folder;
};

} // namespace Engine
