#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/JsonNode.h"
#include "engine/base/Record.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

// The one JSON form of everything that the game stores or sends: records as objects with their fields in
// declared order, enumerations as numbers, maps as objects in their own order, absent values as null, all on
// one line.
//
// Reading forgives what changes between versions: unknown members are skipped, and a field without a member
// stays as the record's constructor made it. Where a map needs a record or a number, null means that there is
// no entry. It refuses what would lose data, such as a number too large.
//
// A type with a form of its own declares two functions next to itself, and the rest finds them:
//     void WriteJson(std::string& json, const Type& value);
//     void ReadJson(JsonNode node, Type& value);
namespace Engine
{

template <class T>
void WriteJson(std::string& json, const T& value);

template <class T>
void ReadJson(JsonNode node, T& value);

template <class T>
std::string ToJson(const T& value)
{
    std::string json;
    WriteJson(json, value);
    return json;
}

// Throws a JsonError. An empty text reads as null, which only texts, lists, maps and optional values can be.
template <class T>
T FromJson(std::string_view json, const JsonOptions& options = {})
{
    const JsonDocument document(json.empty() ? "null" : json, options);
    T value{};
    ReadJson(document.Root(), value);
    return value;
}

// A value that a record keeps as it came, until somebody asks for it as a record of its own.
class JsonValue
{
public:
    JsonValue() = default; // null

    template <class T>
    static JsonValue From(const T& value)
    {
        JsonValue result;
        result._json = ToJson(value);
        return result;
    }

    template <class T>
    T As(const JsonOptions& options = {}) const
    {
        return FromJson<T>(_json, options);
    }

    bool operator==(const JsonValue&) const = default;

private:
    friend void WriteJson(std::string& json, const JsonValue& value);
    friend void ReadJson(JsonNode node, JsonValue& value);
    friend struct std::hash<JsonValue>;

