/*
 * Keeps the journals of play sessions as chunk files in one folder and decides which is written,
 * read or given up. Start must come first, since it opens the active journal that Write, Read and
 * NewSession use; it also queues what earlier runs left. Lines go through WriteTo, which calls
 * MakeRoom when a new chunk was begun, while ReadSecondary works through the queue one session at
 * a time. A Reading holds a bare pointer to its storage, so commit it while that storage is still
 * open.
 */
#include "analytics/client/SessionManager.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <map>
#include <utility>

namespace Vorsk::Dorvik::Client
{

namespace
{

void RefuseUnknownUser(std::int64_t session)
{
    // WriteUnknownUser opens its journal as session 0, so an active session with that id would
    // share its files.
    if (session == 0)
        throw Engine::InvalidOperationError("Session 0 is reserved for unknown users");
}

} // namespace

SessionManager::SessionManager(DataChunkFactory chunks, std::filesystem::path folder)
    : _chunks(std::move(chunks))
    , _folder(std::move(folder))
{
}

void SessionManager::Start(std::int64_t activeSession)
{
    RefuseUnknownUser(activeSession);

    struct Found
    {
        DeferredSession Session;
        std::filesystem::file_time_type Time;
    };
    std::map<std::int64_t, Found> sessions;
    for (const auto& file : std::filesystem::directory_iterator(_folder))
    {
        // A file whose name is no chunk id is left alone, here and in Size.
        const auto id = DataChunkId::FromFilename(file.path().filename().string());
        if (!id)
            continue;
        const auto time = file.last_write_time();
        // An entry that is already there is kept, and the lines below widen its range. Chunks 4, 3
        // and 5 of one session give ReadChunk 3 and WriteChunk 5, in whatever order the directory
        // lists them.
        Found& found =
            sessions.try_emplace(id->Session, Found{{id->Session, id->Chunk, id->Chunk}, time}).first->second;
        found.Session.ReadChunk = std::min(found.Session.ReadChunk, id->Chunk);
        found.Session.WriteChunk = std::max(found.Session.WriteChunk, id->Chunk);
        found.Time = std::min(found.Time, time);
    }

    // Without files for this id the journal begins at chunk 0; with files it goes on from the
    // chunks found.
    DeferredSession active{activeSession};
    std::vector<Found> earlier;
    for (const auto& [session, found] : sessions)
    {
        if (session == activeSession)
            active = found.Session;
        else if (session == 0)
            _unknownUser = Open(found.Session);
        else
            earlier.push_back(found);
    }
    // A session ranks by the earliest write time among its files; equal times keep the map's
    // order, by session id. The front of the queue is read first and also given up first.
    std::ranges::stable_sort(earlier, {}, &Found::Time);
    for (const Found& found : earlier)
        _deferred.push_back(found.Session);
    _active = Open(active);
    MakeRoom();
}

void SessionManager::NewSession(std::int64_t activeSession)
{
    RefuseUnknownUser(activeSession);
    // EndOfData turns true only when a read finds nothing left, so a session that was never read
    // is queued too. This must happen before the assignment below destroys the old storage.
    if (!_active->EndOfData())
        _deferred.push_back(_active->ToDeferredSession());
    _active = Open({activeSession});
    MakeRoom();
}

bool SessionManager::Write(std::string_view line)
{
    return WriteTo(*_active, line);
}

bool SessionManager::WriteUnknownUser(std::string_view line)
{
    if (!_unknownUser)
        _unknownUser = Open({});
    return WriteTo(*_unknownUser, line);
}

SessionManager::Reading SessionManager::Read(std::size_t maxEntries)
{
    return _active->EndOfData() ? Reading() : ReadFrom(*_active, maxEntries);
}

SessionManager::Reading SessionManager::ReadUnknownUser(std::size_t maxEntries)
{
    if (!_unknownUser)
        return {};
    if (!_unknownUser->EndOfData())
        return ReadFrom(*_unknownUser, maxEntries);
    // Closing it deletes its last chunk. The next WriteUnknownUser starts again at chunk 0.
    _unknownUser.reset();
    return {};
}

SessionManager::Reading SessionManager::ReadSecondary(std::size_t maxEntries)
{
    // A session that cannot be read must not hold up those behind it. Its files stay for the next start.
    if (_secondary && (_secondary->EndOfData() || _secondary->FatalError()))
        _secondary.reset();
    if (!_secondary && !_deferred.empty())
    {
        // Opened before it leaves the queue, so a throw here does not lose the session.
        _secondary = Open(_deferred.front());
        _deferred.pop_front();
    }
    if (!_secondary)
        return {};
    try
    {
        return ReadFrom(*_secondary, maxEntries);
    }
    catch (...)
    {
        _secondary.reset();
        throw;
    }
}

SessionManager::Reading SessionManager::ReadFrom(SessionStorage& storage, std::size_t maxEntries)
{
    Reading reading;
    reading.Entries = storage.Read(maxEntries);
    reading._storage = &storage;
    return reading;
}

std::unique_ptr<SessionStorage> SessionManager::Open(const DeferredSession& session) const
{
    return std::make_unique<SessionStorage>(_chunks, session);
}

void SessionManager::Forget(const DeferredSession& session) const
{
    // Both ends belong to the range: ReadChunk 3 and WriteChunk 5 delete three chunks.
    for (DataChunkId id{session.Session, session.ReadChunk}; id.Chunk <= session.WriteChunk;
         id = id.NextChunk())
        _chunks(id)->Delete();
}

bool SessionManager::WriteTo(SessionStorage& storage, std::string_view line)
{
    // Size walks the whole folder, so room is made only when the write has moved on to a new
    // chunk, not for each line.
    const std::int32_t chunk = storage.ToDeferredSession().WriteChunk;
    const bool isWritten = storage.Write(line);
    if (storage.ToDeferredSession().WriteChunk != chunk)
        MakeRoom();
    return isWritten;
}

std::uintmax_t SessionManager::Size() const
{
    std::uintmax_t size = 0;
    for (const auto& file : std::filesystem::directory_iterator(_folder))
        if (DataChunkId::FromFilename(file.path().filename().string()))
            size += file.file_size();
    return size;
}

void SessionManager::MakeRoom()
{
    // The size is measured anew after each step. Whole deferred sessions go first, then single
    // chunks of the secondary, the unknown user's and the active journal, in this order.
    // DropOldestChunk refuses the chunk being written, so the folder may stay above MaxSize when
    // nothing else is left.
    while (Size() > MaxSize)
    {
        if (!_deferred.empty())
        {
            Forget(_deferred.front());
            _deferred.pop_front();
        }
        else if (!(_secondary && _secondary->DropOldestChunk()) &&
                 !(_unknownUser && _unknownUser->DropOldestChunk()) && !_active->DropOldestChunk())
            return;
    }
}

} // namespace Vorsk::Dorvik::Client
