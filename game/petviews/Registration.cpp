/*
 * Makes the component types of the pet board known to the engine's registry, in a single function
 * that receives the registry from its caller. It creates no views and keeps nothing itself. Each
 * type is passed as a template argument, so its full definition has to be included above.
 */
#include "game/petviews/Registration.h"

#include "core/Random.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "engine/stage/motion/Particles.h"
#include "engine/stage/motion/Skeleton.h"
#include "engine/stage/motion/Trail.h"
#include "game/petviews/BasicShieldPetItemView.h"
#include "game/petviews/BoneAnchor.h"
#include "game/petviews/BoxPetItemView.h"
#include "game/petviews/DamagePop.h"
#include "game/petviews/LampPetItemView.h"
#include "game/petviews/LarvaPetItemView.h"
#include "game/petviews/LockObstaclePetItemView.h"
#include "game/petviews/MoleViews.h"
#include "game/petviews/MushroomPetItemView.h"
#include "game/petviews/ParkActorAnimator.h"
#include "game/petviews/ParkActorItemView.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetCellView.h"
#include "game/petviews/PetClawViews.h"
#include "game/petviews/PetSigns.h"
#include "game/petviews/PetViewFactory.h"
#include "game/petviews/PetViewHealthBar.h"
#include "game/petviews/PetViewUserInterface.h"
#include "game/petviews/PlayerPetItemView.h"
#include "game/petviews/ProjectilePetItemView.h"
#include "game/petviews/RetractableObstaclePetItemView.h"
#include "game/petviews/RollingPetItemView.h"
#include "game/petviews/SnakeBasketPetItemView.h"
#include "game/petviews/StickyTrapPetItemView.h"
#include "game/petviews/TotemPetItemView.h"
#include "game/views/SwitcherGridView.h"
#include "people/pets/PetFactory.h"

namespace Vorsk::Game
{

// A new component for the templates needs its header above and a line here. No call uses a result
// of an earlier one.
void AddPetViews(Engine::ComponentRegistry& components)
{
    // First come the board, its cells and what accompanies the items, rather than the views of the
    // items themselves.
    components.Add<PetBoardView>();
    components.Add<PetCellView>();
    components.Add<PetSigns>();
    // This one, the health bar and the damage pop belong together: it holds a reference to the bar
    // and creates the pop from a template on the first hit.
    components.Add<PetViewUserInterface>();
    components.Add<PetViewHealthBar>();
    components.Add<DamagePop>();
    components.Add<BoneAnchor>();

    // The pet and the projectile derive from PetItemView and add their own listeners to its
    // set-up.
    components.Add<PlayerPetItemView>();
    components.Add<ProjectilePetItemView>();

    components.Add<BoxPetItemView>();
    components.Add<BigBoxPetItemView>();
    components.Add<LockObstaclePetItemView>();
    components.Add<BasicShieldPetItemView>();
    components.Add<ClawObstaclePetItemView>();
    components.Add<ClawPetPetItemView>();
    components.Add<MolePetItemView>();
    components.Add<MoleHolePetItemView>();
    components.Add<LarvaPetItemView>();
    components.Add<LampPetItemView>();
    components.Add<ParkActorItemView>();
    components.Add<ParkActorAnimator>();
    components.Add<MushroomPetItemView>();
    components.Add<BigMushroomPetItemView>();
    // The barrel and the snowball share the base RollingPetItemView, which has no line of its own:
    // it has pure virtual methods, so no object can be made of it alone.
    components.Add<SmokeBarrelPetItemView>();
    components.Add<SnowballPetItemView>();
    components.Add<RetractableObstaclePetItemView>();
    components.Add<SnakeBasketPetItemView>();
    components.Add<StickyTrapPetItemView>();
    components.Add<TotemPetItemView>();
}

} // namespace Vorsk::Game
