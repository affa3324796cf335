#include "engine/stage/Canvas.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/Controls.h"
#include "engine/stage/EventSystem.h"
#include "engine/stage/Image.h"
#include "engine/stage/InputField.h"
#include "engine/stage/Layout.h"
#include "engine/stage/Localization.h"
#include "engine/stage/Rect.h"
#include "engine/stage/ScrollView.h"

namespace Engine
{

void AddInterface(ComponentRegistry& components)
{
    components.Add<Rect>();
    components.Add<Canvas>();
    components.Add<CanvasGroup>();
    components.Add<Image>();
    components.Add<RawImage>();
    components.Add<EventSystem>();
    components.Add<BoxCollider>();
    components.Add<Button>();
    components.Add<Toggle>();
    components.Add<Slider>();
    components.Add<InputField>();
    components.Add<ScrollView>();
    components.Add<LayoutGroup>();
    components.Add<LayoutElement>();
    components.Add<LocalizedText>();
}

} // namespace Engine
