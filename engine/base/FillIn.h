#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine
{

// Puts the arguments in for {0}, {1} and so on. A number without an argument stays as it is.
std::string FillIn(std::string_view pattern, const std::vector<std::string>& arguments);

} // namespace Engine
