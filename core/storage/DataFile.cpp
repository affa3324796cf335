/*
 * Reads data files, line by line as key=JSON or whole, and hands the pieces to the caller's
 * reader. An exception from that reader marks the file as damaged, and it is set aside. A file of
 * lines is then written anew from those that could be read.
 */
#include "core/storage/DataFile.h"

#include "core/Debug.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <cstddef>
#include <exception>
#include <optional>
#include <stdexcept>

namespace Vorsk::Shared
{

namespace
{

// Far more than the game ever writes. A larger file would hold up the start.
constexpr std::size_t maximalSize = 8 << 20;

std::optional<std::string> ReadText(const std::filesystem::path& path)
{
    // One byte past the limit is enough for ReadLines to notice a larger file without loading the
    // rest.
    std::optional<std::string> bytes = Engine::ReadStartOfFile(path, maximalSize + 1);
    return bytes ? std::optional(Engine::DecodeText(*std::move(bytes))) : std::nullopt;
}

void KeepDamaged(const std::filesystem::path& path, const std::string& reason)
{
    Debug::LogError("\"" + path.filename().string() + "\" can't be read: " + reason);
    Engine::KeepDamaged(path);
}

std::string DescribeError()
{
    return Engine::Describe(std::current_exception());
}

// Leaves in the file what can be read.
void ReadLines(const std::filesystem::path& path, const std::string& text, const LineReader& read)
{
    std::string readable;
    std::string damage = text.size() > maximalSize ? "it is too large" : "";
    for (std::size_t start = 0; start < text.size();)
    {
        // Either character ends a line. After "a=1" with CR and LF, the LF at 4 makes an empty
        // line, which is skipped, and the next line starts at 5.
        const std::size_t end = std::min(text.find_first_of("\r\n", start), text.size());
        const std::string_view line = std::string_view(text).substr(start, end - start);
        start = end + 1;
        if (line.empty())
            continue;
        try
        {
            // The first = separates, so the JSON may hold more of them but a key can't.
            const std::size_t separator = line.find('=');
            if (separator == line.npos)
                throw std::runtime_error("a line has no key");
            // Comes before the append, so a line that makes the reader throw is not written back.
            read(std::string(line.substr(0, separator)), line.substr(separator + 1));
            readable.append(line) += '\n';
        }
        catch (...)
        {
            damage = DescribeError();
        }
    }
    if (damage.empty())
        return;
    // Must come before the rewrite, which drops the unreadable lines from the file.
    KeepDamaged(path, damage);
    Engine::WriteFileSafely(path, readable);
}

} // namespace

std::filesystem::path DataPathOf(std::string_view filename)
{
    return Engine::UserDataFolder() / (std::string(filename) + ".ds");
}

void ReadDataLines(const std::filesystem::path& path, const LineReader& read)
{
    try
    {
        if (const std::optional<std::string> text = ReadText(path))
            ReadLines(path, *text, read);
    }
    catch (...)
    {
        Debug::LogError("Could not read \"" + path.filename().string() + "\": " + DescribeError());
    }
}

void ReadWholeData(const std::filesystem::path& path, const std::function<void(std::string_view json)>& read)
{
    try
    {
        if (const std::optional<std::string> text = ReadText(path))
            read(*text);
    }
    catch (...)
    {
        // Nothing is written back here, since a single JSON text has no lines to save one by one.
        KeepDamaged(path, DescribeError());
    }
}

} // namespace Vorsk::Shared
