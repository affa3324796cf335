#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{

class SubtractiveRandom;

// Which level comes when. "order.txt" lists the ids of the levels, one a line; "lookup.txt" names the file of
// each, id and path on lines of their own; "endofcontent.txt" says which levels endless play draws from.
// Players in a test group have an order of their own.
class LevelRuntimeManager
{
public:
    LevelRuntimeManager(std::filesystem::path folder, const Core::IKeyValueStore& preferences);

    // Reads all lists again, as after a new test group.
    void Setup();

    // Levels count from 1. One that isn't in the lists is a KeyNotFoundError.
    const std::string& GetLevelGuid(std::int32_t level) const;
    const std::string& GetLevelName(std::int32_t level) const;
    std::int32_t GetNumberOfLevels() const { return static_cast<std::int32_t>(_levelItems.size()); }

    // Of the last level before endless play, counted from 0; -1 when unknown.
    std::int32_t GetEndOfContentLevelIndex() const { return _endOfContentLevelIndex; }
    // -1 when there is nothing to draw from.
    std::int32_t GetEndOfContentLevel(std::int32_t stage, SubtractiveRandom& random) const;
    // The place of a stage in the round of three that ends with a pet level, which is 0.
    static std::int32_t LevelsUntilPet(std::int32_t stage) { return stage % 3; }

    const std::filesystem::path& Folder() const { return _folder; }
    std::string OrderFile() const;

private:
    void SetupEndOfContent();

    std::filesystem::path _folder;
    const Core::IKeyValueStore& _preferences;
    std::vector<std::string> _levelItems;
    std::map<std::string, std::string> _levelPathData;
    std::int32_t _endOfContentLevelIndex = -1;
    std::vector<std::int32_t> _endOfContentLevels;
    std::vector<std::int32_t> _endOfContentSaveLevels;
    std::vector<std::int32_t> _endOfContentLureLevels;
};

} // namespace Vorsk::Shared
