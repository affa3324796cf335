/*
 * Makes the popup for a required update from its template, under the object of the cached root,
 * and returns the task of its view.
 */
#include "ui/popups/UpdateGamePopup.h"

#include "engine/stage/Stage.h"
#include "ui/popups/CachedUIRoot.h"
#include "ui/popups/UpdateGamePopupView.h"

namespace Vorsk::Shared
{

Engine::Task<> UpdateGamePopup::ShowAsync()
{
    const auto source = _assets.Load<Engine::Template>("kit/UpdateGamePopup");
    return _root.Stage().Instantiate(source, _root.Owner()).Get<UpdateGamePopupView>().ShowAsync();
}

} // namespace Vorsk::Shared
