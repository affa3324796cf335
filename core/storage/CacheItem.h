#pragma once

#include "engine/base/DateTime.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// A value and when it was stored.
template <class T>
struct CacheItem
{
    T Data{};
    Engine::DateTime Timestamp{};

    BOOST_DESCRIBE_CLASS(CacheItem, (), (Data, Timestamp), (), ())
};

} // namespace Vorsk::Shared
