#pragma once

#include <string>

namespace Vorsk::Shared
{

// Where the player can read what he agrees to. Without an address its button is off.
struct LegalLinks
{
    std::string Terms = {};
    std::string Privacy = {};
    std::string Overview = {}; // leads to all of them
};

} // namespace Vorsk::Shared
