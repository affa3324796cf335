/*
 * Scales the figure evenly by the tighter of the two ratios: with the default Room, a 720 by 350
 * rectangle gives 1 and not 2.
 */
#include "people/pets/PetPicture.h"

#include "engine/stage/Rect.h"

#include <algorithm>

namespace Vorsk::Shared
{

void PetPicture::OnLayout()
{
    const Engine::Vec2f size = Owner().Get<Engine::Rect>().Size();
    const float scale = std::min(size.x / Room.x, size.y / Room.y);
    Figure->LocalScale = {scale, scale, 1};
}

} // namespace Vorsk::Shared
