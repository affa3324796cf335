#pragma once

#include <string_view>

// Names that nothing uses any more. They do nothing.
namespace Vorsk::Core
{

struct FInt
{
};

struct IOSNativeMail
{
    static void CopyToClipboard(std::string_view) {}
};

} // namespace Vorsk::Core

namespace Vorsk::CrashReporting
{

struct CrashReportSettings
{
};

} // namespace Vorsk::CrashReporting
