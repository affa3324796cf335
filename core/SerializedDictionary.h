#pragma once

#include "core/Debug.h"
#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"

#include <boost/describe/class.hpp>

#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Core
{

template <class TKey, class TValue>
struct KeyValueEntry
{
    TKey key{};
    TValue value{};

    BOOST_DESCRIBE_CLASS(KeyValueEntry, (), (key, value), (), ())
};

// A lookup table of a content file. It is written there as a list of entries, so that a key may be a record:
// [{"key": "Bomb", "value": "bomb.svg"}, ...]. Name a table with `using`.
template <class TKey, class TValue>
class SerializedDictionary final : public Engine::OrderedMap<TKey, TValue>
{
public:
    using Engine::OrderedMap<TKey, TValue>::OrderedMap;
};

// The first entry of a key wins.
template <class TKey, class TValue>
void ReadJson(Engine::JsonNode node, SerializedDictionary<TKey, TValue>& dictionary)
{
    std::vector<KeyValueEntry<TKey, TValue>> entries;
    Engine::ReadJson(node, entries);

    dictionary.clear();
    for (auto& [key, value] : entries)
    {
        if (!dictionary.contains(key))
            dictionary.insert_or_assign(key, std::move(value));
        else if constexpr (Engine::DescribedEnum<TKey>)
            Debug::LogError("Warning keys has duplicates " + std::string(Engine::EnumName(key)));
        else
            Debug::LogError("Warning keys has duplicates " + Engine::ToJson(key));
    }
}

} // namespace Vorsk::Core
