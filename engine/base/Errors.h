#pragma once

#include <stdexcept>
#include <string>

// The kinds of error that callers tell apart. Their texts are part of the game's contract.
namespace Engine
{

struct ArgumentError : std::invalid_argument
{
    ArgumentError(const std::string& message, std::string parameter = {})
        : std::invalid_argument(message)
        , Parameter(std::move(parameter))
    {
    }

    std::string Parameter;
};

struct ArgumentOutOfRangeError : ArgumentError
{
    ArgumentOutOfRangeError(std::string parameter, const std::string& message)
        : ArgumentError(message, std::move(parameter))
    {
    }
};

struct IndexOutOfRangeError : std::out_of_range
{
    using std::out_of_range::out_of_range;
};

struct KeyNotFoundError : std::out_of_range
{
    using std::out_of_range::out_of_range;
};

struct InvalidOperationError : std::logic_error
{
    using std::logic_error::logic_error;
};

struct NotSupportedError : std::logic_error
{
    using std::logic_error::logic_error;
};

struct NotImplementedError : std::logic_error
{
    using std::logic_error::logic_error;
};

struct TimeoutError : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

// What a task waited for has ended with its owner: a popup that was closed with its scene, for instance. A
// flow that ends because of it is no fault.
struct ScopeEndedError : std::runtime_error
{
    ScopeEndedError()
        : std::runtime_error("The owner of the awaited operation has ended.")
    {
    }
};

} // namespace Engine
