#include "engine/base/StackTrace.h"

#include <cstdlib>
#include <execinfo.h>
#include <memory>

namespace Engine
{

std::string StackTrace()
{
    void* calls[64];
    const int count = backtrace(calls, std::size(calls));
    const std::unique_ptr<char*, decltype(&std::free)> lines(backtrace_symbols(calls, count), &std::free);
    std::string trace;
    for (int i = 1; lines && i < count; ++i) // the first call is this one
        trace.append(lines.get()[i]).append("\n");
    return trace;
}

} // namespace Engine
