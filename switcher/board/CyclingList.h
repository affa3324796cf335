#pragma once

#include "engine/base/Errors.h"

#include <cstddef>
#include <vector>

namespace Vorsk::Switcher
{

// Hands out the values of a list in turn, also those that join it later. The list is the owner's.
// Nothing in the game uses this.
template <class T>
class CyclingList
{
public:
    explicit CyclingList(const std::vector<T>& values)
        : _values(values)
    {
        if (values.empty())
            throw Engine::ArgumentError("Values list must not be null or empty.");
    }

    const T& GetValue()
    {
        const T& value = _values.at(_index);
        _index = (_index + 1) % _values.size();
        return value;
    }

private:
    const std::vector<T>& _values;
    std::size_t _index = 0;
};

} // namespace Vorsk::Switcher
