#pragma once

#include "engine/base/OrderedMap.h"

namespace Vorsk::Core
{

// A lookup table of a content file, in the order of its entries. Name a table with `using`.
template <class TKey, class TValue>
using SerializedDictionary = Engine::OrderedMap<TKey, TValue>;

} // namespace Vorsk::Core
