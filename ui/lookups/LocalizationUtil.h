#pragma once

#include "engine/base/Task.h"
#include "switcher/board/GridItemType.h"

#include <string>
#include <vector>

namespace Engine
{
class FrameClock;
class Localization;
} // namespace Engine

namespace Vorsk::Shared
{

// The words of the game for code that writes them: the shared table, that of the world around the levels, and
// that of the levels.
class LocalizationUtil
{
public:
    LocalizationUtil(const Engine::Localization& texts, Engine::FrameClock& clock)
        : _texts(texts)
        , _clock(clock)
    {
    }

    using Arguments = std::vector<std::string>;

    std::string GetSharedString(const std::string& key, const Arguments& args = {}) const;
    std::string GetMetaString(const std::string& key, const Arguments& args = {}) const;
    std::string GetCoreString(const std::string& key, const Arguments& args = {}) const;

    // In the next frame.
    Engine::Task<std::string> GetSharedStringAsync(std::string key) const;
    Engine::Task<std::string> GetMetaStringAsync(std::string key) const;
    Engine::Task<std::string> GetCoreStringAsync(std::string key) const;

    std::string GetPowerUpComboString(Switcher::PowerUpComboType type) const;
    std::string GetGridItemString(Switcher::GridItemType type) const;
    std::string GetColorString(Switcher::GridColor color) const;

private:
    Engine::Task<std::string> GetAsync(const char* table, std::string key) const;

    const Engine::Localization& _texts;
    Engine::FrameClock& _clock;
};

} // namespace Vorsk::Shared
