#pragma once

#include <string>

namespace Vorsk::Tests
{

// Both as PEM text. The certificate vouches for itself, so clients may trust it as an authority.
struct Certificate
{
    std::string Text;
    std::string Key;
};

Certificate MakeCertificate(const std::string& hostName);

} // namespace Vorsk::Tests
