/*
 * Enters the popup window and the views that work beside it into the registry it is given; the
 * status view and both update views look for a Popup on their own object when created, so its type
 * belongs here with theirs.
 */
#include "ui/popups/Registration.h"

#include "engine/base/Application.h"
#include "engine/stage/ComponentType.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/popups/CachedUIRoot.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/popups/LinkAddressView.h"
#include "ui/popups/Popup.h"
#include "ui/popups/StatusPopupView.h"
#include "ui/popups/UpdateGamePopupView.h"

namespace Vorsk::Shared
{

void AddSharedPopups(Engine::ComponentRegistry& components)
{
    components.Add<CachedUIRoot>();
    components.Add<AboveDimmer>();
    components.Add<Popup>();
    components.Add<ErrorPopupView>();
    components.Add<StatusPopupView>();
    components.Add<LinkAddressView>();
    components.Add<UpdateGamePopupView>();
    components.Add<SoftUpdateGamePopupView>();
}

} // namespace Vorsk::Shared
