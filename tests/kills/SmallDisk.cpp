#include "kills/SmallDisk.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <limits>
#include <string>
#include <system_error>
#include <unistd.h>
#include <utility>

namespace
{

constexpr std::uintmax_t blockSize = 4096;
constexpr std::uintmax_t endless = std::numeric_limits<std::uintmax_t>::max();

std::filesystem::path s_folder;
std::atomic<std::uintmax_t> s_size = endless;

std::uintmax_t InBlocks(std::uintmax_t size)
{
    return (size + blockSize - 1) / blockSize * blockSize;
}

// Files come and go meanwhile.
std::uintmax_t UsedSize(const std::filesystem::path& except = {})
{
    std::uintmax_t used = 0;
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator entry(s_folder, error), end; entry != end;
         entry.increment(error))
        if (entry->path() != except && entry->is_regular_file(error))
        {
            const std::uintmax_t size = entry->file_size(error);
            used += error ? 0 : InBlocks(size);
        }
    return used;
}

} // namespace

SmallDisk::SmallDisk(std::filesystem::path folder)
{
    s_folder = std::move(folder);
}

void SmallDisk::Fill()
{
    if (s_size == endless)
        s_size = UsedSize();
}

void SmallDisk::MakeRoom()
{
    s_size = endless;
}

extern "C" ssize_t __real_write(int file, const void* data, std::size_t size);

extern "C" ssize_t __wrap_write(int file, const void* data, std::size_t size)
{
    std::error_code error;
    const auto path = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file), error);
    if (s_size == endless || !path.native().starts_with(s_folder.native()))
        return __real_write(file, data, size);

    const std::uintmax_t used = UsedSize(path);
    const std::uintmax_t room = s_size > used ? s_size - used : 0;
    const auto position = static_cast<std::uintmax_t>(lseek(file, 0, SEEK_CUR));
    if (position >= room)
    {
        errno = ENOSPC;
        return -1;
    }
    return __real_write(file, data, std::min<std::uintmax_t>(size, room - position));
}
