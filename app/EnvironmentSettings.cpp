#include "app/EnvironmentSettings.h"

#include "app/Root.h"
#include "engine/stage/Content.h"

#include <cstdlib>

namespace Vorsk::Shared
{

std::string Setting(const char* name)
{
    const char* value = std::getenv(name);
    return value ? value : "";
}

RootSettings SettingsOfEnvironment()
{
    return {.Content = Engine::ContentFolder(),
            .Online = {.BackendHost = Setting("SWITCHER_BACKEND"),
                       .IngestionHost = Setting("SWITCHER_ANALYTICS"),
                       .IngestionToken = Setting("SWITCHER_ANALYTICS_TOKEN"),
                       .StorePackageId = Setting("SWITCHER_STORE_PACKAGE"),
                       .StorePage = Setting("SWITCHER_STORE_PAGE"),
                       .InviteLink = Setting("SWITCHER_INVITE_LINK")},
            .Legal = {.Terms = Setting("SWITCHER_TERMS"),
                      .Privacy = Setting("SWITCHER_PRIVACY"),
                      .Overview = Setting("SWITCHER_LEGAL")},
            .Support = {.Domain = Setting("SWITCHER_SUPPORT")}};
}

} // namespace Vorsk::Shared