    std::string _json = "null";
};

void WriteJson(std::string& json, const JsonValue& value);
void ReadJson(JsonNode node, JsonValue& value);
void WriteJson(std::string& json, const DateTime& value);
void ReadJson(JsonNode node, DateTime& value);

// Maps keyed by an enumeration are written under the numbers of their keys. One that wants the names instead
// derives from OrderedMap and says `static constexpr bool KeysByName = true`. Either form can be read.
template <class Map>
concept HasKeysByName = DescribedEnum<typename Map::key_type> && Map::KeysByName;

namespace Detail
{

void WriteText(std::string& json, std::string_view text);
void WriteNumber(std::string& json, std::int64_t value);
void WriteNumber(std::string& json, std::uint64_t value);
void WriteNumber(std::string& json, float value);
void WriteNumber(std::string& json, double value);

template <class T>
void WriteInteger(std::string& json, T value)
{
    if constexpr (std::is_enum_v<T>)
        WriteInteger(json, static_cast<std::underlying_type_t<T>>(value));
    else if constexpr (std::is_signed_v<T>)
        WriteNumber(json, static_cast<std::int64_t>(value));
    else
        WriteNumber(json, static_cast<std::uint64_t>(value));
}

template <MapLike Map>
void WriteKey(std::string& json, const typename Map::key_type& key)
{
    if constexpr (TextLike<typename Map::key_type>)
        WriteText(json, key);
    else
    {
        std::string_view name;
        if constexpr (HasKeysByName<Map>)
            name = EnumName(key);
        json += '"';
        if (name.empty())
            WriteInteger(json, key);
        else
            json += name;
        json += '"';
    }
}

// The integer or enumeration value that `text` spells: the text of a node or its name.
template <class T>
T ReadInteger(JsonNode node, std::string_view text)
{
    if constexpr (DescribedEnum<T>)
        if (const std::optional<T> named = EnumFromName<T>(text))
            return *named;
    if constexpr (std::is_enum_v<T>)
        return static_cast<T>(node.ToInteger<std::underlying_type_t<T>>(text));
    else
        return node.ToInteger<T>(text);
}

struct JsonField
{
    std::string_view Name;
    void (*Read)(JsonNode node, void* record);
};

void ReadFields(JsonNode node, std::span<const JsonField> fields, void* record);

template <DescribedRecord T, class Field>
void ReadField(JsonNode node, void* record)
{
    ReadJson(node, static_cast<T*>(record)->*Field::pointer);
}

template <DescribedRecord T>
inline constexpr auto JsonFields = []<template <class...> class List, class... Field>(List<Field...>) {
    return std::array<JsonField, sizeof...(Field)>{{{Field::name, &ReadField<T, Field>}...}};
}(FieldsOf<T>());

} // namespace Detail

template <class T>
void WriteJson(std::string& json, const T& value)
{
    if constexpr (std::same_as<T, bool>)
        json += value ? "true" : "false";
    else if constexpr (std::floating_point<T>)
        Detail::WriteNumber(json, value);
    else if constexpr (std::integral<T> || std::is_enum_v<T>)
        Detail::WriteInteger(json, value);
    else if constexpr (TextLike<T>)
        Detail::WriteText(json, value);
    else if constexpr (MaybeAbsent<T>)
    {
        if (value)
            WriteJson(json, *value);
        else
            json += "null";
    }
    else if constexpr (MapLike<T>)
    {
        json += '{';
        for (const char* separator = ""; const auto& [key, mapped] : value)
        {
            json += std::exchange(separator, ",");
            Detail::WriteKey<T>(json, key);
            json += ':';
            WriteJson(json, mapped);
        }
        json += '}';
    }
    else if constexpr (ListLike<T>)
    {
        json += '[';
        for (const char* separator = ""; const typename T::value_type& element : value)
        {
            json += std::exchange(separator, ",");
            WriteJson(json, element);
        }
        json += ']';
    }
    else
    {
        static_assert(DescribedRecord<T>, "list the fields with BOOST_DESCRIBE_STRUCT");
        json += '{';
        boost::mp11::mp_for_each<FieldsOf<T>>(
            [&, separator = ""](auto field) mutable
            {
                json += std::exchange(separator, ",");
                json += '"';
                json += field.name;
                json += "\":";
                WriteJson(json, value.*field.pointer);
            });
        json += '}';
    }
}

template <class T>
void ReadJson(JsonNode node, T& value)
{
    if constexpr (std::same_as<T, bool>)
        value = node.Bool();
    else if constexpr (std::floating_point<T>)
        value = node.ToFloat<T>();
    else if constexpr (std::is_enum_v<T>)
        value = Detail::ReadInteger<T>(node, node.Kind() == JsonKind::Text ? node.Text() : node.Number());
    else if constexpr (std::integral<T>)
        value = node.ToInteger<T>(node.Number());
    else if constexpr (std::same_as<T, std::string>)
        value = node.IsNull() ? std::string_view() : node.Text();
    else if constexpr (MaybeAbsent<T>)
    {
        if (node.IsNull())
            return value.reset();
        if constexpr (requires { value.emplace(); })
            value.emplace();
        else
            value = std::make_unique<typename T::element_type>();
        ReadJson(node, *value);
    }
    else if constexpr (MapLike<T>)
    {
        value.clear();
        if (node.IsNull())
            return;
        using Mapped = typename T::mapped_type;
        constexpr bool needsValue =
            DescribedRecord<Mapped> || std::is_arithmetic_v<Mapped> || std::is_enum_v<Mapped>;
        for (const JsonNode member : node.Members())
        {
            if (needsValue && member.IsNull())
                continue;
            Mapped mapped{};
            ReadJson(member, mapped);
            if constexpr (std::same_as<typename T::key_type, std::string>)
                value.insert_or_assign(std::string(member.Name()), std::move(mapped));
            else
                value.insert_or_assign(Detail::ReadInteger<typename T::key_type>(member, member.Name()),
                                       std::move(mapped));
        }
    }
    else if constexpr (Detail::FixedArray<T>)
    {
        std::size_t count = 0;
        for (const JsonNode element : node.Elements())
        {
            if (count == value.size())
                node.Fail("more than " + std::to_string(value.size()) + " elements");
            ReadJson(element, value[count++]);
        }
        if (count < value.size())
            node.Fail(std::to_string(count) + " elements in place of " + std::to_string(value.size()));
    }
    else if constexpr (ListLike<T>)
    {
        value.clear();
        if (node.IsNull())
            return;
        for (const JsonNode item : node.Elements())
        {
            typename T::value_type element{};
            ReadJson(item, element);
            value.insert(value.end(), std::move(element));
        }
    }
    else
    {
        static_assert(DescribedRecord<T>, "list the fields with BOOST_DESCRIBE_STRUCT");
        Detail::ReadFields(node, Detail::JsonFields<T>, &value);
    }
}

} // namespace Engine

template <>
struct std::hash<Engine::JsonValue>
{
    std::size_t operator()(const Engine::JsonValue& value) const noexcept
    {
        return std::hash<std::string>()(value._json);
    }
};
