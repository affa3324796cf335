/*
 * Copies a pattern from left to right into a new text, putting arguments in for the numbers in
 * braces.
 */
#include "engine/base/FillIn.h"

#include <algorithm>
#include <charconv>
#include <cstddef>

namespace Engine
{

// In one pass, so that nothing inside an argument is replaced.
std::string FillIn(std::string_view pattern, const std::vector<std::string>& arguments)
{
    std::string text;
    while (!pattern.empty())
    {
        const std::size_t open = std::min(pattern.find('{'), pattern.size());
        text += pattern.substr(0, open);
        pattern.remove_prefix(open);

        const std::size_t close = pattern.find('}');
        // The count stands for no argument. from_chars leaves it alone for {} and for a number too
        // large; {1x} stops before the brace, so the index is set back.
        std::size_t index = arguments.size();
        if (close != pattern.npos)
            if (const char* end = pattern.data() + close;
                std::from_chars(pattern.data() + 1, end, index).ptr != end)
                index = arguments.size();
        if (index < arguments.size())
        {
            text += arguments[index];
            pattern.remove_prefix(close + 1);
        }
        else if (!pattern.empty())
        {
            // Only the brace is copied, so that {{0} still gets its argument.
            text += pattern.front();
            pattern.remove_prefix(1);
        }
    }
    return text;
}

} // namespace Engine
