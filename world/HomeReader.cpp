#include "world/HomeReader.h"

#include "engine/stage/Template.h"

#include <iterator>

namespace Vorsk::World
{

void HomeReader::Tick()
{
    constexpr const char* parts[] = {"home/Yard",      "home/YardWithScenes", "home/HomePage",
                                     "friends/Screen", "home/Screens",        "home/EffectPlayer"};
    if (_home)
        return;
    if (_parts.size() < std::size(parts))
    {
        _parts.push_back(_assets.Load<Engine::Template>(parts[_parts.size()]));
        return;
    }
    _home = _assets.Load<Engine::Template>("home/World");
    _parts.clear();
}

} // namespace Vorsk::World
