#pragma once

#include <atomic>
#include <filesystem>
#include <future>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// What the system has read once is there at once when the game opens it. So threads of their own read the
// files of some folders, in this order and many at a time: a slow disk answers several questions as fast as
// one.
class FilesAhead
{
public:
    FilesAhead(std::filesystem::path content, std::vector<std::string> folders);
    ~FilesAhead();
    FilesAhead(const FilesAhead&) = delete;
    FilesAhead& operator=(const FilesAhead&) = delete;

    // Ready when all are read.
    std::shared_future<void> Reading() const { return _reading; }

private:
    void Read(const std::vector<std::filesystem::path>& files) const;

    std::atomic<bool> _isEnding = false;
    std::shared_future<void> _reading;
};

} // namespace Vorsk::Shared
