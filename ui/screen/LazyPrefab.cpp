/*
 * Makes screens from templates when they are asked for. A LazyPrefab puts its screen beside itself
 * and keeps the one made for LoadAsync. The loader finds a place by its component name and caches
 * a screen of its own, apart from the one the place keeps.
 */
#include "ui/screen/LazyPrefab.h"

namespace Vorsk::Shared
{

Engine::Task<Engine::Object*> LazyPrefab::LoadAsync()
{
    if (!_resolvedInstance)
        _resolvedInstance = co_await MakeAsync();
    co_return _resolvedInstance.Get();
}

Engine::Task<Engine::Object*> LazyPrefab::MakeAsync()
{
    const auto source = co_await _assets->GetAsync<Engine::Template>(prefab.Path);
    Engine::Object& made = Stage().Instantiate(source, *Owner().Parent());
    // Takes the place's own index among the siblings, so the screen keeps its order there.
    made.SetSiblingIndex(Owner().SiblingIndex());
    co_return &made;
}

Engine::Task<Engine::Object*> LazyPrefabLoader::MakeAsync(std::string component)
{
    for (LazyPrefab* place : _stage.Root().AllInTree<LazyPrefab>())
        if (place->component == component)
            co_return co_await place->MakeAsync();
    co_return nullptr;
}

} // namespace Vorsk::Shared
