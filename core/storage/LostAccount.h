#pragma once

#include <cstdint>
#include <string>

namespace Vorsk::Shared
{

// Where the preferences name the account that a device has got after the server had lost its own.
inline std::string KeyOfAccountAfter(std::int64_t lost)
{
    return "AccountAfter-" + std::to_string(lost);
}

} // namespace Vorsk::Shared
