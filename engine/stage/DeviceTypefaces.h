#pragma once

#include <filesystem>
#include <memory>
#include <optional>

namespace Engine
{

// The device's own typefaces. They write names in scripts that the game brings no letters for.
class IDeviceTypefaces
{
public:
    virtual ~IDeviceTypefaces() = default;

    struct File
    {
        std::filesystem::path Path;
        int Index = 0; // of a file that holds several
    };

    // The one that shows a character best, as a shape or as a little picture; none when the device has no
    // such character.
    virtual std::optional<File> Find(char32_t character, bool inColors) = 0;
};

std::unique_ptr<IDeviceTypefaces> MakeDeviceTypefaces();

} // namespace Engine
