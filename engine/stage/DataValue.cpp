/*
 * Turns JSON text into a tree of DataValues, each with the line it came from. ReadDataFile loads
 * and decodes a file, and ParseData hands the text to the parser of Boost.JSON, which calls the
 * Builder for what it meets. The Builder adds each value to the innermost open container, or makes
 * it the root, and gathers keys and texts that arrive in parts in Pending. A missing file and
 * malformed text both end in a ContentError.
 */
#include "engine/stage/DataValue.h"

#include "engine/base/Files.h"

#include <boost/json/basic_parser_impl.hpp>

#include <algorithm>

namespace Engine
{

namespace
{

// Takes the parser's events. The text is given to the parser line by line, so that each value gets its line.
struct Builder
{
    // The parser asks its handler for these limits; the greatest size_t means none.
    static constexpr std::size_t max_object_size = std::size_t(-1);
    static constexpr std::size_t max_array_size = std::size_t(-1);
    static constexpr std::size_t max_key_size = std::size_t(-1);
    static constexpr std::size_t max_string_size = std::size_t(-1);

    using Error = boost::json::error_code;
    using Text = boost::json::string_view;

    DataValue Root;
    std::vector<DataValue*> Open; // the value that is filled, and those around it
    std::string Pending;          // of a key or text that has not ended
    // Kept from the end of the key until its value is added.
    std::string Key;
    int Line = 1;

    // Values of a container grow only at its end, while nothing inside the earlier ones is open.
    DataValue& Add(decltype(DataValue::Value) value)
    {
        DataValue added{std::move(value), Line};
        if (Open.empty())
            return Root = std::move(added);
        if (auto* members = std::get_if<DataValue::Members>(&Open.back()->Value))
            return members->emplace_back(DataMember{std::move(Key), std::move(added)}).Value;
        return std::get<DataValue::List>(Open.back()->Value).emplace_back(std::move(added));
    }

    bool on_document_begin(Error&) { return true; }
    bool on_document_end(Error&) { return true; }
    bool on_object_begin(Error&)
    {
        Open.push_back(&Add(DataValue::Members()));
        return true;
    }
    bool on_object_end(std::size_t, Error&)
    {
        Open.pop_back();
        return true;
    }
    bool on_array_begin(Error&)
    {
        Open.push_back(&Add(DataValue::List()));
        return true;
    }
    bool on_array_end(std::size_t, Error&)
    {
        Open.pop_back();
        return true;
    }
    bool on_key_part(Text part, std::size_t, Error&)
    {
        Pending += part;
        return true;
    }
    bool on_key(Text part, std::size_t, Error&)
    {
        Key = std::exchange(Pending, {}) += part;
        return true;
    }
    bool on_string_part(Text part, std::size_t, Error&)
    {
        Pending += part;
        return true;
    }
    bool on_string(Text part, std::size_t, Error&)
    {
        Add(std::exchange(Pending, {}) += part);
        return true;
    }
    bool on_number_part(Text, Error&) { return true; }
    bool on_int64(std::int64_t number, Text, Error&)
    {
        // Numbers are kept as doubles, so integers beyond 2^53 may be rounded: 9007199254740993
        // becomes 9007199254740992.
        Add(static_cast<double>(number));
        return true;
    }
    bool on_uint64(std::uint64_t number, Text, Error&)
    {
        Add(static_cast<double>(number));
        return true;
    }
    bool on_double(double number, Text, Error&)
    {
        Add(number);
        return true;
    }
    bool on_bool(bool flag, Error&)
    {
        Add(flag);
        return true;
    }
    bool on_null(Error&)
    {
        Add(std::monostate());
        return true;
    }
    bool on_comment_part(Text, Error&) { return true; }
    bool on_comment(Text, Error&) { return true; }
};

} // namespace

const DataValue* DataValue::Find(std::string_view name) const
{
    const auto* members = As<Members>();
    if (!members)
        return nullptr;
    // Members of the same name are all kept in the list; the first one is found.
    const auto found = std::ranges::find(*members, name, &DataMember::Name);
    return found == members->end() ? nullptr : &found->Value;
}

DataValue ParseData(std::string_view text, const std::string& fileName)
{
    boost::json::basic_parser<Builder> parser{boost::json::parse_options{}};
    Builder& builder = parser.handler();
    boost::json::error_code error;
    while (!error && !text.empty())
    {
        // The line break stays with its line, so a number at the end of a line is complete before
        // Line moves on. Without a break, npos + 1 is 0 and the line comes out empty; all the
        // remaining text is then the last part.
        const std::string_view line = text.substr(0, text.find('\n') + 1);
        const std::string_view part = line.empty() ? text : line;
        text.remove_prefix(part.size());
        const std::size_t read = parser.write_some(!text.empty(), part.data(), part.size(), error);
        // The parser stops behind the document without an error, so of "{} x" it reads 3 of 4
        // characters, and the rest is made an error here.
        if (!error && read < part.size())
            error = boost::json::error::extra_data;
        if (!error)
            ++builder.Line;
    }
    if (!error && !parser.done())
        error = boost::json::error::incomplete;
    if (error)
        throw ContentError(fileName + ":" + std::to_string(builder.Line) + ": " + error.message());
    return std::move(builder.Root);
}

DataValue ReadDataFile(const std::filesystem::path& file)
{
    const auto text = ReadFile(file);
    if (!text)
        throw ContentError(file.string() + " is missing");
    return ParseData(DecodeText(*text), file.string());
}

} // namespace Engine
