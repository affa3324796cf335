/*
 * Clears an object's tweens and starts its shrinking to zero, handing the tween to the caller.
 */
#include "game/views/ModelView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"

namespace Vorsk::Game
{

Engine::Tween ModelView::ShrinkAway(Engine::Object& visual)
{
    Engine::KillTweens(visual);
    return Engine::ScaleTo(visual, 0, ShrinkingSeconds).Ease(Engine::Ease::InBack);
}

} // namespace Vorsk::Game
