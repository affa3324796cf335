#include "engine/base/Record.h"

#include <boost/core/demangle.hpp>

namespace Engine
{

std::string FullTypeName(const std::type_info& type)
{
    std::string name = boost::core::demangle(type.name());
    for (std::size_t colons = name.find("::"); colons != std::string::npos; colons = name.find("::", colons))
    {
        name.erase(colons, 1);
        name[colons] = '.';
    }
    return name;
}

} // namespace Engine
