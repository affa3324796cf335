#pragma once

#include <string>
#include <string_view>

namespace Vorsk::Shared
{

struct ValidationResult
{
    bool IsValid = true;
    std::string ErrorMessage = {};
};

// Checks a name that the player has typed for himself or his pet: letters of any script, digits, "-" and "_",
// with single spaces between them.
struct TextInputValidator
{
    static ValidationResult Validate(std::string_view text);
    static bool CanBeSeen(std::string_view text);
    // Without the white space around it, which keyboards of some languages write in signs of their own.
    static std::string Trimmed(std::string_view text);
};

} // namespace Vorsk::Shared
