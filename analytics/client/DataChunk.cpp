#include "analytics/client/DataChunk.h"

#include "engine/base/ParseNumber.h"
#include "engine/base/RandomAccessFile.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <span>
#include <sys/mman.h>
#include <system_error>
#include <unistd.h>
#include <utility>

namespace Vorsk::Dorvik::Client
{

namespace
{

// Positions are stored as four bytes, the lowest first.
using StoredPosition = std::array<char, 4>;

StoredPosition Store(std::int64_t position)
{
    StoredPosition bytes;
    for (std::size_t i = 0; i < bytes.size(); ++i)
        bytes[i] = static_cast<char>(position >> (8 * i));
    return bytes;
}

std::int64_t Load(const StoredPosition& bytes)
{
    std::uint32_t position = 0;
    for (std::size_t i = 0; i < bytes.size(); ++i)
        position |= static_cast<std::uint32_t>(static_cast<unsigned char>(bytes[i])) << (8 * i);
    return std::bit_cast<std::int32_t>(position);
}

// `read` answers the next bytes of the chunk, none at its end.
template <class Read>
std::optional<IDataChunk::Lines> ReadLines(std::int64_t position, std::size_t maxEntries, Read&& read)
{
    IDataChunk::Lines lines{.End = position};
    std::string line;
    for (;;)
    {
        const std::string_view block = read(position);
        if (block.empty())
            break;
        position += static_cast<std::int64_t>(block.size());
        for (std::size_t start = 0; start < block.size();)
        {
            const std::size_t end = std::min(block.find('\n', start), block.size());
            line += block.substr(start, end - start);
            start = end + 1;
            if (end == block.size())
                break;
            lines.Entries.push_back(std::exchange(line, {}));
            lines.End = position - static_cast<std::int64_t>(block.size() - start);
            if (lines.Entries.size() == maxEntries)
                return lines;
        }
    }
    if (position == lines.End && lines.Entries.empty())
        return std::nullopt;
    lines.End = position;
    return lines;
}

class FileStreamDataChunk final : public IDataChunk
{
public:
    FileStreamDataChunk(const std::filesystem::path& folder, const DataChunkId& id)
        : _path(folder / id.DataFilename())
        , _positionPath(_path.string() + ".tx")
        , _data(std::in_place, _path)
        , _position(std::in_place, _positionPath)
        , _writeOffset(_data->Size())
    {
        StoredPosition stored{};
        if (_position->Read(0, stored) < stored.size())
            stored = {};
        _readOffset = std::clamp<std::int64_t>(Load(stored), 0, _writeOffset);
        // The position may be left over from an older chunk of this name.
        if (_writeOffset == 0 && Load(stored) != 0)
            StoreReadOffset();
        EndCutOffLine();
    }

    bool Write(std::string_view line) override
    {
        if (_writeOffset + static_cast<std::int64_t>(line.size()) + 1 > MaxChunkSize)
            return false;
        _data->Append(std::string(line) + '\n');
        _writeOffset = _data->Size();
        return true;
    }

    std::optional<Lines> Read(std::size_t maxEntries) override
    {
        std::array<char, 4096> block;
        return ReadLines(_readOffset, maxEntries,
                         [&](std::int64_t position)
                         { return std::string_view(block.data(), _data->Read(position, block)); });
    }

    void CommitRead(std::int64_t position) override
    {
        _readOffset = std::max(_readOffset, position);
        StoreReadOffset();
    }

    void Delete() override
    {
        _data.reset();
        _position.reset();
        // What stays counts as read, and goes another time.
        std::error_code problem;
        std::filesystem::remove(_path, problem);
        if (!problem)
            std::filesystem::remove(_positionPath, problem);
    }

private:
    void StoreReadOffset()
    {
        const StoredPosition bytes = Store(_readOffset);
        _position->Write(0, {bytes.data(), bytes.size()});
        _position->Flush();
    }

    // What a killed game left would otherwise become the beginning of the next line.
    void EndCutOffLine()
    {
        std::array<char, 1> last{'\n'};
        if (_writeOffset > 0)
            _data->Read(_writeOffset - 1, last);
        if (last[0] == '\n')
            return;
        _data->Append("\n");
        ++_writeOffset;
    }

