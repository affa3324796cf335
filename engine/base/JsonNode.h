#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A parsed JSON text, as the readers of Json.h walk it.
namespace Engine
{

// Names the place of the fault: "boardConfig.cells[3].color: 300 does not fit 8 bits".
struct JsonError : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

struct JsonOptions
{
    std::size_t MaxSize = 8 << 20; // bytes
    std::size_t MaxDepth = 64;
    // Otherwise a member without a field of its name fills one that differs only in case.
    bool ExactNames = false;
};

enum class JsonKind : std::uint8_t
{
    Null,
    Bool,
    Number,
    Text,
    Array,
    Object
};

class JsonDocument;

// JSON has no such numbers, so they travel as the texts "NaN", "Infinity" and "-Infinity". Empty for others.
std::string_view SpecialNumberName(double number);

// One value of a document, which must outlive it. Asking for another kind than it has throws a JsonError.
class JsonNode
{
public:
    class Children;

    JsonKind Kind() const;
    bool IsNull() const { return Kind() == JsonKind::Null; }
    // The name under which an object holds this value.
    std::string_view Name() const;
    const JsonOptions& Options() const;

    bool Bool() const;
    std::string_view Text() const;
    // The digits as they were written.
    std::string_view Number() const;
    Children Elements() const;
    Children Members() const;

    // The number that `digits` spell: those of this value or of its name.
    template <std::integral I>
    I ToInteger(std::string_view digits) const
    {
        if constexpr (std::signed_integral<I>)
            return static_cast<I>(ToSigned(digits, std::numeric_limits<I>::digits + 1));
        else
            return static_cast<I>(ToUnsigned(digits, std::numeric_limits<I>::digits));
    }
    template <std::floating_point F>
    F ToFloat() const;

    // Throws a JsonError that names the place of this value.
    [[noreturn]] void Fail(std::string_view problem) const;

private:
    friend class JsonDocument;

    JsonNode(const JsonDocument& document, std::uint32_t index)
        : _document(&document)
        , _index(index)
    {
    }

    void Expect(JsonKind kind) const;
    Children AllChildren() const;
    std::int64_t ToSigned(std::string_view digits, int bits) const;
    std::uint64_t ToUnsigned(std::string_view digits, int bits) const;

    const JsonDocument* _document;
    std::uint32_t _index;
};

class JsonDocument
{
public:
    JsonDocument(std::string_view text, const JsonOptions& options);
    JsonDocument(const JsonDocument&) = delete;
    JsonDocument& operator=(const JsonDocument&) = delete;

    JsonNode Root() const { return {*this, 0}; }

private:
    friend class JsonNode;
    class Builder;

    struct Slice
    {
        std::uint32_t Start = 0;
        std::uint32_t Length = 0;
    };

    // Values lie one after the other, each in front of its children.
    struct Entry
    {
        JsonKind Kind = JsonKind::Null;
        bool IsTrue = false;
        Slice Name;
        Slice Text;
        std::uint32_t End = 0; // index of the first entry behind this value and its children
    };

    std::string_view View(Slice slice) const
    {
        return std::string_view(_texts).substr(slice.Start, slice.Length);
    }

    JsonOptions _options;
    std::vector<Entry> _entries;
    std::string _texts;
};

class JsonNode::Children
{
public:
    class Iterator
    {
    public:
        explicit Iterator(JsonNode node)
            : _node(node)
        {
        }
        JsonNode operator*() const { return _node; }
        Iterator& operator++();
        bool operator==(const Iterator& other) const { return _node._index == other._node._index; }

    private:
        JsonNode _node;
    };

    Children(JsonNode first, JsonNode end)
        : _first(first)
        , _end(end)
    {
    }
    Iterator begin() const { return Iterator(_first); }
    Iterator end() const { return Iterator(_end); }

private:
    JsonNode _first;
    JsonNode _end;
};

} // namespace Engine
