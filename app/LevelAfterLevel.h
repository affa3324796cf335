#pragma once

#include "scenes/SceneLoader.h"

namespace Vorsk::Shared
{

class Root;

// Takes the place of the world for somebody who only plays levels: it leads to the next one at once, and out
// of the game after the last.
class LevelAfterLevel final : public IScene
{
public:
    // Of a game that hasn't started yet. The player begins with this level.
    static void PutInPlaceOfWorld(Root& root, int level);

    explicit LevelAfterLevel(Engine::Scope& app)
        : _app(app)
    {
    }

    void Start() override;

private:
    Engine::Task<> OpenAsync();

    Engine::Scope& _app;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
