#pragma once

#include <cstddef>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Engine
{

// Where the game keeps what belongs to its player. On the desktop that is the folder that the user's
// environment names for application data; a phone, or a test, names its own before anything else starts.
std::filesystem::path UserDataFolder();
void SetUserDataFolder(std::filesystem::path folder);

inline constexpr std::size_t MaximalFileSize = 64 << 20;

// The bytes of a whole file, nothing when there is no such file. A file that cannot be read or that is larger
// than the maximum is an error.
std::optional<std::string> ReadFile(const std::filesystem::path& path,
                                    std::size_t maximalSize = MaximalFileSize);

// The same, but of a larger file only the start.
std::optional<std::string> ReadStartOfFile(const std::filesystem::path& path, std::size_t maximalSize);

// Turns the bytes of a text file into UTF-8 without a byte-order mark. A mark of UTF-8, UTF-16 or UTF-32 says
// what they are; without one they are taken as UTF-8.
std::string DecodeText(std::string bytes);

enum class FileAccess
{
    Default,
    OwnerOnly
};

// Replaces a file, and makes its folder when that is missing. Whenever the process may be killed or the
// device lose its power, the file holds either its old content or the new one, whole.
void WriteFileSafely(const std::filesystem::path& path, std::string_view content,
                     FileAccess access = FileAccess::Default);

// Copies a damaged file, so that somebody can look at it once it has been replaced. Of each file the newest
// copy is kept. Failing to do so is logged.
void KeepDamaged(const std::filesystem::path& path);

// Keeps a folder for one running game: a second one gets an error instead of the lock.
class FolderLock
{
public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    int _folder;
};

} // namespace Engine
