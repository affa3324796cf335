/*
 * Makes the tutorials' component types known to the engine and binds the tutorials' objects for a
 * level. The settings and the arrow come from the scene, and the container makes the rest, handing
 * them what their constructors ask for.
 */
#include "game/tutorial/Registration.h"

#include "engine/base/Container.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "game/hud/GameScreenView.h"
#include "game/petviews/PetBoardView.h"
#include "game/tutorial/GameDimmerTile.h"
#include "game/tutorial/GameHandTutorial.h"
#include "game/tutorial/GameScreenDimmer.h"
#include "game/tutorial/GameSelectiveDimTutorial.h"
#include "game/tutorial/GameTextTutorialPop.h"
#include "game/tutorial/TutorialSettings.h"
#include "game/views/SwitcherGridView.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/tutorial/ArrowPointerSystem.h"

namespace Vorsk::Game
{

void AddLevelTutorials(Engine::ComponentRegistry& components)
{
    components.Add<TutorialSettings>();
    components.Add<GameDimmerTile>();
}

void InstallLevelTutorials(Engine::ContainerBuilder& builder, const Engine::Object& scene)
{
    // The text pop and the screen dimmer keep a reference to these settings, so the scene has to
    // outlive them.
    builder.Instance(scene.GetInTree<TutorialSettings>());
    builder.Instance(scene.GetInTree<Shared::TutorialArrowView>());
    builder.Single<Shared::ArrowPointerSystem>();
    builder.Single<GameTextTutorialPop>();
    builder.Single<GameHandTutorial>();
    builder.Single<GameScreenDimmer>();
    // Its constructor also wants the grid view, the pet board view, the screen view and the
    // AboveDimmer, so the container must be able to supply those.
    builder.Single<GameSelectiveDimTutorial>();
}

} // namespace Vorsk::Game
