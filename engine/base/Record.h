#pragma once

#include <boost/describe.hpp>

#include <algorithm>
#include <array>
#include <cmath>
#include <concepts>
#include <cstddef>
#include <functional>
#include <optional>
#include <ranges>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <unordered_set>
#include <vector>

// A record is a plain struct whose fields are listed with BOOST_DESCRIBE_STRUCT. Equality, hash and the JSON
// form follow from that list. Enumerations are listed with BOOST_DESCRIBE_ENUM, which gives their values
// names.
namespace Engine
{

template <class T>
concept DescribedRecord = std::is_class_v<T> && boost::describe::has_describe_members<T>::value;

template <class T>
concept DescribedEnum = std::is_enum_v<T> && boost::describe::has_describe_enumerators<T>::value;

template <class T>
concept TextLike = std::convertible_to<const T&, std::string_view>;

// std::optional and the owning pointers.
template <class T>
concept MaybeAbsent = std::is_class_v<T> && requires(T value)
{
    value.reset();
    *value;
    static_cast<bool>(value);
};

template <class T>
concept MapLike = std::ranges::sized_range<T> && requires
{
    typename T::mapped_type;
};

// Vectors, arrays and sets.
template <class T>
concept ListLike = std::ranges::sized_range<T> && !MapLike<T> && !TextLike<T>;

// Every field that T and its bases list, the bases' first.
template <DescribedRecord T>
using FieldsOf =
    boost::describe::describe_members<T, boost::describe::mod_public | boost::describe::mod_inherited>;

template <DescribedEnum E>
struct NamedValue
{
    E Value;
    std::string_view Name;
};

// Every listed value of an enumeration, in the listed order.
template <DescribedEnum E>
inline constexpr auto NamedValues = []<template <class...> class List, class... Value>(List<Value...>) {
    return std::array<NamedValue<E>, sizeof...(Value)>{{{Value::value, Value::name}...}};
}(boost::describe::describe_enumerators<E>());

// Empty for a value without a name.
template <DescribedEnum E>
constexpr std::string_view EnumName(E value)
{
    const auto found = std::ranges::find(NamedValues<E>, value, &NamedValue<E>::Value);
    return found == NamedValues<E>.end() ? std::string_view() : found->Name;
}

template <DescribedEnum E>
constexpr std::optional<E> EnumFromName(std::string_view name)
{
    const auto found = std::ranges::find(NamedValues<E>, name, &NamedValue<E>::Name);
    return found == NamedValues<E>.end() ? std::nullopt : std::optional(found->Value);
}

// The type's name with its namespaces, as storage keys have it: "Vorsk.Shared.Online.LevelProgression".
std::string FullTypeName(const std::type_info& type);

template <class T>
std::string FullTypeName()
{
    return FullTypeName(typeid(T));
}

// The type's own name; every list answers "List`1" and every map "Dictionary`2".
template <class T>
std::string TypeName()
{
    if constexpr (ListLike<T>)
        return "List`1";
    else if constexpr (MapLike<T>)
        return "Dictionary`2";
    const std::string name = FullTypeName<T>();
    return name.substr(name.rfind('.') + 1);
}

// Field by field: a NaN equals a NaN, absent equals absent. Lists are equal when they are as long and hold
// the same elements, in any order and however often; maps when they hold the same entries in any order. The
// places of a std::array mean something, so it compares in order.
template <class T>
bool RecordsEqual(const T& left, const T& right);

// Agrees with RecordsEqual, except for lists that repeat their elements differently. Never store or send it.
template <class T>
std::size_t RecordHash(const T& value);

namespace Detail
{

template <class T>
concept FixedArray = requires
{
    std::tuple_size<T>::value;
}
&&ListLike<T>;

struct HashOfElement
{
    std::size_t operator()(const auto& position) const { return RecordHash(*position); }
};

struct ElementsEqual
{
    bool operator()(const auto& left, const auto& right) const { return RecordsEqual(*left, *right); }
};

template <class List>
bool HaveSameElements(const List& left, const List& right)
{
    const auto distinct = [](const List& list)
    {
        std::unordered_set<typename List::const_iterator, HashOfElement, ElementsEqual> elements;
        for (auto element = list.begin(); element != list.end(); ++element)
            elements.insert(element);
        return elements;
    };
    const auto inLeft = distinct(left);
    const auto inRight = distinct(right);
    return inLeft.size() == inRight.size() &&
           std::ranges::all_of(inLeft, [&](const auto& element) { return inRight.contains(element); });
}

inline std::size_t CombineHashes(std::size_t left, std::size_t right)
{
    return left ^ (right + 0x9e3779b9u + (left << 6) + (left >> 2));
}

} // namespace Detail

template <class T>
bool RecordsEqual(const T& left, const T& right)
{
    if constexpr (std::floating_point<T>)
        return left == right || (std::isnan(left) && std::isnan(right));
    else if constexpr (MaybeAbsent<T>)
        return left && right ? RecordsEqual(*left, *right) : !left && !right;
    else if constexpr (MapLike<T>)
        return left.size() == right.size() &&
               std::ranges::all_of(left,
                                   [&](const auto& entry)
                                   {
                                       const auto found = right.find(entry.first);
                                       return found != right.end() &&
                                              RecordsEqual(entry.second, found->second);
                                   });
    else if constexpr (ListLike<T>)
    {
        const auto equal = [](const auto& a, const auto& b) { return RecordsEqual(a, b); };
        if (std::ranges::equal(left, right, equal))
            return true;
        return !Detail::FixedArray<T> && left.size() == right.size() && Detail::HaveSameElements(left, right);
    }
    else if constexpr (DescribedRecord<T>)
    {
        static_assert(!std::is_abstract_v<T>, "compare records by their own type, not by a base");
        return [&]<template <class...> class List, class... Field>(List<Field...>)
        { return (RecordsEqual(left.*Field::pointer, right.*Field::pointer) && ...); }(FieldsOf<T>());
    }
    else
        return left == right;
}

template <class T>
std::size_t RecordHash(const T& value)
{
    std::size_t hash = 0;
    if constexpr (std::floating_point<T>)
        return std::isnan(value) ? 1 : std::hash<T>()(value);
    else if constexpr (MaybeAbsent<T>)
        return value ? RecordHash(*value) : 0;
    else if constexpr (MapLike<T>)
        for (const auto& [key, mapped] : value)
            hash ^= RecordHash(key) ^ RecordHash(mapped);
    else if constexpr (Detail::FixedArray<T>)
        for (const auto& element : value)
            hash = Detail::CombineHashes(hash, RecordHash(element));
    else if constexpr (ListLike<T>)
        for (const auto& element : value)
            hash ^= RecordHash(element);
    else if constexpr (DescribedRecord<T>)
        boost::mp11::mp_for_each<FieldsOf<T>>(
            [&](auto field) { hash = Detail::CombineHashes(hash, RecordHash(value.*field.pointer)); });
    else
        return std::hash<T>()(value);
    return hash;
}

} // namespace Engine
