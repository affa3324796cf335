#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Record.h"

#include <algorithm>
#include <cstddef>
#include <initializer_list>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Engine
{

// A map that keeps the order in which its keys came, with the interface of the standard maps. Inserting and
// erasing move entries, so they end references and iterators. Never change a key in place.
template <class K, class V>
class OrderedMap
{
public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<K, V>;
    using iterator = typename std::vector<value_type>::iterator;
    using const_iterator = typename std::vector<value_type>::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries)
    {
        for (const value_type& entry : entries)
            insert_or_assign(entry.first, entry.second);
    }

    iterator begin() { return _entries.begin(); }
    iterator end() { return _entries.end(); }
    const_iterator begin() const { return _entries.begin(); }
    const_iterator end() const { return _entries.end(); }
    std::size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }

    iterator find(const K& key) { return begin() + Position(key); }
    const_iterator find(const K& key) const { return begin() + Position(key); }
    bool contains(const K& key) const { return find(key) != end(); }

    V& at(const K& key) { return const_cast<V&>(std::as_const(*this).at(key)); }
    const V& at(const K& key) const
    {
        const auto found = find(key);
        if (found == end())
            throw KeyNotFoundError("The key is not in the map.");
        return found->second;
    }

    V& operator[](const K& key)
    {
        const auto found = find(key);
        return found != end() ? found->second : Append(key, V())->second;
    }

    // A key that is there already keeps its place.
    std::pair<iterator, bool> insert_or_assign(const K& key, V value)
    {
        const auto found = find(key);
        if (found == end())
            return {Append(key, std::move(value)), true};
        found->second = std::move(value);
        return {found, false};
    }

    // Answers how many entries went: 0 or 1.
    std::size_t erase(const K& key)
    {
        const auto found = find(key);
        if (found == end())
            return 0;
        erase(found);
        return 1;
    }

    iterator erase(const_iterator position)
    {
        if (!_index.empty())
        {
            const auto indexed = FindIndexed(position->first);
            const std::size_t erased = indexed->second;
            _index.erase(indexed);
            for (auto& [hash, behind] : _index)
                if (behind > erased)
                    --behind;
        }
        return _entries.erase(position);
    }

    void clear()
    {
        _entries.clear();
        _index.clear();
    }

    // The same entries in any order.
    friend bool operator==(const OrderedMap& left, const OrderedMap& right)
    {
        return RecordsEqual(left, right);
    }

private:
    // Up to here a look through all entries is faster than an index.
    static constexpr std::size_t SmallSize = 32;

    // Of the entry, or the size when there is none.
    std::ptrdiff_t Position(const K& key) const
    {
        if (_index.empty())
            return std::ranges::find(_entries, key, &value_type::first) - _entries.begin();
        const auto indexed = FindIndexed(key);
        return static_cast<std::ptrdiff_t>(indexed == _index.end() ? _entries.size() : indexed->second);
    }

    auto FindIndexed(const K& key) const
    {
        const auto [first, last] = _index.equal_range(RecordHash(key));
        const auto found = std::find_if(
            first, last, [&](const auto& indexed) { return _entries[indexed.second].first == key; });
        return found == last ? _index.end() : found;
    }

    iterator Append(const K& key, V value)
    {
        _entries.emplace_back(key, std::move(value));
        if (!_index.empty())
            _index.emplace(RecordHash(key), _entries.size() - 1);
        else if (_entries.size() > SmallSize)
            for (std::size_t position = 0; position < _entries.size(); ++position)
                _index.emplace(RecordHash(_entries[position].first), position);
        return _entries.end() - 1;
    }

    std::vector<value_type> _entries;
    std::unordered_multimap<std::size_t, std::size_t> _index; // positions by the hash of their key
};

} // namespace Engine
