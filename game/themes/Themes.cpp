/*
 * Adds the theme manager, the celebration and the place theme with its landscape to the component
 * registry.
 */
#include "game/themes/Themes.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "economy/ILevelProgressionManager.h"
#include "economy/WorldToGameContext.h"
#include "engine/stage/ComponentType.h"
#include "game/hud/GameScreenView.h"
#include "game/themes/GameThemeManager.h"
#include "game/themes/Landscape.h"
#include "game/themes/PlaceTheme.h"
#include "game/views/SwitcherGridView.h"
#include "people/avatars/AvatarFactory.h"
#include "ui/lookups/LocalizationUtil.h"

namespace Vorsk::Game
{

void AddThemes(Engine::ComponentRegistry& components)
{
    components.Add<GameThemeManager>();
    components.Add<GameCelebration>();
    // PlaceTheme gets a Landscape from each place it builds, so the two belong together.
    components.Add<PlaceTheme>();
    components.Add<Landscape>();
}

} // namespace Vorsk::Game
