#include "engine/base/Sharing.h"

#include "engine/base/Application.h"

#include <string_view>

namespace Engine
{

namespace
{

// Letters and digits stay, every other byte becomes its number.
std::string ForLink(std::string_view text)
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

} // namespace

bool LetterShareSheet::Share(const SharedText& text)
{
    _application.OpenLink("mailto:?subject=" + ForLink(text.Subject) + "&body=" + ForLink(text.Text));
    return true;
}

} // namespace Engine
