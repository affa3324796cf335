#include "people/TextInputValidator.h"

#include <boost/locale/encoding_utf.hpp>

#include <algorithm>
#include <iterator>
#include <unicode/uchar.h>

namespace Vorsk::Shared
{

namespace
{

bool IsSpace(char32_t character)
{
    return u_isUWhiteSpace(static_cast<UChar32>(character));
}

// Vowels and tones of many scripts are characters of their own, which stand with the letter before them. So
// do the joiners that tell how it meets the next one.
bool BelongsToLetter(char32_t character)
{
    constexpr auto marks = U_GC_MN_MASK | U_GC_MC_MASK;
    return (U_GET_GC_MASK(static_cast<UChar32>(character)) & marks) != 0 ||
           u_hasBinaryProperty(static_cast<UChar32>(character), UCHAR_JOIN_CONTROL);
}

// Some letters show nothing, and a name of them would look like none.
bool IsVisible(char32_t character)
{
    return u_isgraph(static_cast<UChar32>(character)) &&
           !u_hasBinaryProperty(static_cast<UChar32>(character), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

bool IsAllowed(char32_t character)
{
    return (u_isalpha(static_cast<UChar32>(character)) && IsVisible(character)) ||
           (character >= '0' && character <= '9') || character == '-' || character == '_';
}

std::u32string CharactersOf(std::string_view text)
{
    return boost::locale::conv::utf_to_utf<char32_t>(text.data(), text.data() + text.size());
}

} // namespace

ValidationResult TextInputValidator::Validate(std::string_view text)
{
    const std::u32string characters = CharactersOf(text);
    // Whatever lies outside the basic plane counts twice.
    const auto length = characters.size() + std::ranges::count_if(characters, [](char32_t character)
                                                                  { return character > 0xFFFF; });
    if (length < 2 || std::ranges::all_of(characters, IsSpace))
        return {false, "Min. 2 letters"};

    bool isInWord = false;
    for (const char32_t character : characters)
    {
        if (!IsAllowed(character) && !(isInWord && (IsSpace(character) || BelongsToLetter(character))))
            return {false, "Only letters allowed"};
        isInWord = !IsSpace(character);
    }
    return {};
}

bool TextInputValidator::CanBeSeen(std::string_view text)
{
    return std::ranges::any_of(CharactersOf(text), IsVisible);
}

std::string TextInputValidator::Trimmed(std::string_view text)
{
    const std::u32string characters = CharactersOf(text);
    const auto start = std::ranges::find_if_not(characters, IsSpace);
    const auto end = std::find_if_not(characters.rbegin(), std::reverse_iterator(start), IsSpace).base();
    return boost::locale::conv::utf_to_utf<char>(std::u32string(start, end));
}

} // namespace Vorsk::Shared
