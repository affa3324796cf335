#include "engine/base/RandomAccessFile.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace Engine
{

RandomAccessFile::RandomAccessFile(std::filesystem::path path)
    : _path(std::move(path))
    , _file(open(_path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666))
{
    if (_file < 0)
        Fail("Cannot open the file");
}

RandomAccessFile::~RandomAccessFile()
{
    close(_file);
}

std::int64_t RandomAccessFile::Size() const
{
    struct stat facts;
    if (fstat(_file, &facts) != 0)
        Fail("Cannot read the file");
    return facts.st_size;
}

std::size_t RandomAccessFile::Read(std::int64_t position, std::span<char> bytes) const
{
    std::size_t done = 0;
    while (done < bytes.size())
    {
        const ssize_t count = pread(_file, bytes.data() + done, bytes.size() - done,
                                    position + static_cast<std::int64_t>(done));
        if (count == 0)
            break;
        if (count > 0)
            done += static_cast<std::size_t>(count);
        else if (errno != EINTR)
            Fail("Cannot read the file");
    }
    return done;
}

void RandomAccessFile::Append(std::string_view bytes)
{
    const std::int64_t end = Size();
    try
    {
        Write(end, bytes);
    }
    catch (...)
    {
        // Part of it may have fitted on a full disk. Whoever opens the file next copes when even this fails.
        [[maybe_unused]] const int ignored = ftruncate(_file, end);
        throw;
    }
}

void RandomAccessFile::Write(std::int64_t position, std::string_view bytes)
{
    while (!bytes.empty())
    {
        const ssize_t count = pwrite(_file, bytes.data(), bytes.size(), position);
        if (count >= 0)
        {
            bytes.remove_prefix(static_cast<std::size_t>(count));
            position += count;
        }
        else if (errno != EINTR)
            Fail("Cannot write the file");
    }
}

void RandomAccessFile::Flush()
{
    if (fdatasync(_file) != 0)
        Fail("Cannot write the file");
}

void RandomAccessFile::Fail(const char* problem) const
{
    throw std::system_error(errno, std::generic_category(), std::string(problem) + " " + _path.string());
}

} // namespace Engine
