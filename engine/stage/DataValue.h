#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Engine
{

struct DataMember;

// A value of a data file in content/, which knows the line where it stands: a mistake in a template, a clip
// or a skeleton is reported as "ui/LivesPanel.json:12: ...".
struct DataValue
{
    using List = std::vector<DataValue>;
    using Members = std::vector<DataMember>;

    std::variant<std::monostate, bool, double, std::string, List, Members> Value;
    int Line = 0;
    mutable bool WasRead = false; // what nobody has read by the end is misspelt

    template <class T>
    const T* As() const
    {
        WasRead = true;
        return std::get_if<T>(&Value);
    }

    // None when this has no such member.
    const DataValue* Find(std::string_view name) const;
};

struct DataMember
{
    std::string Name;
    DataValue Value;
};

// A mistake in the content. The text names file, line and reason, one mistake a line.
struct ContentError : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

// Raises a ContentError for what is not JSON.
DataValue ParseData(std::string_view text, const std::string& fileName);
DataValue ReadDataFile(const std::filesystem::path& file);

} // namespace Engine
