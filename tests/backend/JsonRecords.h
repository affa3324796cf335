/*
 * Reads, sums and searches fields of JSON records in memory. Number and Text demand the field and
 * throw without it, while NumberIn and Add take a missing one as 0. Find and Remove compare
 * through Number, so they expect arrays of objects that have the field.
 */
#pragma once

#include <boost/json/array.hpp>
#include <boost/json/object.hpp>
#include <boost/json/value.hpp>

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

// How the test server reads and changes what it keeps.
namespace Vorsk::Tests
{

inline std::int64_t Number(const boost::json::object& record, std::string_view field)
{
    return record.at(field).to_number<std::int64_t>();
}

// 0 where there is none.
inline std::int64_t NumberIn(const boost::json::object& record, std::string_view field)
{
    // Absence alone counts as 0; a field that holds null or text still throws.
    const boost::json::value* value = record.if_contains(field);
    return value ? value->to_number<std::int64_t>() : 0;
}

inline std::string Text(const boost::json::object& record, std::string_view field)
{
    return std::string(record.at(field).as_string());
}

inline std::int64_t Add(boost::json::object& sums, std::string_view key, std::int64_t amount)
{
    // The index operator inserts null for a new key: adding 2 to nothing gives 2, and adding 3
    // more gives 5.
    boost::json::value& sum = sums[key];
    return (sum = (sum.is_null() ? 0 : sum.to_number<std::int64_t>()) + amount).as_int64();
}

// The pointer leads into the list itself, so it must not be used after elements were added or
// removed.
inline boost::json::object* Find(boost::json::value& list, std::string_view field, std::int64_t value)
{
    for (boost::json::value& item : list.as_array())
        if (Number(item.as_object(), field) == value)
            return &item.as_object();
    return nullptr;
}

// Removes the elements of a list whose field has the value. False when there was none.
inline bool Remove(boost::json::value& list, std::string_view field, std::int64_t value)
{
    boost::json::array& items = list.as_array();
    const auto rest = std::remove_if(items.begin(), items.end(),
                                     [&](const boost::json::value& item)
                                     { return Number(item.as_object(), field) == value; });
    const bool found = rest != items.end();
    items.erase(rest, items.end());
    return found;
}

} // namespace Vorsk::Tests
