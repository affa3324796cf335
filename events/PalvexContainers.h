#pragma once

#include "engine/base/Errors.h"
#include "engine/base/ParseNumber.h"

#include <cstdint>
#include <map>
#include <stdexcept>
#include <string>

// How a race is set up, as texts by name. The server's offer brings the same as a record.
// Nothing in the game uses this.
namespace Vorsk::Shared
{

using PalvexData = std::map<std::string, std::string>;

class IPalvexParser
{
public:
    virtual ~IPalvexParser() = default;

    // What is missing is a KeyNotFoundError, what is no number a std::invalid_argument.
    virtual void ParsePalvexData(const PalvexData& data) = 0;

protected:
    static std::int32_t Number(const PalvexData& data, const std::string& name)
    {
        const auto text = data.find(name);
        if (text == data.end())
            throw Engine::KeyNotFoundError("The race has no \"" + name + "\"");
        if (const auto number = Engine::ParseNumber<std::int32_t>(text->second))
            return *number;
        throw std::invalid_argument("The race's \"" + name + "\" is no number");
    }
};

struct AgilityRacePalvexContainer final : IPalvexParser
{
    void ParsePalvexData(const PalvexData& data) override
    {
        numberOfLevels = Number(data, "numberOfLevels");
        tier = Number(data, "tier");
    }

    std::int32_t numberOfLevels = 0;
    std::int32_t tier = 0;
};

struct EnduranceRacePalvexContainer final : IPalvexParser
{
    void ParsePalvexData(const PalvexData& data) override { numberOfLevels = Number(data, "numberOfLevels"); }

    std::int32_t numberOfLevels = 0;
};

} // namespace Vorsk::Shared
