#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The journal of a session is a series of chunks: files of lines that grow at their end, are read from their
// start, and go when all of it was read.
namespace Vorsk::Dorvik::Client
{

struct DataChunkId
{
    std::int64_t Session = 0; // 0: the player was not known yet
    std::int32_t Chunk = 0;

    static constexpr std::string_view Extension = ".dorvik";

    // "42-3.dorvik"
    std::string DataFilename() const;
    // Nothing for the name of any other file.
    static std::optional<DataChunkId> FromFilename(std::string_view name);

    DataChunkId NextChunk() const { return {Session, Chunk + 1}; }

    auto operator<=>(const DataChunkId&) const = default;
};

class IDataChunk
{
public:
    // Of a chunk, with the line feed behind each line.
    static constexpr std::int64_t MaxChunkSize = 262'136;

    virtual ~IDataChunk() = default;

    // False when the line doesn't fit any more.
    virtual bool Write(std::string_view line) = 0;

    struct Lines
    {
        std::vector<std::string> Entries;
        std::int64_t End = 0; // behind the last of them
    };
    // The next lines, the same again until they are committed; nothing when all were read. An end without a
    // line feed, from a write that was cut off, is passed over.
    virtual std::optional<Lines> Read(std::size_t maxEntries) = 0;
    // Lines before this position are never read again, also after a restart.
    virtual void CommitRead(std::int64_t position) = 0;

    // The chunk goes, with its files.
    virtual void Delete() = 0;
};

// Opens a chunk, or makes it.
using DataChunkFactory = std::function<std::unique_ptr<IDataChunk>(const DataChunkId& id)>;

// A file of lines, and beside it a small one, ".tx", with the position up to which they were read.
DataChunkFactory FileStreamDataChunks(std::filesystem::path folder);

// One file of a fixed size, mapped into memory, that begins with both positions.
DataChunkFactory MemoryMappedDataChunks(std::filesystem::path folder);

} // namespace Vorsk::Dorvik::Client
