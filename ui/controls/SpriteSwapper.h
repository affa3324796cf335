/*
 * Lets other code choose a picture by its index in a described list.
 */
#pragma once

#include "core/Debug.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/interface/Image.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Vorsk::Shared
{

// Shows one of several pictures on the image beside it.
class SpriteSwapper : public Engine::Component
{
public:
    std::vector<Engine::Asset<Engine::Sprite>> sprites;

    void SetSprite(int index)
    {
        // With three sprites 0 to 2 are valid; for -1 or 3 an error is logged and the image keeps
        // its picture. The check also makes the cast to an unsigned index below sound.
        if (index < 0 || index >= static_cast<int>(sprites.size()))
            Debug::LogErrorFormat("Invalid sprite index: {0}", {std::to_string(index)});
        else
            Owner().Get<Engine::Image>().Picture = sprites[static_cast<std::size_t>(index)];
    }
};
BOOST_DESCRIBE_STRUCT(SpriteSwapper, (), (sprites))

} // namespace Vorsk::Shared
