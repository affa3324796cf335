#pragma once

#include "engine/stage/Gradient.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// The rows of a figure's colours, in the order of the library's groups.
enum class GradientGroup : std::int32_t
{
    Skin = 0,
    Hair = 1,
    Facial = 2,
    Lips = 3
};
BOOST_DESCRIBE_ENUM(GradientGroup, Skin, Hair, Facial, Lips)

struct GradientEntry
{
    std::string Name;
    Engine::Gradient Gradient;
};
BOOST_DESCRIBE_STRUCT(GradientEntry, (), (Name, Gradient))

struct GradientGroupEntry
{
    std::string Name;
    std::vector<GradientEntry> Entries;
};
BOOST_DESCRIBE_STRUCT(GradientGroupEntry, (), (Name, Entries))

// The colours to choose from.
struct GradientLibrary
{
    std::vector<GradientGroupEntry> Groups;
};
BOOST_DESCRIBE_STRUCT(GradientLibrary, (), (Groups))

} // namespace Vorsk::Shared
