/*
 * Enters the component types of the interface in the registry that the caller passes in, with one
 * Add for each type.
 */
#include "engine/stage/interface/Interface.h"

#include "engine/stage/BoxCollider.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Rect.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Costly.h"
#include "engine/stage/interface/Dropdown.h"
#include "engine/stage/interface/EventSystem.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/InputField.h"
#include "engine/stage/interface/Layout.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/interface/ScrollView.h"

namespace Engine
{

// Rect, Canvas, CanvasGroup, CanvasWindow and BoxCollider come from engine/stage and are entered
// here as well. Text is not among them, though LocalizedText, LayoutGroup and InputField work with
// it: this call alone does not enter it.
void AddInterface(ComponentRegistry& components)
{
    components.Add<Rect>();
    components.Add<Canvas>();
    components.Add<CanvasGroup>();
    components.Add<CanvasWindow>();
    components.Add<Image>();
    components.Add<RawImage>();
    components.Add<EventSystem>();
    components.Add<BoxCollider>();
    components.Add<Button>();
    components.Add<Costly>();
    components.Add<Toggle>();
    components.Add<Slider>();
    components.Add<InputField>();
    components.Add<Dropdown>();
    components.Add<ScrollView>();
    components.Add<LayoutGroup>();
    components.Add<LayoutElement>();
    components.Add<ScaleToFit>();
    components.Add<LocalizedText>();
}

} // namespace Engine
