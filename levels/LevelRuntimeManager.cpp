/*
 * Builds the order of the levels from text files and answers questions by level number. Setup
 * reads the order first, since the pools for endless play are made of places in it. A fault in the
 * order or the lookup reaches the caller, while one in endless play is logged and leaves the
 * ordinary levels usable. References handed out by GetLevelGuid and GetLevelName hold until the
 * next Setup.
 */
#include "levels/LevelRuntimeManager.h"

#include "core/AbTestGroup.h"
#include "core/Debug.h"
#include "core/KeyValueStore.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "levels/SubtractiveRandom.h"

#include <boost/describe/class.hpp>

#include <algorithm>
#include <array>
#include <set>
#include <sstream>

namespace Vorsk::Shared
{

// The lists hold ids as they stand in the order file, not level numbers.
struct EndOfContentData
{
    std::string EndOfContentLevelId;
    std::set<std::string> ExcludedLevels;
    std::set<std::string> SaveLevels;
    std::set<std::string> LureLevels;
};
BOOST_DESCRIBE_STRUCT(EndOfContentData, (), (EndOfContentLevelId, ExcludedLevels, SaveLevels, LureLevels))

namespace
{

std::string ReadText(const std::filesystem::path& file)
{
    const auto bytes = Engine::ReadFile(file);
    if (!bytes)
        throw Engine::KeyNotFoundError("There is no " + file.string());
    return Engine::DecodeText(*bytes);
}

std::vector<std::string> ReadLines(const std::filesystem::path& file)
{
    std::vector<std::string> lines;
    std::istringstream text(ReadText(file));
    for (std::string line; std::getline(text, line);)
    {
        // Files with Windows line ends leave a '\r' here, which would become part of the id and
        // make lookups miss.
        if (line.ends_with('\r'))
            line.pop_back();
        // Dropping blank lines also keeps the pairs of lookup.txt in step.
        if (!line.empty())
            lines.push_back(std::move(line));
    }
    return lines;
}

} // namespace

LevelRuntimeManager::LevelRuntimeManager(std::filesystem::path folder,
                                         const Core::IKeyValueStore& preferences)
    : _folder(std::move(folder))
    , _preferences(preferences)
{
    Setup();
}

std::string LevelRuntimeManager::OrderFile() const
{
    // By AbTestGroup.
    constexpr std::array files = {"order.txt", "order.txt", "orderA.txt", "orderB.txt", "orderC.txt"};
    // A negative group becomes a huge number and falls back to the first file, as 5 and above do.
    // Group 3 gives "orderB.txt".
    const auto group = static_cast<std::size_t>(_preferences.GetInt(AbTestingGroupPrefKey, 0));
    return group < files.size() ? files[group] : files[0];
}

void LevelRuntimeManager::Setup()
{
    _levelItems = ReadLines(_folder / OrderFile());
    _levelPathData.clear();
    const std::vector<std::string> pairs = ReadLines(_folder / "lookup.txt");
    for (std::size_t i = 0; i + 1 < pairs.size(); i += 2)
        if (!_levelPathData.emplace(pairs[i], pairs[i + 1]).second)
            throw Engine::ArgumentError("lookup.txt lists the level " + pairs[i] + " twice");

    // Cleared before the attempt, so that a missing or broken file leaves no pools from an earlier
    // Setup.
    _endOfContentLevelIndex = -1;
    _endOfContentLevels.clear();
    _endOfContentSaveLevels.clear();
    _endOfContentLureLevels.clear();
    try
    {
        SetupEndOfContent();
    }
    catch (...)
    {
        Debug::LogException(std::current_exception());
    }
}

void LevelRuntimeManager::SetupEndOfContent()
{
    const std::filesystem::path file = _folder / "endofcontent.txt";
    if (!std::filesystem::exists(file))
        return;
    const auto data = Engine::FromJson<EndOfContentData>(ReadText(file));
    // An id that isn't in this order leaves the index at -1.
    const auto last = std::ranges::find(_levelItems, data.EndOfContentLevelId);
    if (last != _levelItems.end())
        _endOfContentLevelIndex = static_cast<std::int32_t>(last - _levelItems.begin());
    for (std::int32_t i = 0; i < GetNumberOfLevels(); ++i)
    {
        const std::string& id = _levelItems[static_cast<std::size_t>(i)];
        if (data.ExcludedLevels.contains(id))
            continue;
        // The order of the tests decides for an id in several lists: excluded comes first, then
        // save, then lure. An id in none goes to the ordinary pool.
        auto& pool = data.SaveLevels.contains(id)   ? _endOfContentSaveLevels
                     : data.LureLevels.contains(id) ? _endOfContentLureLevels
                                                    : _endOfContentLevels;
        // Pools hold level numbers, which count from 1, so place 0 is stored as 1.
        pool.push_back(i + 1);
    }
}

const std::string& LevelRuntimeManager::GetLevelGuid(std::int32_t level) const
{
    // This also turns away the -1 that GetEndOfContentLevel gives for an empty pool.
    if (level < 1 || level > GetNumberOfLevels())
        throw Engine::KeyNotFoundError("There is no level " + std::to_string(level));
    return _levelItems[static_cast<std::size_t>(level - 1)];
}

const std::string& LevelRuntimeManager::GetLevelName(std::int32_t level) const
{
    const auto found = _levelPathData.find(GetLevelGuid(level));
    if (found == _levelPathData.end())
        throw Engine::KeyNotFoundError("lookup.txt lacks the level " + GetLevelGuid(level));
    return found->second;
}

std::int32_t LevelRuntimeManager::GetEndOfContentLevel(std::int32_t stage, SubtractiveRandom& random) const
{
    // Nine must be tested before three, since its multiples are multiples of three too: stages 3
    // and 6 draw from save, 9 from lure, 4 from the ordinary pool.
    const auto& pool = stage % 9 == 0   ? _endOfContentLureLevels
                       : stage % 3 == 0 ? _endOfContentSaveLevels
                                        : _endOfContentLevels;
    if (pool.empty())
        return -1;
    // The draw lies between 0 and size - 1. It picks by place, so the same seed gives the same
    // level only where the pools are equal.
    return pool[static_cast<std::size_t>(random.Next(static_cast<std::int32_t>(pool.size())))];
}

} // namespace Vorsk::Shared
