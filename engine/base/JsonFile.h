#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"

#include <filesystem>
#include <stdexcept>

namespace Engine
{

// What a file that comes with the game holds. Its errors name the file.
template <class T>
T ReadJsonFile(const std::filesystem::path& file)
{
    const auto text = ReadFile(file);
    if (!text)
        throw KeyNotFoundError("There is no " + file.string());
    try
    {
        return FromJson<T>(*text);
    }
    catch (const JsonError& error)
    {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
}

} // namespace Engine
