/*
 * Parses a JSON text into one flat list of entries in the order of the text, and lets nodes read
 * it by index. The parser calls the Builder, which gathers names, texts and digits in a single
 * buffer and keeps slices of it in the entries. Each entry also holds the index behind its last
 * descendant, which is how a node walks its children and how Fail finds the path to a node.
 * Numbers stay digits until a caller asks for a type, and what does not fit is thrown as a
 * JsonError that names the place.
 */
#include "engine/base/JsonNode.h"

#include <boost/json/basic_parser_impl.hpp>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>
#include <type_traits>
#include <utility>

namespace Engine
{

namespace
{

// Indexed by the value of JsonKind, so the order must follow that enumeration.
constexpr std::string_view kindNames[] = {"null",   "true or false", "a number",
                                          "a text", "a list",        "an object"};

std::string Name(JsonKind kind)
{
    return std::string(kindNames[static_cast<std::size_t>(kind)]);
}

// Outside text may be long; an error needs only its beginning.
std::string Shorten(std::string_view text)
{
    constexpr std::size_t limit = 40;
    return text.size() <= limit ? std::string(text) : std::string(text.substr(0, limit)) + "...";
}

// Whole numbers may also come as "5.0" or "1e3", up to 2^53 where these stop being exact.
template <class I>
std::optional<I> ParseWholeNumber(std::string_view digits)
{
    // Read as an integer first, which is exact over all 64 bits. "5.0" stops at the point and
    // "1e3" at the letter, so these go on to the second attempt.
    const char* end = digits.data() + digits.size();
    I number = 0;
    if (const auto [stop, error] = std::from_chars(digits.data(), end, number);
        stop == end && error == std::errc())
        return number;

    double value = 0;
    const auto [stop, error] = std::from_chars(digits.data(), end, value);
    constexpr double exact = 9007199254740992.0;
    const double lowest = std::is_signed_v<I> ? -exact : 0;
    // The range is tested before the cast, which would be undefined outside it. Written as a
    // negation, the test also turns away NaN, for which every comparison is false.
    if (stop != end || error != std::errc() || !(value >= lowest && value <= exact) ||
        value != std::trunc(value))
        return std::nullopt;
    return static_cast<I>(value);
}

template <class I>
I ToWholeNumber(const JsonNode& node, std::string_view digits, int bits)
{
    // The highest value of 64 bits, shifted down to the width: for 8 bits 127 when signed and 255
    // when unsigned. The lowest is then -128 or 0.
    const I highest = std::numeric_limits<I>::max() >> (64 - bits);
    const I lowest = std::is_signed_v<I> ? -highest - 1 : 0;
    const std::optional<I> number = ParseWholeNumber<I>(digits);
    if (number && *number >= lowest && *number <= highest)
        return *number;

    // Chooses the message: 300 "does not fit 8 bits", as does -1 for an unsigned type, while 2.5
    // "is no whole number".
    const std::size_t start = digits.starts_with('-') ? 1 : 0;
    const bool isWhole =
        digits.size() > start && digits.find_first_not_of("0123456789", start) == digits.npos;
    node.Fail(Shorten(digits) +
              (isWhole ? " does not fit " + std::to_string(bits) + " bits" : " is no whole number"));
}

} // namespace

// Empty for an ordinary number. Writing and reading share these names, so that a special number
// survives the round trip.
std::string_view SpecialNumberName(double number)
{
    if (std::isnan(number))
        return "NaN";
    if (std::isinf(number))
        return number > 0 ? "Infinity" : "-Infinity";
    return {};
}

// Collects what the parser finds.
class JsonDocument::Builder
{
public:
    // The largest size there is, so the parser sets no limits of its own. The constructor of the
    // document has limited the whole text before.
    static constexpr std::size_t max_object_size = -1;
    static constexpr std::size_t max_array_size = -1;
    static constexpr std::size_t max_key_size = -1;
    static constexpr std::size_t max_string_size = -1;

    explicit Builder(JsonDocument& document)
        : _document(document)
    {
    }

    using Text = boost::json::string_view;
    using Error = boost::json::error_code;

    bool on_document_begin(Error&) { return true; }
    bool on_document_end(Error&) { return true; }
    bool on_object_begin(Error&) { return Open(JsonKind::Object); }
    bool on_object_end(std::size_t, Error&) { return Close(); }
    bool on_array_begin(Error&) { return Open(JsonKind::Array); }
    bool on_array_end(std::size_t, Error&) { return Close(); }

