#include "app/Screens.h"

#include "app/ConsentPopupView.h"
#include "app/HomeView.h"
#include "core/Random.h"
#include "economy/FeatureUnlockManager.h"
#include "economy/ILevelProgressionManager.h"
#include "engine/base/Application.h"
#include "engine/stage/ComponentType.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/lookups/LocalizationUtil.h"

namespace Vorsk::Shared
{

void AddScreens(Engine::ComponentRegistry& components)
{
    components.Add<LoadingScreen>();
    components.Add<ConsentPopupView>();
    components.Add<HomeView>();
}

} // namespace Vorsk::Shared
