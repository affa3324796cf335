#include "app/Registration.h"

#include "app/ConsentPopupView.h"
#include "app/DeviceTierTests.h"
#include "core/Random.h"
#include "core/audio/AudioService.h"
#include "economy/shop/Registration.h"
#include "engine/base/Application.h"
#include "engine/stage/ComponentType.h"
#include "events/duel/Registration.h"
#include "events/ladder/Registration.h"
#include "events/missions/Registration.h"
#include "events/nurture/Registration.h"
#include "events/races/Registration.h"
#include "events/show/Registration.h"
#include "game/plugins/Registration.h"
#include "game/session/Registration.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/start/Registration.h"
#include "people/SaveLureManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/avatars/editor/Registration.h"
#include "people/cards/Registration.h"
#include "people/pets/creator/Registration.h"
#include "people/social/Registration.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/effects/Registration.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/LegalLinks.h"
#include "ui/tutorial/Registration.h"
#include "world/Registration.h"

namespace Vorsk::Shared
{

void AddScreens(Engine::ComponentRegistry& components)
{
    AddCanvasEffects(components);
    AddTutorial(components);
    AddShop(components);
    AddPlayerCards(components);
    AddSocial(components);
    AddLevelStart(components);
    AddEventViews(components);
    AddDuelViews(components);
    AddMissions(components);
    AddNurtureViews(components);
    AddRaces(components);
    AddShowViews(components);
    World::AddWorld(components);
    Game::AddSession(components);
    Game::AddLevelPlugins(components);
    components.Add<LoadingScreen>();
    components.Add<LureLoadingScreen>();
    components.Add<ConsentPopupView>();
    AddPetCreator(components);
    AddAvatarEditor(components);
    components.Add<DrawCallTest>();
    components.Add<TierTest>();
}

} // namespace Vorsk::Shared