    bool on_key_part(Text part, std::size_t, Error&) { return Append(part); }
    bool on_key(Text part, std::size_t, Error&)
    {
        Append(part);
        // Kept until the next Add, which gives it to the member's value. Elements of a list and
        // the root find it empty.
        _name = TakeText();
        return true;
    }
    bool on_string_part(Text part, std::size_t, Error&) { return Append(part); }
    bool on_string(Text part, std::size_t, Error&) { return AddText(JsonKind::Text, part); }

    // The digits are kept, so that every width of number is read exactly.
    bool on_number_part(Text part, Error&) { return Append(part); }
    // The parsed value is ignored, here and in the next two; the characters of the number are what
    // counts.
    bool on_int64(std::int64_t, Text part, Error&) { return AddText(JsonKind::Number, part); }
    bool on_uint64(std::uint64_t, Text part, Error&) { return AddText(JsonKind::Number, part); }
    bool on_double(double, Text part, Error&) { return AddText(JsonKind::Number, part); }

    bool on_bool(bool value, Error&)
    {
        Add(JsonKind::Bool).IsTrue = value;
        return true;
    }
    bool on_null(Error&)
    {
        Add(JsonKind::Null);
        return true;
    }
    bool on_comment_part(Text, Error&) { return true; }
    bool on_comment(Text, Error&) { return true; }

private:
    std::uint32_t Count() const { return static_cast<std::uint32_t>(_document._entries.size()); }

    Entry& Add(JsonKind kind)
    {
        Entry& entry = _document._entries.emplace_back();
        entry.Kind = kind;
        entry.Name = std::exchange(_name, {});
        // The new entry is counted already, so this is the index behind it, which is final for a
        // value without children. Close moves it for lists and objects.
        entry.End = Count();
        return entry;
    }

    bool AddText(JsonKind kind, Text lastPart)
    {
        // The last part must be in the buffer before TakeText closes the slice.
        Append(lastPart);
        Add(kind).Text = TakeText();
        return true;
    }

    bool Append(Text part)
    {
        _document._texts.append(part.data(), part.size());
        return true;
    }

    Slice TakeText()
    {
        // The slice runs from the end of the previous one to the end of the buffer. For {"id":12}
        // the buffer holds id12, the name is {0, 2} and the number {2, 2}. Offsets stay right when
        // the buffer moves as it grows.
        const auto end = static_cast<std::uint32_t>(_document._texts.size());
        const std::uint32_t start = std::exchange(_textStart, end);
        return {start, end - start};
    }

    bool Open(JsonKind kind)
    {
        // Before Add, the count is the index that the new entry is about to get.
        _open.push_back(Count());
        Add(kind);
        return true;
    }

    bool Close()
    {
        // All descendants have been added by now. In [1,[2,3]] the inner list is entry 2 and ends
        // at 5, as the outer one does.
        _document._entries[_open.back()].End = Count();
        _open.pop_back();
        return true;
    }

