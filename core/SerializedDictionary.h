#pragma once

#include "core/Debug.h"
#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"

#include <boost/describe/class.hpp>

#include <string>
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
// [{"key": "Bomb", "value": "bomb.svg"}, ...]. Name a table with `using`. What is written back is the list as
// its author gave it; changes of the table live as long as it does.
template <class TKey, class TValue>
class SerializedDictionary final : public Engine::OrderedMap<TKey, TValue>
{
public:
    using Engine::OrderedMap<TKey, TValue>::OrderedMap;

    std::vector<KeyValueEntry<TKey, TValue>> entries;

    std::vector<TKey> keyData() const
    {
        std::vector<TKey> keys;
        for (const auto& entry : entries)
            keys.push_back(entry.key);
        return keys;
    }
};

template <class TKey, class TValue>
void WriteJson(std::string& json, const SerializedDictionary<TKey, TValue>& dictionary)
{
    Engine::WriteJson(json, dictionary.entries);
}

// The first entry of a key wins.
template <class TKey, class TValue>
void ReadJson(Engine::JsonNode node, SerializedDictionary<TKey, TValue>& dictionary)
{
    Engine::ReadJson(node, dictionary.entries);

    dictionary.clear();
    for (const auto& [key, value] : dictionary.entries)
    {
        if (!dictionary.contains(key))
            dictionary.insert_or_assign(key, value);
        else if constexpr (Engine::DescribedEnum<TKey>)
            Debug::LogError("Warning keys has duplicates " + std::string(Engine::EnumName(key)));
        else
            Debug::LogError("Warning keys has duplicates " + Engine::ToJson(key));
    }
}

} // namespace Vorsk::Core
