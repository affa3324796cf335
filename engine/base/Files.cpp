/*
 * Reads and replaces whole files through POSIX descriptors, finds the player's data folder and
 * locks a folder for one process. Failed system calls leave their reason in errno, which Fail
 * turns into an exception, so errno has to survive until then. A write goes to a locked neighbour
 * file, is flushed, and then takes the target's name by a rename. Keeping a damaged copy and
 * locking a folder are less strict: most of their failures are only logged or passed over.
 */
#include "engine/base/Files.h"

#include "engine/base/Log.h"

#include <boost/locale/encoding_utf.hpp>

#include <array>
#include <bit>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <pwd.h>
#include <stdexcept>
#include <sys/file.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>
#include <utility>

namespace Engine
{

namespace
{

// Reads errno, so nothing that may change it can come between the failed call and this one.
[[noreturn]] void Fail(const std::string& what, const std::filesystem::path& path)
{
    throw std::filesystem::filesystem_error(what, path, std::error_code(errno, std::generic_category()));
}

class OpenFile
{
public:
    // With O_CLOEXEC a program started by this process doesn't inherit the descriptor, nor a lock
    // held through it. The mode counts only when the file is created.
    OpenFile(const std::filesystem::path& path, int flags, mode_t mode = 0)
        : _descriptor(open(path.c_str(), flags | O_CLOEXEC, mode))
    {
    }
    ~OpenFile()
    {
        if (IsOpen())
            close(_descriptor);
    }
    // A copy would close the same descriptor a second time.
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    bool IsOpen() const { return _descriptor >= 0; }
    operator int() const { return _descriptor; }

private:
    int _descriptor;
};

std::filesystem::path& NamedDataFolder()
{
    static std::filesystem::path folder;
    return folder;
}

std::filesystem::path Beside(std::filesystem::path path, const char* ending)
{
    return path += ending;
}

// Compares device and inode, which tell whether the path still leads to the file that was opened,
// not to a newer one of the same name.
bool IsStillNamed(int file, const std::filesystem::path& path)
{
    struct stat opened, named;
    return fstat(file, &opened) == 0 && stat(path.c_str(), &named) == 0 && opened.st_dev == named.st_dev &&
           opened.st_ino == named.st_ino;
}

// Whatever the file held. Answers false with the reason in errno.
bool Replace(int file, std::string_view content, FileAccess access)
{
    // The mode given to open doesn't touch a file that already exists, so a left-over one is
    // narrowed here, before any content goes in.
    if (ftruncate(file, 0) != 0 || (access == FileAccess::OwnerOnly && fchmod(file, 0600) != 0))
        return false;
    while (!content.empty())
    {
        // A write may take only a part, or be interrupted by a signal; the loop goes on with what
        // is left.
        const ssize_t count = write(file, content.data(), content.size());
        if (count >= 0)
            content.remove_prefix(count);
        else if (errno != EINTR)
            return false;
    }
    // Has to come before the rename, or a power loss could leave the final name on content that
    // never reached the disk.
    return fsync(file) == 0;
}

template <class Character>
std::string ToUtf8(std::string_view bytes, std::endian order)
{
    // The division drops an incomplete character at the end: 5 bytes of UTF-16 make 2 units.
    std::basic_string<Character> text(bytes.size() / sizeof(Character), 0);
    for (std::size_t i = 0; i < text.size(); ++i)
        for (std::size_t byte = 0; byte < sizeof(Character); ++byte)
        {
            // How many bytes up the value belongs. For the big-endian pair 20 AC, byte 0 moves up
            // by 8 bits and byte 1 stays, which gives 0x20AC.
            const std::size_t place = order == std::endian::big ? sizeof(Character) - 1 - byte : byte;
            const auto value = static_cast<unsigned char>(bytes[i * sizeof(Character) + byte]);
            text[i] |= static_cast<Character>(value) << (8 * place);
        }
    return boost::locale::conv::utf_to_utf<char>(text);
}

} // namespace

// A folder set by SetUserDataFolder wins and is used as it is. Otherwise "switcher" is appended to
// XDG_DATA_HOME, which is ignored when relative, or to a path under the home folder, taken from
// HOME or else from the user database.
std::filesystem::path UserDataFolder()
{
    if (!NamedDataFolder().empty())
        return NamedDataFolder();
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && std::filesystem::path(data).is_absolute())
        return std::filesystem::path(data) / "switcher";
    const char* home = std::getenv("HOME");
    if (!home || !*home)
    {
        const passwd* user = getpwuid(getuid());
        home = user ? user->pw_dir : "/";
    }
    return std::filesystem::path(home) / ".local/share/switcher";
}

void SetUserDataFolder(std::filesystem::path folder)
{
    NamedDataFolder() = std::move(folder);
}

std::optional<std::string> ReadStartOfFile(const std::filesystem::path& path, std::size_t maximalSize)
{
    const OpenFile file(path, O_RDONLY);
    if (!file.IsOpen())
    {
        if (errno == ENOENT)
            return std::nullopt;
        Fail("Cannot open the file", path);
    }
    std::string content;
    // The size is only a hint for the allocation; the loop below reads until the end or the
    // maximum, whatever fstat said.
    if (struct stat status{}; fstat(file, &status) == 0 && status.st_size > 0)
        content.reserve(std::min(std::size_t(status.st_size), maximalSize));
    std::array<char, 1 << 16> part;
    while (content.size() < maximalSize)
    {
        const ssize_t count = read(file, part.data(), std::min(part.size(), maximalSize - content.size()));
        if (count == 0)
            break;
        if (count > 0)
            content.append(part.data(), count);
        else if (errno != EINTR)
            Fail("Cannot read the file", path);
    }
    return content;
}

