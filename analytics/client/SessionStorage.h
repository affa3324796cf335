#pragma once

#include "analytics/client/DataChunk.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Vorsk::Dorvik::Client
{

// An earlier session that waits to be uploaded.
struct DeferredSession
{
    std::int64_t Session;
    std::int32_t ReadChunk = 0; // the oldest
    std::int32_t WriteChunk = 0;
};

// The journal of one session. Lines go to its newest chunk and come from its oldest.
class SessionStorage
{
public:
    SessionStorage(const DataChunkFactory& chunks, const DeferredSession& session);
    // The files stay, but for a last chunk that was read to its end.
    ~SessionStorage();
    SessionStorage(const SessionStorage&) = delete;
    SessionStorage& operator=(const SessionStorage&) = delete;

    // False for a line that no chunk can hold. A write that fails is an error and leaves the journal as it
    // was.
    bool Write(std::string_view line);

    // Up to so many lines, the same again until they are committed.
    std::vector<std::string> Read(std::size_t maxEntries);
    // The lines of the last read have arrived.
    void Commit();

    // Gives up what is oldest, but never the chunk that is being written.
    bool DropOldestChunk();

    DeferredSession ToDeferredSession() const;

    // Everything that was written has been committed.
    bool EndOfData() const { return _endOfData; }
    // A chunk in the middle is missing: nothing can be read any more.
    bool FatalError() const { return _fatalError; }

private:
    IDataChunk& Chunk(const DataChunkId& id);
    void DeleteReadChunk();

    const DataChunkFactory& _chunks;
    std::map<DataChunkId, std::unique_ptr<IDataChunk>> _open;
    DataChunkId _readId;
    DataChunkId _writeId;
    std::int64_t _readTo = 0;
    bool _endOfData = false;
    bool _fatalError = false;
};

} // namespace Vorsk::Dorvik::Client
