/*
 * Runs one session's journal as a row of numbered chunks, from _readId to _writeId. Write moves
 * _writeId on when a chunk takes no more, and Read deletes chunks that are used up until both ids
 * meet. Read only remembers in _readTo how far it came; Commit passes that on to the chunk, so it
 * belongs right after the read it confirms.
 */
#include "analytics/client/SessionStorage.h"

#include <optional>
#include <utility>

namespace Vorsk::Dorvik::Client
{

// The factory is kept by reference and must outlive the storage. ReadChunk must not be above
// WriteChunk.
SessionStorage::SessionStorage(const DataChunkFactory& chunks, const DeferredSession& session)
    : _chunks(chunks)
    , _readId{session.Session, session.ReadChunk}
    , _writeId{session.Session, session.WriteChunk}
{
}

SessionStorage::~SessionStorage()
{
    if (_endOfData && _readId == _writeId)
        DeleteReadChunk();
}

bool SessionStorage::Write(std::string_view line)
{
    if (_fatalError || line.empty() || static_cast<std::int64_t>(line.size()) >= IDataChunk::MaxChunkSize)
        return false;
    if (!Chunk(_writeId).Write(line))
    {
        // The full chunk is closed, unless it is also the one being read, which Read and Commit
        // still need.
        const DataChunkId full = std::exchange(_writeId, _writeId.NextChunk());
        if (full != _readId)
            _open.erase(full);
        Chunk(_writeId).Write(line);
    }
    _endOfData = false;
    return true;
}

std::vector<std::string> SessionStorage::Read(std::size_t maxEntries)
{
    // Lines come from one chunk at a time, so a call can answer fewer than maxEntries although
    // later chunks hold more. With chunks 3 to 5, a used-up 3 is deleted and the loop goes on with
    // 4.
    while (!_fatalError && maxEntries > 0)
    {
        std::optional<IDataChunk::Lines> lines = Chunk(_readId).Read(maxEntries);
        if (lines && !lines->Entries.empty())
        {
            _endOfData = false;
            _readTo = lines->End;
            return std::move(lines->Entries);
        }
        if (lines) // only the rest of a line that was never finished
            Chunk(_readId).CommitRead(lines->End);
        else if (_readId == _writeId)
        {
            _endOfData = true;
            break;
        }
        else
        {
            DropOldestChunk();
            // Only the last chunk can be without lines.
            _fatalError = _readId != _writeId && !Chunk(_readId).Read(1);
        }
    }
    return {};
}

void SessionStorage::Commit()
{
    Chunk(_readId).CommitRead(_readTo);
}

bool SessionStorage::DropOldestChunk()
{
    if (_readId == _writeId)
        return false;
    DeleteReadChunk();
    _readId = _readId.NextChunk();
    return true;
}

DeferredSession SessionStorage::ToDeferredSession() const
{
    return {_readId.Session, _readId.Chunk, _writeId.Chunk};
}

IDataChunk& SessionStorage::Chunk(const DataChunkId& id)
{
    // The first use of an id inserts a null pointer, which the factory then fills. The reference
    // holds until the id is erased from _open.
    std::unique_ptr<IDataChunk>& chunk = _open[id];
    if (!chunk)
        chunk = _chunks(id);
    return *chunk;
}

void SessionStorage::DeleteReadChunk()
{
    Chunk(_readId).Delete();
    _open.erase(_readId);
}

} // namespace Vorsk::Dorvik::Client
