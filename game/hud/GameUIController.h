#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

#include <typeinfo>
#include <vector>

namespace Vorsk::Game
{

// Finds the screens of a level by their class.
class GameUIController : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> swipeAttachmentPoint; // for banners of others
    std::vector<Engine::Ref<Engine::Object>> Screens;

    // None when there is no screen of just this class.
    template <class T>
    T* QueryView() const
    {
        for (const auto& screen : Screens)
            for (const auto& component : screen->Components())
                if (const Engine::Component& view = *component; typeid(view) == typeid(T))
                    return static_cast<T*>(component.get());
        return nullptr;
    }
};
BOOST_DESCRIBE_STRUCT(GameUIController, (), (swipeAttachmentPoint, Screens))

} // namespace Vorsk::Game
