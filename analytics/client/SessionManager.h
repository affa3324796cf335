#pragma once

#include "analytics/client/SessionStorage.h"

#include <cstdint>
#include <deque>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Vorsk::Dorvik::Client
{

// The journals of all sessions: the current one, the one of events without a known player, and those of
// earlier runs that were not all uploaded, which are read one after the other.
class SessionManager
{
public:
    // Somebody who never goes online keeps no more than this, in bytes. What is oldest goes first.
    static constexpr std::uintmax_t MaxSize = 8 << 20;

    SessionManager(DataChunkFactory chunks, std::filesystem::path folder);

    // Finds what earlier runs left.
    void Start(std::int64_t activeSession);
    void NewSession(std::int64_t activeSession);

    // False for a line that is too long.
    bool Write(std::string_view line);
    bool WriteUnknownUser(std::string_view line);

    // What a read answers is read again until it is committed.
    class Reading
    {
    public:
        std::vector<std::string> Entries;
        void Commit() { _storage->Commit(); }

    private:
        friend SessionManager;
        SessionStorage* _storage = nullptr;
    };
    Reading Read(std::size_t maxEntries);
    Reading ReadUnknownUser(std::size_t maxEntries);
    Reading ReadSecondary(std::size_t maxEntries);

private:
    static Reading ReadFrom(SessionStorage& storage, std::size_t maxEntries);

    std::unique_ptr<SessionStorage> Open(const DeferredSession& session) const;
    void Forget(const DeferredSession& session) const;
    bool WriteTo(SessionStorage& storage, std::string_view line);
    std::uintmax_t Size() const;
    void MakeRoom();

    DataChunkFactory _chunks;
    std::filesystem::path _folder;
    std::unique_ptr<SessionStorage> _active;
    std::unique_ptr<SessionStorage> _unknownUser;
    std::unique_ptr<SessionStorage> _secondary;
    std::deque<DeferredSession> _deferred;
};

} // namespace Vorsk::Dorvik::Client