std::optional<std::string> ReadFile(const std::filesystem::path& path, std::size_t maximalSize)
{
    // The one byte more tells a file that just fits from one that is too large: with a maximum of
    // 10, a result of 11 bytes is an error.
    auto content = ReadStartOfFile(path, maximalSize + 1);
    if (content && content->size() > maximalSize)
    {
        errno = EFBIG;
        Fail("Cannot read the file", path);
    }
    return content;
}

std::string DecodeText(std::string bytes)
{
    using namespace std::string_view_literals;
    const std::string_view text = bytes;
    if (text.starts_with("\xEF\xBB\xBF"sv))
        return bytes.substr(3);
    // Before UTF-16, whose mark is the start of this one.
    if (text.starts_with("\xFF\xFE\0\0"sv))
        return ToUtf8<char32_t>(text.substr(4), std::endian::little);
    // The sv suffix keeps the zeros of the mark; as a plain C string it would end at the first
    // one.
    if (text.starts_with("\0\0\xFE\xFF"sv))
        return ToUtf8<char32_t>(text.substr(4), std::endian::big);
    if (text.starts_with("\xFF\xFE"sv))
        return ToUtf8<char16_t>(text.substr(2), std::endian::little);
    if (text.starts_with("\xFE\xFF"sv))
        return ToUtf8<char16_t>(text.substr(2), std::endian::big);
    return bytes;
}

void WriteFileSafely(const std::filesystem::path& path, std::string_view content, FileAccess access)
{
    // The process's umask still takes its bits away from 0666.
    const mode_t mode = access == FileAccess::OwnerOnly ? 0600 : 0666;
    if (path.has_parent_path())
        std::filesystem::create_directories(path.parent_path());

    // Another process may write the same file: whoever holds the lock on the new one has it to himself until
    // it is renamed, and the others begin again.
    const std::filesystem::path beside = Beside(path, ".new");
    for (;;)
    {
        // Opened without O_TRUNC, because until the lock is held the content may be another
        // writer's. O_NOFOLLOW makes a symbolic link fail with ELOOP, so that the link is removed
        // below instead of its target being overwritten.
        const OpenFile file(beside, O_WRONLY | O_CREAT | O_NOFOLLOW, mode);
        if (!file.IsOpen())
        {
            // One that was left over may belong to somebody else. The folder is ours.
            const int error = errno;
            if ((error == EACCES || error == ELOOP) && unlink(beside.c_str()) == 0)
                continue;
            errno = error;
            Fail("Cannot write the file", path);
        }
        if (flock(file, LOCK_EX) != 0)
            Fail("Cannot write the file", path);
        // While this process waited for the lock, the holder may have renamed the file to its
        // final name. Writing now would change the finished file in place, so it is closed, which
        // frees the lock, and a new one is opened.
        if (!IsStillNamed(file, beside))
            continue;

        // Both names are in one folder, so the rename swaps the file in a single step and readers
        // see the old content or the new.
        if (!Replace(file, content, access) || rename(beside.c_str(), path.c_str()) != 0)
        {
            const int error = errno;
            unlink(beside.c_str()); // its part may fill the last of the disk
            errno = error;
            Fail("Cannot write the file", path);
        }
        // The new name has to reach the disk too.
        const OpenFile folder(path.has_parent_path() ? path.parent_path() : ".", O_RDONLY | O_DIRECTORY);
        // A failure here is passed over, as the file has been replaced by then.
        if (folder.IsOpen())
            fsync(folder);
        return;
    }
}

void KeepDamaged(const std::filesystem::path& path)
{
    std::error_code error;
    const std::filesystem::path copy = Beside(path, ".damaged");
    std::filesystem::copy_file(path, copy, std::filesystem::copy_options::overwrite_existing, error);
    if (!error)
        return;
    // Comes before the removal, which overwrites error.
    Log(LogLevel::Error, "Cannot keep the damaged " + path.string() + ": " + error.message());
    std::filesystem::remove(copy, error);
}

// Only a lock held elsewhere is an error. When the folder can't be opened or locked for another
// reason, the game goes on without the lock.
FolderLock::FolderLock(const std::filesystem::path& folder)
{
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    _folder = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (_folder < 0 || flock(_folder, LOCK_EX | LOCK_NB) == 0)
        return;
    if (errno == EWOULDBLOCK)
    {
        // The destructor doesn't run for an object whose constructor throws.
        close(_folder);
        throw std::runtime_error("The game is running already.");
    }
    Log(LogLevel::Warning, "Cannot lock " + folder.string() + ": " + std::strerror(errno));
}

FolderLock::~FolderLock()
{
    // Closing the descriptor frees the lock; the system does the same when the process dies, so no
    // stale lock stays behind.
    if (_folder >= 0)
        close(_folder);
}

} // namespace Engine