    std::filesystem::path _path;
    std::filesystem::path _positionPath;
    std::optional<Engine::RandomAccessFile> _data;
    std::optional<Engine::RandomAccessFile> _position;
    std::int64_t _readOffset = 0;
    std::int64_t _writeOffset;
};

class MemoryMappedDataChunk final : public IDataChunk
{
public:
    MemoryMappedDataChunk(const std::filesystem::path& folder, const DataChunkId& id)
        : _path(folder / id.DataFilename())
    {
        const int file = open(_path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
        // The space is taken at once: a full disk would end the game at the first write into the memory.
        int problem = file < 0 ? errno : posix_fallocate(file, 0, FileSize);
        void* memory = MAP_FAILED;
        if (problem == 0)
        {
            memory = mmap(nullptr, FileSize, PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
            problem = errno;
        }
        if (file >= 0)
            close(file);
        if (memory == MAP_FAILED)
            throw std::system_error(problem, std::generic_category(),
                                    "Cannot map the file " + _path.string());
        _memory = static_cast<char*>(memory);
        _writeOffset = std::clamp<std::int64_t>(LoadAt(WritePosition), 0, MaxChunkSize);
        _readOffset = std::clamp<std::int64_t>(LoadAt(ReadPosition), 0, _writeOffset);
    }

    ~MemoryMappedDataChunk() override { Close(); }

    bool Write(std::string_view line) override
    {
        const auto size = static_cast<std::int64_t>(line.size());
        if (_writeOffset + size + 1 > MaxChunkSize)
            return false;
        std::ranges::copy(line, _memory + HeaderSize + _writeOffset);
        _memory[HeaderSize + _writeOffset + size] = '\n';
        _writeOffset += size + 1;
        StoreAt(WritePosition, _writeOffset);
        return true;
    }

    std::optional<Lines> Read(std::size_t maxEntries) override
    {
        return ReadLines(_readOffset, maxEntries,
                         [this](std::int64_t position)
                         {
                             return std::string_view(_memory + HeaderSize + position,
                                                     static_cast<std::size_t>(_writeOffset - position));
                         });
    }

    void CommitRead(std::int64_t position) override
    {
        _readOffset = std::max(_readOffset, position);
        StoreAt(ReadPosition, _readOffset);
    }

    void Delete() override
    {
        Close();
        std::error_code ignored;
        std::filesystem::remove(_path, ignored);
    }

private:
    static constexpr std::int64_t HeaderSize = 8;
    static constexpr std::int64_t ReadPosition = 0;
    static constexpr std::int64_t WritePosition = 4;
    static constexpr std::int64_t FileSize = HeaderSize + MaxChunkSize;

    std::int64_t LoadAt(std::int64_t place) const
    {
        StoredPosition bytes;
        std::memcpy(bytes.data(), _memory + place, bytes.size());
        return Load(bytes);
    }

    void StoreAt(std::int64_t place, std::int64_t position)
    {
        const StoredPosition bytes = Store(position);
        std::memcpy(_memory + place, bytes.data(), bytes.size());
    }

    void Close()
    {
        if (_memory)
        {
            msync(_memory, FileSize, MS_SYNC);
            munmap(std::exchange(_memory, nullptr), FileSize);
        }
    }

    std::filesystem::path _path;
    char* _memory = nullptr;
    std::int64_t _readOffset = 0;
    std::int64_t _writeOffset = 0;
};

} // namespace

std::string DataChunkId::DataFilename() const
{
    return std::to_string(Session) + "-" + std::to_string(Chunk) + std::string(Extension);
}

std::optional<DataChunkId> DataChunkId::FromFilename(std::string_view name)
{
    if (!name.ends_with(Extension))
        return std::nullopt;
    name.remove_suffix(Extension.size());
    const std::size_t hyphen = name.find('-');
    if (hyphen == std::string_view::npos)
        return std::nullopt;
    const auto session = Engine::ParseNumber<std::int64_t>(name.substr(0, hyphen));
    const auto chunk = Engine::ParseNumber<std::int32_t>(name.substr(hyphen + 1));
    if (!session || !chunk || *session < 0 || *chunk < 0)
        return std::nullopt;
    return DataChunkId{*session, *chunk};
}

DataChunkFactory FileStreamDataChunks(std::filesystem::path folder)
{
    return [folder = std::move(folder)](const DataChunkId& id)
    { return std::make_unique<FileStreamDataChunk>(folder, id); };
}

DataChunkFactory MemoryMappedDataChunks(std::filesystem::path folder)
{
    return [folder = std::move(folder)](const DataChunkId& id)
    { return std::make_unique<MemoryMappedDataChunk>(folder, id); };
}

} // namespace Vorsk::Dorvik::Client
