#include "analytics/client/LogConfiguration.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace Vorsk::Dorvik::Client
{

LogConfigurationManager::LogConfigurationManager(const std::filesystem::path& folder)
    : _file(folder / "log-config.json")
{
}

LogConfiguration LogConfigurationManager::Load() const
{
    try
    {
        if (const auto text = Engine::ReadFile(_file))
            return Engine::FromJson<LogConfiguration>(*text);
    }
    catch (...)
    {
        Engine::Log(Engine::LogLevel::Exception, std::current_exception());
    }
    return {};
}

void LogConfigurationManager::Save(const LogConfiguration& configuration) const
{
    Engine::WriteFileSafely(_file, Engine::ToJson(configuration));
}

} // namespace Vorsk::Dorvik::Client
