/*
 * Makes the theme manager, the celebration, the place theme with its scenery and the pet scenes
 * known to the component registry. The theme headers only forward-declare services that their
 * Construct methods take, so the includes here complete those types where the components are
 * added.
 */
#include "game/themes/Registration.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "economy/WorldToGameContext.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/motion/Particles.h"
#include "game/hud/GameScreenView.h"
#include "game/petviews/PetBoardView.h"
#include "game/themes/GameThemeManager.h"
#include "game/themes/Landscape.h"
#include "game/themes/Panorama.h"
#include "game/themes/PetThemes.h"
#include "game/themes/PlaceTheme.h"
#include "game/views/SwitcherGridView.h"
#include "levels/ILevelProgressionManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"

namespace Vorsk::Game
{

void AddThemes(Engine::ComponentRegistry& components)
{
    components.Add<GameThemeManager>();
    components.Add<GameCelebration>();
    components.Add<PlaceTheme>();
    components.Add<Landscape>();
    components.Add<Panorama>();
    // PetGameTheme itself isn't added, only the scenes derived from it, including those that add
    // nothing of their own.
    components.Add<Themes::CryptTheme>();
    components.Add<Themes::BurningHouseTheme>();
    components.Add<Themes::IceWoldTheme>();
    components.Add<Themes::NeighbourLureTheme>();
    components.Add<Themes::EndOfContentTheme>();
    components.Add<Themes::Factory>();
}

} // namespace Vorsk::Game
