#pragma once

#include "engine/base/Record.h"
#include "engine/base/Task.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Stage.h"

#include <boost/describe/class.hpp>

#include <map>
#include <string>

namespace Vorsk::Shared
{

// Keeps the place of a large screen that is made when it is first needed.
class LazyPrefab : public Engine::Component
{
public:
    std::string component; // the name of the one that the screen is asked for by
    Engine::AssetPath<Engine::Template> prefab;

    // The same screen each time.
    Engine::Task<Engine::Object*> LoadAsync();
    template <class T>
    Engine::Task<T*> LoadAsync()
    {
        co_return (co_await LoadAsync())->template Find<T>();
    }

    // Another one in the same place.
    Engine::Task<Engine::Object*> MakeAsync();

    void Construct(Engine::Assets& assets) { _assets = &assets; }

private:
    Engine::Assets* _assets = nullptr;
    Engine::Ref<Engine::Object> _resolvedInstance;
};
BOOST_DESCRIBE_STRUCT(LazyPrefab, (), (component, prefab))

// Finds screens by their component, wherever their places are, and keeps them.
class LazyPrefabLoader
{
public:
    explicit LazyPrefabLoader(Engine::Stage& stage)
        : _stage(stage)
    {
    }

    // None when no place is kept for one.
    template <class T>
    Engine::Task<Engine::Ref<T>> LoadAsync()
    {
        const std::string name = Engine::TypeName<T>();
        Engine::Ref<Engine::Object>& made = _cachedInstances[name];
        if (!made)
            made = co_await MakeAsync(name);
        co_return made ? made->template Find<T>() : nullptr;
    }

private:
    Engine::Task<Engine::Object*> MakeAsync(std::string component);

    Engine::Stage& _stage;
    std::map<std::string, Engine::Ref<Engine::Object>> _cachedInstances;
};

} // namespace Vorsk::Shared
