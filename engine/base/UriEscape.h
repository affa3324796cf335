#pragma once

#include <string>
#include <string_view>

namespace Engine
{

// As a part of a link: letters and digits stay, every other byte becomes its number.
inline std::string EscapeUri(std::string_view text)
{
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string link;
    for (const char letter : text)
        if ((letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
            (letter >= 'a' && letter <= 'z'))
            link += letter;
        else
        {
            const auto byte = static_cast<unsigned char>(letter);
            link += {'%', digits[byte / 16], digits[byte % 16]};
        }
    return link;
}

} // namespace Engine
