#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

namespace Tornik
{
// The root of every error the game raises itself. Catch it where a step may fail as a whole.
class Error : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

// A caller passed something that can't be used. ParameterName is the parameter as the called function names it.
class ArgumentError : public Error
{
public:
    explicit ArgumentError(const std::string& message, std::string_view parameterName = {})
        : Error(message), ParameterName(parameterName)
    {
    }

    const std::string ParameterName;
};

class ArgumentNullError : public ArgumentError
{
public:
    using ArgumentError::ArgumentError;
};

class ArgumentOutOfRangeError : public ArgumentError
{
public:
    ArgumentOutOfRangeError(const std::string& message, std::string_view parameterName,
                            std::string_view actualValue = {})
        : ArgumentError(message, parameterName), ActualValue(actualValue)
    {
    }

    const std::string ActualValue; // as text
};

// The object is in no state to do what was asked.
class InvalidOperationError : public Error
{
public:
    using Error::Error;
};

// Text that should have followed a format doesn't.
class FormatError : public Error
{
public:
    using Error::Error;
};

class FileError : public Error
{
public:
    using Error::Error;
};
}
