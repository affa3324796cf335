/*
 * Makes a uniquely named folder under the system's temporary path and removes it when the object
 * goes.
 */
#pragma once

#include <filesystem>
#include <stdexcept>
#include <stdlib.h>
#include <string>
#include <system_error>

namespace Engine
{

// An empty folder of our own that disappears with everything in it.
class TemporaryFolder
{
public:
    TemporaryFolder()
    {
        // mkdtemp replaces the six X in place, so the name must be a writable string.
        std::string name = std::filesystem::temp_directory_path() / "switcher-XXXXXX";
        if (!mkdtemp(name.data()))
            throw std::runtime_error("Cannot make a temporary folder");
        _path = name;
    }
    ~TemporaryFolder()
    {
        // Takes the error of a failed removal, which would otherwise be thrown from the
        // destructor.
        std::error_code error;
        std::filesystem::remove_all(_path, error);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::filesystem::path operator/(const char* name) const { return _path / name; }

private:
    std::filesystem::path _path;
};

} // namespace Engine
