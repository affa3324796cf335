#pragma once

#include "developer/console/GameConsole.h"
#include "engine/base/EntryPoints.h"
#include "engine/stage/Ref.h"

namespace Engine
{
class Assets;
class Object;
} // namespace Engine

namespace Vorsk::Developer
{

class LevelTesting;
class TestingUILevelsList;

// Opens the level list at home: from the console, and by itself after a level of the list was lost.
class LevelsListOpener final : public Engine::IStartable
{
public:
    LevelsListOpener(Console::GameConsole& console, Engine::Assets& assets, Engine::Object& world,
                     const LevelTesting& testing);

    void Start() override;

private:
    void Open();

    Engine::Assets& _assets;
    Engine::Object& _world;
    const LevelTesting& _testing;
    Engine::Ref<TestingUILevelsList> _list;
    const Console::GameConsole::Registration _button;
};

} // namespace Vorsk::Developer
