#pragma once

#include <functional>
#include <string>
#include <sys/types.h>

namespace Vorsk::Tests
{

// Work in a process of its own. It starts with all that this one has, and changes nothing here but files.
class Fork
{
public:
    // An error of the work counts as what it tells.
    Fork(const std::function<std::string()>& work, int busySeconds);

    pid_t Id() const { return _process; }

    // What it has told, or how it broke off.
    std::string End(int status) const;
    std::string Wait() const;

private:
    pid_t _process = 0;
    int _output = 0;
};

} // namespace Vorsk::Tests
