#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"

namespace Vorsk::Game
{

// Something of the level that a story carries about, and where it belongs.
class Borrowed
{
public:
    void Take(Engine::Object& thing, Engine::Object& carrier, Engine::Keep keep)
    {
        _thing = thing;
        _home = *thing.Parent();
        _place = thing.LocalPosition;
        _turn = thing.LocalRotation;
        _size = thing.LocalScale;
        thing.SetParent(carrier, keep);
    }

    // Does nothing when it is at home.
    void GiveBack()
    {
        if (!_home)
            return;
        _thing->SetParent(*_home, Engine::Keep::Local);
        _thing->LocalPosition = _place;
        _thing->LocalRotation = _turn;
        _thing->LocalScale = _size;
        _home = {};
    }

private:
    Engine::Ref<Engine::Object> _thing;
    Engine::Ref<Engine::Object> _home; // none when nothing is lent
    Engine::Vec3f _place;
    Engine::Vec3f _turn;
    Engine::Vec3f _size;
};

} // namespace Vorsk::Game
