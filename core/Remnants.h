#pragma once

#include <string_view>

// Names of an earlier version, which do nothing.
// Nothing in the game uses this.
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
