#include "scenes/FilesAhead.h"

#include "engine/base/Files.h"
#include "engine/base/Guard.h"

#include <cstddef>
#include <system_error>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

constexpr int threadCount = 8;

std::vector<std::filesystem::path> FilesIn(const std::filesystem::path& content,
                                           const std::vector<std::string>& folders)
{
    std::vector<std::filesystem::path> files;
    std::error_code missing;
    for (const std::string& folder : folders)
        for (const auto& entry : std::filesystem::recursive_directory_iterator(content / folder, missing))
            if (!entry.is_directory(missing))
                files.push_back(entry.path());
    return files;
}

} // namespace

FilesAhead::FilesAhead(std::filesystem::path content, std::vector<std::string> folders)
    : _reading(std::async(std::launch::async,
                          [this, content = std::move(content), folders = std::move(folders)]
                          { Engine::Guard([&] { Read(FilesIn(content, folders)); }); }))
{
}

FilesAhead::~FilesAhead()
{
    _isEnding = true;
    _reading.wait();
}

void FilesAhead::Read(const std::vector<std::filesystem::path>& files) const
{
    std::atomic<std::size_t> next = 0;
    std::vector<std::future<void>> threads(threadCount);
    for (std::future<void>& thread : threads)
        thread = std::async(std::launch::async,
                            [&]
                            {
                                for (std::size_t index = 0; !_isEnding && (index = next++) < files.size();)
                                    Engine::Guard([&] { Engine::ReadFile(files[index]); });
                            });
}

} // namespace Vorsk::Shared
