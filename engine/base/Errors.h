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

struct InvalidCastError : std::logic_error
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

} // namespace Engine
