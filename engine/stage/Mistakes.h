#pragma once

#include <string>

namespace Engine
{

// What is wrong with the content is listed one mistake a line.
inline void AddMistake(std::string& list, const std::string& mistake)
{
    if (!list.empty() && !mistake.empty())
        list += '\n';
    list += mistake;
}

} // namespace Engine