    JsonDocument& _document;
    Slice _name;
    std::uint32_t _textStart = 0;
    std::vector<std::uint32_t> _open;
};

JsonDocument::JsonDocument(std::string_view text, const JsonOptions& options)
    : _options(options)
{
    // Offsets and indices have 32 bits, so that is the limit even when the options allow more.
    // Neither the buffer nor the list of entries can outgrow the text.
    if (text.size() > std::min<std::size_t>(options.MaxSize, std::numeric_limits<std::uint32_t>::max()))
        throw JsonError("The text is too long: " + std::to_string(text.size()) + " bytes");

    boost::json::parse_options limits;
    limits.max_depth = options.MaxDepth;
    boost::json::basic_parser<Builder> parser(limits, *this);
    boost::json::error_code error;
    // false says that no more text will follow, so one that breaks off is an error.
    const std::size_t used = parser.write_some(false, text.data(), text.size(), error);
    // The parser stops behind the first complete value; whatever it leaves unread makes the text
    // invalid.
    if (!error && used < text.size())
        error = boost::json::error::extra_data;
    if (error)
        throw JsonError("Not a JSON text at byte " + std::to_string(used) + ": " + error.message());
}

JsonKind JsonNode::Kind() const
{
    return _document->_entries[_index].Kind;
}

std::string_view JsonNode::Name() const
{
    return _document->View(_document->_entries[_index].Name);
}

const JsonOptions& JsonNode::Options() const
{
    return _document->_options;
}

void JsonNode::Expect(JsonKind kind) const
{
    // Inside the class, Name alone would find the member function, hence the namespace.
    if (Kind() != kind)
        Fail(Engine::Name(Kind()) + " in place of " + Engine::Name(kind));
}

bool JsonNode::Bool() const
{
    Expect(JsonKind::Bool);
    return _document->_entries[_index].IsTrue;
}

std::string_view JsonNode::Text() const
{
    Expect(JsonKind::Text);
    return _document->View(_document->_entries[_index].Text);
}

std::string_view JsonNode::Number() const
{
    Expect(JsonKind::Number);
    return _document->View(_document->_entries[_index].Text);
}

JsonNode::Children JsonNode::Elements() const
{
    Expect(JsonKind::Array);
    return AllChildren();
}

JsonNode::Children JsonNode::Members() const
{
    Expect(JsonKind::Object);
    return AllChildren();
}

JsonNode::Children JsonNode::AllChildren() const
{
    // The first child stands right behind its parent. In an empty list or object, both indices are
    // the same and the loop over it does not run.
    return {JsonNode(*_document, _index + 1), JsonNode(*_document, _document->_entries[_index].End)};
}

JsonNode::Children::Iterator& JsonNode::Children::Iterator::operator++()
{
    // Goes to the next sibling, past everything inside the current child.
    _node._index = _node._document->_entries[_node._index].End;
    return *this;
}

std::int64_t JsonNode::ToSigned(std::string_view digits, int bits) const
{
    return ToWholeNumber<std::int64_t>(*this, digits, bits);
}

std::uint64_t JsonNode::ToUnsigned(std::string_view digits, int bits) const
{
    return ToWholeNumber<std::uint64_t>(*this, digits, bits);
}

template <std::floating_point F>
F JsonNode::ToFloat() const
{
    // Compared by name, since NaN equals nothing, not even itself. Other texts go on to Number,
    // which refuses them.
    if (Kind() == JsonKind::Text)
        for (const F special : {std::numeric_limits<F>::quiet_NaN(), std::numeric_limits<F>::infinity(),
                                -std::numeric_limits<F>::infinity()})
            if (Text() == SpecialNumberName(special))
                return special;

    const std::string_view digits = Number();
    const char* end = digits.data() + digits.size();
    F number = 0;
    if (std::from_chars(digits.data(), end, number).ec != std::errc::result_out_of_range)
        return number;

    // Too small to tell from zero, or too large.
    long double wide = 0;
    // from_chars reports too small and too large alike, so a wider type tells them apart: as a
    // float, 1e-50 becomes 0 and 1e50 fails.
    if (std::from_chars(digits.data(), end, wide).ec == std::errc() && std::abs(wide) < 1)
        return 0;
    Fail(Shorten(digits) + " does not fit " + std::to_string(8 * sizeof(F)) + " bits");
}

// The template is defined here, so other sources can use it only for the types listed.
template float JsonNode::ToFloat() const;
template double JsonNode::ToFloat() const;

void JsonNode::Fail(std::string_view problem) const
{
    const std::vector<JsonDocument::Entry>& entries = _document->_entries;
    std::string place;
    // Goes down from the root, one level a turn, until it meets this node. In {"a":[1,2]} the 2 is
    // entry 3: the first turn adds a, the second [1], and the error begins with "a[1]: ". For the
    // root there is no turn and no place.
    for (std::uint32_t parent = 0; parent != _index;)
    {
        std::uint32_t child = parent + 1;
        std::size_t position = 0;
        // A sibling that ends at or before this node cannot contain it. The first that ends later
        // is the node or one of its ancestors, and the siblings passed give the position in a
        // list.
        for (; entries[child].End <= _index; child = entries[child].End)
            ++position;
        if (entries[parent].Kind == JsonKind::Array)
            place += "[" + std::to_string(position) + "]";
        else
            place += (place.empty() ? "" : ".") + Shorten(_document->View(entries[child].Name));
        parent = child;
    }
    throw JsonError(place + (place.empty() ? "" : ": ") + std::string(problem));
}

} // namespace Engine
