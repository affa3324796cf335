#include "events/nurture/Registration.h"

#include "engine/stage/ComponentType.h"
#include "events/nurture/NurtureBowlView.h"

namespace Vorsk::Shared
{

void AddNurtureViews(Engine::ComponentRegistry& components)
{
    components.Add<NurtureBowlView>();
}

} // namespace Vorsk::Shared
