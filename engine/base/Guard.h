#pragma once

#include "engine/base/Log.h"

namespace Engine
{

// Runs a call of the frame. Its error is logged and ends only this call: a missing picture must not stop the
// game.
template <class Call>
void Guard(Call&& call)
{
    try
    {
        call();
    }
    catch (...)
    {
        Log(LogLevel::Exception, std::current_exception());
    }
}

} // namespace Engine
