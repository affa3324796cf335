/*
 * Adds the view components to the registry, one call for a class. They are added by type, so
 * BaseEventIconView has its own call beside OfferEventIconView, which derives from it.
 */
#include "ui/views/Registration.h"

#include "engine/stage/ComponentType.h"
#include "ui/views/CanvasSafeArea.h"
#include "ui/views/ChestContentTab.h"
#include "ui/views/CoinCounterView.h"
#include "ui/views/CountdownText.h"
#include "ui/views/EventIconView.h"
#include "ui/views/RewardItemView.h"
#include "ui/views/SaveToasterView.h"
#include "ui/views/StyledImages.h"

namespace Vorsk::Shared
{

void AddViews(Engine::ComponentRegistry& components)
{
    components.Add<CanvasSafeArea>();
    components.Add<ChestContentTab>();
    components.Add<CoinCounterView>();
    components.Add<CountdownText>();
    components.Add<BaseEventIconView>();
    components.Add<OfferEventIconView>();
    components.Add<RewardItemView>();
    components.Add<World::SaveToasterView>();
    components.Add<GradientImage>();
    components.Add<VorskImage>();
}

} // namespace Vorsk::Shared
