/*
 * Looks up texts in one of three tables, at once or in the next frame. The functions for combos,
 * items and colors build a key from the name of an enumerator and ask the shared table, so
 * renaming an enumerator also changes the key that the table must contain.
 */
#include "ui/lookups/LocalizationUtil.h"

#include "engine/base/FrameClock.h"
#include "engine/base/Record.h"
#include "engine/stage/interface/Localization.h"

namespace Vorsk::Shared
{

namespace
{

constexpr char sharedTable[] = "default";
constexpr char metaTable[] = "Meta";
constexpr char coreTable[] = "Core";

} // namespace

std::string LocalizationUtil::GetSharedString(const std::string& key, const Arguments& args) const
{
    return _texts.Get(sharedTable, key, args);
}

std::string LocalizationUtil::GetMetaString(const std::string& key, const Arguments& args) const
{
    return _texts.Get(metaTable, key, args);
}

std::string LocalizationUtil::GetCoreString(const std::string& key, const Arguments& args) const
{
    return _texts.Get(coreTable, key, args);
}

// The key is taken by value because the coroutine outlives the call that started it. The table may
// be a bare pointer, since callers pass the constants above, which live as long as the program.
Engine::Task<std::string> LocalizationUtil::GetAsync(const char* table, std::string key) const
{
    co_await _clock.NextFrame();
    // Looked up after the wait, so the result is the text as it stands in that frame.
    co_return _texts.Get(table, key);
}

Engine::Task<std::string> LocalizationUtil::GetSharedStringAsync(std::string key) const
{
    // Not a coroutine itself: it moves the key on and returns the task of GetAsync.
    return GetAsync(sharedTable, std::move(key));
}

Engine::Task<std::string> LocalizationUtil::GetMetaStringAsync(std::string key) const
{
    return GetAsync(metaTable, std::move(key));
}

Engine::Task<std::string> LocalizationUtil::GetCoreStringAsync(std::string key) const
{
    return GetAsync(coreTable, std::move(key));
}

std::string LocalizationUtil::GetPowerUpComboString(Switcher::PowerUpComboType type) const
{
    return GetSharedString("Name_" + std::string(Engine::EnumName(type)));
}

std::string LocalizationUtil::GetGridItemString(Switcher::GridItemType type) const
{
    // Both directions share one name, so either gives the key "Name_Lineblast" instead of one with
    // its own enumerator.
    const bool isLineblast = type == Switcher::GridItemType::LineblastHorizontal ||
                             type == Switcher::GridItemType::LineblastVertical;
    return GetSharedString("Name_" + std::string(isLineblast ? "Lineblast" : Engine::EnumName(type)));
}

std::string LocalizationUtil::GetColorString(Switcher::GridColor color) const
{
    // GridColor::None, for example, asks for "Color_None".
    return GetSharedString("Color_" + std::string(Engine::EnumName(color)));
}

} // namespace Vorsk::Shared
